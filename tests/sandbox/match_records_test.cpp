#include "sandbox/game_server/match_records.h"

#include <gtest/gtest.h>

namespace sandbox {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;

GameServerObject SquareId(int zone, int position) { return {{"zone", zone}, {"zonePosition", position}}; }
GameServerObject Pawn(int zone, int id, int squareZone, int position) {
    return {{"pawnId", GameServerObject{{"id", id}, {"zone", zone}}}, {"square", SquareId(squareZone, position)}};
}

// Clients read exact types and names, and drop what they don't know.
TEST(MatchRecords, SayWhatAKillDid) {
    rules::Dice dice(1);
    dice.FallNext(std::vector{5, 2});
    rules::Match match({.placed = {{{1, 0}, {0, 1}}, {{0, 2}, {0, 1}}}}, dice);
    const MatchRecords records(match);
    match.Start();
    ASSERT_EQ(match.AcceptDice(0), rules::Refusal::None);
    ASSERT_EQ(match.Move(0, {0, 0}, std::vector{5}), rules::Refusal::None);

    const GameServerObject home{{"id", SquareId(0, 0)},
                                {"type", "HOME"},
                                {"safe", false},
                                {"bridge", false},
                                {"nextSquares", GameServerArray::Of(SquareId(0, 1))},
                                {"prevSquares", GameServerArray()},
                                {"pawns", GameServerArray::Of(Pawn(0, 2, 0, 0), Pawn(0, 3, 0, 0))}};
    const GameServerObject hall{{"id", SquareId(0, 1)},
                                {"type", "HALL"},
                                {"safe", true},
                                {"bridge", true},
                                {"nextSquares", GameServerArray::Of(SquareId(0, 2))},
                                {"prevSquares", GameServerArray::Of(SquareId(3, 17), SquareId(0, 0))},
                                {"pawns", GameServerArray::Of(Pawn(0, 1, 0, 1), Pawn(0, 0, 0, 1))}};
    const GameServerObject movement{
        {"validMove", true},
        {"doesConsumeDice", true},
        {"rollValues", std::vector<std::int32_t>{5}},
        {"squareFrom", home},
        {"squareTo", hall},
        {"sideEffects", std::vector<std::string>{"HALL", "KILL", "MOVE_TO_SAFE", "BRIDGE"}}};
    const GameServerObject killed{{"pawn", GameServerObject{{"id", 0}, {"zone", 2}}}, {"to", SquareId(2, 0)}};

    const GameServerObject status = records.Status();
    EXPECT_EQ(status.GetObject("lastMovement"),
              (GameServerObject{
                  {"pawn", Pawn(0, 0, 0, 1)}, {"movements", GameServerArray::Of(movement)}, {"killedPawn", killed}}));
    EXPECT_EQ(status.GetString("state"), "MOVING");
    EXPECT_EQ(status.GetInt("lastInvalidExtraMove"), -1);
    const auto player = status.GetArray("players").GetObject(0);
    EXPECT_EQ(player.GetInt("partnerZone"), -2);
    EXPECT_EQ(player.GetObject("diceContainer").GetObject("currentDiceRoll").GetArray("dices").GetObject(0),
              (GameServerObject{{"diceValue", 5}, {"used", true}}));

    const GameServerObject board = records.Board();
    EXPECT_EQ(board.GetArray("squares").GetArray(0).GetObject(1), hall);
    EXPECT_EQ(board.GetInt("territorySize"), 2 * board.GetInt("corridorSize") + 2);

    const auto bonus = records.Remaining().GetArray("movementsByPawns").GetObject(0).GetArray("movements").GetObject(0);
    EXPECT_FALSE(bonus.GetBool("doesConsumeDice"));
    EXPECT_EQ(bonus.Get<std::vector<std::int32_t>>("rollValues"), std::vector<std::int32_t>{20});
}

}  // namespace
}  // namespace sandbox

#include <gtest/gtest.h>

#include "client/match/model/model/game_status.h"
#include "client/match/model/model/match_result.h"
#include "client/servers/net/users/player_status.h"
#include "sandbox/game_server/match_records.h"
#include "sandbox/rules/bot.h"
#include "tests/match/model/record_fuzzer.h"

namespace TandrelRudivirod::Domain::Models {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
namespace rules = sandbox::rules;
using Effects = std::vector<MovementSideEffect>;

Movement Move(int from, int to, std::optional<Effects> effects) {
    Movement movement{.ValidMove = true, .SideEffects = std::move(effects)};
    movement.FromSquare.SquareId = {0, from};
    movement.ToSquare.SquareId = {0, to};
    return movement;
}

DiceRollToMovement Offer(std::vector<Movement> movements) {
    DiceRollToMovement offer;
    offer.MovementsByPawns.push_back({.Pawn = {.PawnId = {0, 0}}, .Movements = std::move(movements)});
    return offer;
}

// What the client reads is what the server plays, status by status.
TEST(MatchRecords, FollowAWholeMatch) {
    for (const auto game : {rules::Game::Rudivirod, rules::Game::Ludo}) {
        rules::Match match({.game = game, .seats = 4}, rules::Dice(5));
        const sandbox::MatchRecords records(match);
        rules::Bot bot(5);
        DiceRollToMovement remaining;
        int kills = 0;
        for (match.Start(); !match.HasEnded(); bot.Play(match)) {
            const auto status = GameStatus::CreateOrEmpty(records.Status());
            const auto board = Board::CreateOrEmpty(records.Board());
            ASSERT_EQ(status.PlayerTurnZone, match.Current().zoneOnTurn);
            ASSERT_EQ(status.Players.size(), 4u);
            ASSERT_TRUE(status.GetCurrentPlayerPlaying());
            std::size_t pawnsOnBoard = 0;
            for (const Player& player : status.Players) {
                for (const Pawn& pawn : player.Pawns) {
                    const auto place = match.Places().SquareOf({pawn.PawnId.Id, pawn.PawnId.Zone});
                    ASSERT_EQ(pawn.SquareId, SquareId(place.zone, place.position));
                    ASSERT_TRUE(board.Find(pawn.SquareId));
                }
            }
            for (const auto& zone : board.Squares)
                for (const Square& square : zone) pawnsOnBoard += square.Pawns.size();
            ASSERT_EQ(pawnsOnBoard, 16u);
            if (status.LastMovement && status.LastMovement->KilledPawn) ++kills;

            remaining.Refresh(records.Remaining());
            if (status.CurrentState == GameStateType::MOVING) {
                ASSERT_TRUE(remaining.HasValidMovement());
                ASSERT_EQ(remaining.HasMandatoryMovement(), match.Remaining().IsForced());
            }
        }
        EXPECT_EQ(GameStatus::CreateOrEmpty(records.Status()).CurrentState, GameStateType::FINISH);
        EXPECT_GT(kills, 0);
    }
}

TEST(MatchRecords, HaveDefaultsForWhatIsMissing) {
    const auto status = GameStatus::CreateOrEmpty(GameServerObject{{"state", "moving"}, {"playerTurnZone", 2}});
    EXPECT_TRUE(status.IsNewGame()) << "names are case-sensitive";
    EXPECT_EQ(status.LastInvalidExtraMove, -1);
    EXPECT_FALSE(status.GetCurrentPlayerPlaying());
    EXPECT_FALSE(status.GetCurrentDiceRoll());
    EXPECT_FALSE(status.GetLastPawnFromZone(2));

    EXPECT_EQ(Player::CreateOrEmpty({}).PartnerZone, -2);
    EXPECT_TRUE(GameConfig::CreateOrEmpty({}).ReRollEnabled);
    EXPECT_EQ(TurnTimer::CreateOrEmpty({}).TimerDuration, 10);
    EXPECT_TRUE(Movement::CreateOrEmpty({}).DoesConsumeDice);
    EXPECT_EQ(Board::CreateOrEmpty({}).Zones, 4);
    EXPECT_EQ(Board::CreateOrEmpty({}).Find({0, 0}), nullptr);

    Pawn pawn{.PawnId = {3, 1}, .SquareId = {1, 5}};
    EXPECT_EQ(pawn.ToString(), "[Square[1, 5], Pawn[1, 3]]");
    pawn.Refresh(GameServerObject{{"pawnId", GameServerObject{{"id", 2}, {"zone", 0}}}});
    EXPECT_EQ(pawn.ToString(), "[Square[-1, -1], Pawn[0, 2]]");
    EXPECT_FALSE(pawn.SquareId.IsSet());
}

TEST(MatchRecords, TellResultsAndSeats) {
    const GameServerObject reward{{"currency", "COINS"},
                                  {"base", std::int64_t(500)},
                                  {"total", 750.0},
                                  {"bonus", GameServerArray::Of(GameServerObject{{"id", "vip"}})}};
    const auto result = MatchResult::CreateOrEmpty(GameServerObject{
        {"idUser", std::int64_t(7)}, {"isWinner", true}, {"rewards", GameServerArray::Of(reward, GameServerObject())}});
    using Currency = MatchReward::CurrencyParser::ParsedCurrency;
    ASSERT_EQ(result.Rewards.size(), 2u);
    EXPECT_EQ(result.Rewards[0].ParsedCurrency, Currency::Coins);
    EXPECT_EQ(result.Rewards[0].Bonuses.at(0).Id, "vip");
    EXPECT_EQ(result.Rewards[1].ParsedCurrency, Currency::Unknown);

    const GameServerObject seat{{"position", std::uint8_t(2)}, {"kwId", std::int64_t(7)}, {"level", std::int16_t(9)}};
    const auto seats = PlayerStatus::CreateOrEmpty(GameServerObject{{"players", GameServerArray::Of(seat)}});
    EXPECT_EQ(seats.Players.at(0).Position, 2);
    EXPECT_EQ(seats.Players.at(0).Level, 9);
}

/// Everybody counts on four: boxes, colours, pawns.
TEST(MatchRecords, KnowNobodyOnASeatThatNoTableHas) {
    GameServerArray players;
    for (const std::uint8_t position : {3, 4, 5, 255, 0})
        players.Add(GameServerObject{{"position", position}, {"kwId", std::int64_t(position) + 1}});
    const auto seats = PlayerStatus::CreateOrEmpty(GameServerObject{{"players", players}});
    ASSERT_EQ(seats.Players.size(), 2u);
    EXPECT_EQ(seats.Players[0].KestrowId, 4);
    EXPECT_EQ(seats.Players[1].KestrowId, 1);
}

TEST(MatchRecords, ShowNamesOnOneLine) {
    for (const auto& [name, shown] : {std::pair("Ada", "Ada"),
                                      {"  Ada\r\n\tLove ", "Ada   Love"},
                                      {"Ada\u2028Love", "Ada Love"},
                                      {"The one and only Ada Lovelace", "The one and only Ada…"},
                                      {"", ""}}) {
        KestrowLib::PlayerStatusDataWrapper player;
        player.NickName = name;
        EXPECT_EQ(player.ShownName(), shown);
    }
}

TEST(DiceRollToMovement, KnowsWhenThereIsNoChoice) {
    const Effects none, kill{MovementSideEffect::KILL};
    EXPECT_TRUE(Offer({Move(5, 9, none), Move(5, 9, kill)}).HasMandatoryMovement());
    EXPECT_FALSE(Offer({Move(5, 9, kill), Move(5, 9, none)}).HasMandatoryMovement());
    EXPECT_FALSE(Offer({Move(5, 9, {}), Move(5, 9, kill)}).HasMandatoryMovement()) << "no list isn't an empty one";
    EXPECT_FALSE(Offer({Move(5, 9, none), Move(5, 8, none)}).HasMandatoryMovement());
    EXPECT_FALSE(Offer({}).HasMandatoryMovement());
    auto offer = Offer({Move(5, 9, none), Move(5, 8, none)});
    offer.MovementsByPawns.push_back(offer.MovementsByPawns.front());
    offer.MovementsByPawns[0].Movements[0].ValidMove = false;
    EXPECT_EQ(std::ranges::distance(offer.ValidMoves()), 3);
}

TEST(DiceRollToMovement, LooksAtValidMovementsAlone) {
    Movement forbidden = Move(5, 9, {});
    forbidden.ValidMove = false;
    auto offer = Offer({forbidden, Move(5, 6, Effects{MovementSideEffect::REMOVE_BRIDGE}), forbidden});
    offer.MovementsByPawns.push_back({.Pawn = {.PawnId = {1, 0}}, .Movements = {forbidden}});

    EXPECT_TRUE(offer.HasToRemoveBridge());
    EXPECT_FALSE(offer.CanMoveWithExtraMove());
    ASSERT_EQ(offer.GetSelectablePawns().size(), 1u);
    EXPECT_EQ(offer.GetSelectablePawns()[0].PawnId, PawnId(0, 0));
    EXPECT_EQ(offer.GetPossibleMovementsForPawn({0, 0})->size(), 1u);
    EXPECT_TRUE(offer.GetPossibleMovementsForPawn({1, 0})->empty());
    EXPECT_FALSE(offer.GetPossibleMovementsForPawn({2, 0}));

    Movement extra = Move(6, 8, {});
    extra.DoesConsumeDice = false;
    offer.MovementsByPawns[1].Movements = {extra};
    EXPECT_TRUE(offer.CanMoveWithExtraMove());
    EXPECT_FALSE(offer.HasToRemoveBridge());
    EXPECT_TRUE(Offer({}).HasToRemoveBridge());
}

TEST(MatchRecords, SurviveDamagedData) {
    RecordFuzzer fuzzer(3);
    for (int i = 0; i < 2000; ++i) fuzzer.Step();
    EXPECT_GT(fuzzer.Accepted(), 1000) << "most damage costs a value, not the record";
    EXPECT_GT(fuzzer.Refused(), 0);
}

TEST(MatchRecords, DescribeThemselvesForTheLog) {
    const DiceRoll roll{.Dice = {{.Value = 3}, {.Value = 5}}};
    EXPECT_EQ(DiceRolls{.DiceRoll = {roll}}.ToString(),
              "[DiceRollS] Dice Rolls:\n- Roll[0]:\n[DiceRoll] Dice:\n-- 3-- 5\n");
    Movement movement = Move(5, 9, Effects{MovementSideEffect::KILL});
    movement.RollValues = {1, 3};
    movement.ToSquare = {};
    EXPECT_EQ(movement.ToString(),
              "============= Movement Info =============\n"
              "- Valid Move: True\n- Roll Values: [1, 3]\n- From: Square[0, 5]\n- To: null\n- Side effects: \n  -KILL\n"
              "=========================================");
}

}  // namespace
}  // namespace TandrelRudivirod::Domain::Models

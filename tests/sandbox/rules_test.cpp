#include <gtest/gtest.h>

#include <sstream>

#include "sandbox/rules/names.h"

namespace sandbox::rules {
namespace {

// On the classic board a zone's track is 1 to 17, its corridor 18 to 24 and its goal 25; zone 0 turns off the track
// after (3, 12). Squares 1, 7 and 12 are safe. Ludo: 1 to 13, 14 to 18, 19; turning off at the same square.
using Placed = std::vector<std::pair<PawnId, SquareId>>;

std::ostream& operator<<(std::ostream& out, PawnId pawn) { return out << "p" << pawn.zone << pawn.id; }

std::string Describe(const Movement& movement) {
    std::ostringstream out;
    out << movement.pawn << " " << movement.from.zone << "," << movement.from.position << ">" << movement.to.zone << ","
        << movement.to.position << " by";
    for (const int value : movement.values) out << " " << value;
    if (movement.isBonus) out << " bonus";
    for (const SideEffect effect : movement.effects) out << " " << NameOf(effect);
    if (movement.kills) out << " of " << *movement.kills;
    return out.str();
}

std::string Describe(const Status& status) {
    std::ostringstream out;
    out << status.zoneOnTurn << " " << NameOf(status.state) << "/" << NameOf(status.previousState) << "/"
        << NameOf(status.action);
    if (status.endTurnReason != EndTurnReason::None) out << " " << NameOf(status.endTurnReason);
    if (status.lostBonus) out << " lost " << status.lostBonus;
    if (status.killed) out << " killed " << *status.killed;
    return out.str();
}

struct Situation {
    const char* name;
    Game game;
    bool pairs;
    Placed placed;
    std::vector<int> dice;
    std::vector<std::string> offered;
};

/// Pawns of zone 0 that are out of play, so that a situation is about the others.
Placed InGoal(std::initializer_list<int> ids, Placed others) {
    for (const int id : ids) others.push_back({{id, 0}, {0, 25}});
    return others;
}

TEST(Rules, OfferTheMovementsOfASituation) {
    const Situation situations[] = {
        {"a five brings a pawn out, and has to",
         Game::Rudivirod,
         false,
         InGoal({2, 3}, {{{1, 0}, {0, 3}}}),
         {5, 2},
         {"p00 0,0>0,1 by 5 HALL MOVE_TO_SAFE"}},
        {"so does a sum of five",
         Game::Rudivirod,
         false,
         InGoal({1, 2, 3}, {}),
         {4, 1},
         {"p00 0,0>0,1 by 4 1 HALL MOVE_TO_SAFE"}},
        {"each die and their sum; one other pawn is killed, on a safe square it is joined",
         Game::Rudivirod,
         false,
         InGoal({1, 2, 3}, {{{0, 0}, {0, 4}}, {{0, 2}, {0, 6}}, {{1, 2}, {0, 7}}}),
         {2, 3},
         {"p00 0,4>0,6 by 2 KILL of p20", "p00 0,4>0,7 by 3 MOVE_TO_SAFE", "p00 0,4>0,9 by 2 3"}},
        {"a bridge bars the way",
         Game::Rudivirod,
         false,
         InGoal({1, 2, 3}, {{{0, 0}, {0, 4}}, {{0, 2}, {0, 8}}, {{1, 2}, {0, 8}}}),
         {2, 4},
         {"p00 0,4>0,6 by 2"}},
        {"also to the seat that built it",
         Game::Rudivirod,
         false,
         InGoal({3}, {{{0, 0}, {0, 4}}, {{1, 0}, {0, 6}}, {{2, 0}, {0, 6}}}),
         {3, 1},
         {"p00 0,4>0,5 by 1", "p01 0,6>0,9 by 3 REMOVE_BRIDGE", "p01 0,6>0,7 by 1 REMOVE_BRIDGE MOVE_TO_SAFE",
          "p01 0,6>0,10 by 3 1 REMOVE_BRIDGE", "p02 0,6>0,9 by 3 REMOVE_BRIDGE",
          "p02 0,6>0,7 by 1 REMOVE_BRIDGE MOVE_TO_SAFE", "p02 0,6>0,10 by 3 1 REMOVE_BRIDGE"}},
        {"doubles open a bridge",
         Game::Rudivirod,
         false,
         InGoal({3}, {{{0, 0}, {0, 14}}, {{1, 0}, {0, 6}}, {{2, 0}, {0, 6}}}),
         {2, 2},
         {"p01 0,6>0,8 by 2 REMOVE_BRIDGE", "p01 0,6>0,10 by 2 2 REMOVE_BRIDGE", "p02 0,6>0,8 by 2 REMOVE_BRIDGE",
          "p02 0,6>0,10 by 2 2 REMOVE_BRIDGE"}},
        {"two of different seats fill a safe square but bar nobody",
         Game::Rudivirod,
         true,
         InGoal({1, 2, 3}, {{{0, 0}, {0, 6}}, {{0, 1}, {0, 7}}, {{0, 3}, {0, 7}}}),
         {1, 3},
         {"p00 0,6>0,9 by 3", "p00 0,6>0,10 by 1 3"}},
        {"who comes out onto a full hall sends the last comer home and bridges with an own pawn",
         Game::Rudivirod,
         false,
         InGoal({2, 3}, {{{1, 0}, {0, 1}}, {{0, 2}, {0, 1}}}),
         {5, 5},
         {"p00 0,0>0,1 by 5 HALL KILL MOVE_TO_SAFE BRIDGE of p20"}},
        {"two own pawns fill the hall",
         Game::Rudivirod,
         false,
         InGoal({3}, {{{1, 0}, {0, 1}}, {{2, 0}, {0, 1}}}),
         {5, 2},
         {"p01 0,1>0,6 by 5 REMOVE_BRIDGE", "p01 0,1>0,3 by 2 REMOVE_BRIDGE", "p01 0,1>0,8 by 5 2 REMOVE_BRIDGE",
          "p02 0,1>0,6 by 5 REMOVE_BRIDGE", "p02 0,1>0,3 by 2 REMOVE_BRIDGE", "p02 0,1>0,8 by 5 2 REMOVE_BRIDGE"}},
        {"into the corridor, into the goal, and back from it but not out of the corridor",
         Game::Rudivirod,
         false,
         InGoal({2, 3}, {{{0, 0}, {3, 12}}, {{1, 0}, {0, 23}}}),
         {2, 6},
         {"p00 3,12>0,19 by 2 ENTER_CORRIDOR", "p00 3,12>0,23 by 6 ENTER_CORRIDOR",
          "p00 3,12>0,25 by 2 6 ARRIVED_TO_END", "p01 0,23>0,25 by 2 ARRIVED_TO_END", "p01 0,23>0,21 by 6",
          "p01 0,23>0,19 by 2 6"}},
        {"others pass the corridor",
         Game::Rudivirod,
         false,
         InGoal({1, 2, 3}, {{{0, 0}, {1, 12}}}),
         {1, 2},
         {"p00 1,12>1,13 by 1", "p00 1,12>1,14 by 2", "p00 1,12>1,15 by 1 2"}},
        {"partners share any square",
         Game::Rudivirod,
         true,
         InGoal({1, 2, 3}, {{{0, 0}, {0, 4}}, {{0, 2}, {0, 6}}, {{0, 1}, {0, 5}}}),
         {2, 1},
         {"p00 0,4>0,6 by 2", "p00 0,4>0,5 by 1 KILL of p10", "p00 0,4>0,7 by 2 1 MOVE_TO_SAFE"}},
        {"a seat that is home moves its partner's pawns",
         Game::Rudivirod,
         true,
         InGoal({0, 1, 2, 3}, {}),
         {5, 1},
         {"p20 2,0>2,1 by 5 HALL MOVE_TO_SAFE", "p21 2,0>2,1 by 5 HALL MOVE_TO_SAFE",
          "p22 2,0>2,1 by 5 HALL MOVE_TO_SAFE", "p23 2,0>2,1 by 5 HALL MOVE_TO_SAFE"}},
        {"in Ludo crowds share a safe square and bar nobody",
         Game::Ludo,
         false,
         {{{0, 0}, {0, 6}},
          {{1, 0}, {0, 19}},
          {{2, 0}, {0, 19}},
          {{3, 0}, {0, 19}},
          {{0, 2}, {0, 7}},
          {{1, 2}, {0, 7}}},
         {1},
         {"p00 0,6>0,7 by 1 MOVE_TO_SAFE"}},
    };
    for (const Situation& situation : situations) {
        SCOPED_TRACE(situation.name);
        Dice dice(1);
        dice.FallNext(situation.dice);
        Match match({.game = situation.game,
                     .seats = situation.pairs ? 4 : 2,
                     .pairs = situation.pairs,
                     .placed = situation.placed},
                    dice);
        match.Start();
        ASSERT_EQ(match.AcceptDice(0), Refusal::None);
        std::vector<std::string> offered;
        for (const Movement& movement : match.Remaining().movements) offered.push_back(Describe(movement));
        EXPECT_EQ(offered, situation.offered);
    }
}

struct Course {
    const char* name;
    Game game;
    Placed placed;
    std::vector<int> dice;
    std::vector<std::string> statuses;
};

TEST(Rules, LeadThroughATurn) {
    const Course courses[] = {
        {"a roll without a movement",
         Game::Rudivirod,
         {},
         {1, 2, 1, 2},
         {"0 END_TURN/PREPARING_MOVE/ACCEPT_DICE NO_MOVEMENTS", "2 PREPARING_MOVE/END_TURN/END_TURN"}},
        {"a die left over, another die, the end",
         Game::Rudivirod,
         InGoal({1, 2, 3}, {}),
         {5, 2, 1, 2},
         {"0 MOVING/PREPARING_MOVE/ACCEPT_DICE", "0 MOVING/MOVING/MOVE", "0 END_TURN/MOVING/MOVE",
          "2 PREPARING_MOVE/END_TURN/END_TURN"}},
        {"doubles without a movement roll again, the third time for nothing",
         Game::Rudivirod,
         {},
         {1, 1, 2, 2, 3, 3},
         {"0 PREPARING_MOVE/PREPARING_MOVE/ACCEPT_DICE", "0 PREPARING_MOVE/PREPARING_MOVE/ACCEPT_DICE",
          "0 END_TURN/PREPARING_MOVE/ACCEPT_DICE MAX_DICES_RULE", "2 PREPARING_MOVE/END_TURN/END_TURN MAX_DICES_RULE"}},
        {"doubles with movements roll again, the third time costs the last moved pawn",
         Game::Rudivirod,
         InGoal({1, 2, 3}, {{{0, 0}, {0, 2}}}),
         {1, 1, 2, 2, 3, 3, 1, 2},
         {"0 MOVING/PREPARING_MOVE/ACCEPT_DICE", "0 MOVING/MOVING/MOVE", "0 PREPARING_MOVE/MOVING/MOVE",
          "0 MOVING/PREPARING_MOVE/ACCEPT_DICE", "0 MOVING/MOVING/MOVE", "0 PREPARING_MOVE/MOVING/MOVE",
          "0 END_TURN/PREPARING_MOVE/ACCEPT_DICE MAX_DICES_RULE killed p00",
          "2 PREPARING_MOVE/END_TURN/END_TURN MAX_DICES_RULE killed p00",
          "2 END_TURN/PREPARING_MOVE/ACCEPT_DICE NO_MOVEMENTS"}},
        {"a kill earns twenty steps, which come before the other die",
         Game::Rudivirod,
         InGoal({1, 2, 3}, {{{0, 0}, {0, 2}}, {{0, 2}, {0, 4}}}),
         {2, 3, 1, 2},
         {"0 MOVING/PREPARING_MOVE/ACCEPT_DICE", "0 MOVING/MOVING/MOVE killed p20", "0 MOVING/MOVING/MOVE",
          "0 END_TURN/MOVING/MOVE"}},
        {"steps that no pawn can walk are lost",
         Game::Rudivirod,
         InGoal({2, 3}, {{{0, 0}, {0, 22}}, {{1, 0}, {0, 24}}}),
         {3, 2, 1, 2},
         {"0 MOVING/PREPARING_MOVE/ACCEPT_DICE", "0 END_TURN/MOVING/MOVE lost 10"}},
        {"the last pawn home",
         Game::Rudivirod,
         InGoal({1, 2, 3}, {{{0, 0}, {0, 22}}}),
         {3, 2},
         {"0 MOVING/PREPARING_MOVE/ACCEPT_DICE", "0 FINISH/MOVING/MOVE"}},
        {"in Ludo a six rolls again first and both dice are played",
         Game::Ludo,
         {},
         {6, 3, 1},
         {"0 PREPARING_MOVE/PREPARING_MOVE/ACCEPT_DICE", "0 MOVING/PREPARING_MOVE/ACCEPT_DICE", "0 MOVING/MOVING/MOVE",
          "0 END_TURN/MOVING/MOVE", "2 PREPARING_MOVE/END_TURN/END_TURN"}},
        {"the third six ends the turn and costs nothing",
         Game::Ludo,
         {{{0, 0}, {0, 3}}},
         {6, 6, 6, 1},
         {"0 PREPARING_MOVE/PREPARING_MOVE/ACCEPT_DICE", "0 PREPARING_MOVE/PREPARING_MOVE/ACCEPT_DICE",
          "0 END_TURN/PREPARING_MOVE/ACCEPT_DICE MAX_DICES_RULE", "2 PREPARING_MOVE/END_TURN/END_TURN MAX_DICES_RULE"}},
        {"a kill in Ludo earns a roll",
         Game::Ludo,
         {{{0, 0}, {0, 3}}, {{0, 2}, {0, 5}}},
         {2, 1, 1},
         {"0 MOVING/PREPARING_MOVE/ACCEPT_DICE", "0 PREPARING_MOVE/MOVING/MOVE killed p20",
          "0 MOVING/PREPARING_MOVE/ACCEPT_DICE", "0 END_TURN/MOVING/MOVE"}},
    };
    for (const Course& course : courses) {
        SCOPED_TRACE(course.name);
        Dice dice(1);
        dice.FallNext(course.dice);
        Match match({.game = course.game, .placed = course.placed}, dice);
        match.Start();
        std::vector<std::string> statuses;
        while (statuses.size() < course.statuses.size()) {
            const int zone = match.Current().zoneOnTurn;
            const bool isOffered = !match.Available().front().movements.empty();
            Refusal refusal = match.AcceptDice(zone);
            if (refusal == Refusal::None && match.Current().endTurnReason == EndTurnReason::MaxDices)
                EXPECT_FALSE(isOffered) << "nobody should be asked for a movement that can't be made";
            if (refusal != Refusal::None) refusal = match.EndTurn(zone);
            if (refusal != Refusal::None) {
                const Movement first = match.Remaining().movements.at(0);
                refusal = match.Move(zone, first.pawn, first.values);
            }
            ASSERT_EQ(refusal, Refusal::None);
            statuses.push_back(Describe(match.Current()));
        }
        EXPECT_EQ(statuses, course.statuses);
    }
}

TEST(Rules, RefuseWhatWasNotOffered) {
    Dice dice(1);
    dice.FallNext(std::vector{5, 2, 1, 1, 1, 2});
    Match match({.rerollPrices = {10}, .placed = {{{1, 0}, {0, 3}}}}, dice);
    match.Start();
    const int step = match.Current().step;
    EXPECT_EQ(match.AcceptDice(2), Refusal::NotOnTurn);
    EXPECT_EQ(match.Move(0, {0, 0}, std::vector{5}), Refusal::WrongState);
    EXPECT_EQ(match.AcceptDice(0, 2), Refusal::NoSuchRoll);
    EXPECT_EQ(match.AcceptDice(0, -1), Refusal::NoSuchRoll);
    ASSERT_EQ(match.AcceptDice(0), Refusal::None);
    EXPECT_EQ(match.AcceptDice(0), Refusal::WrongState);
    EXPECT_EQ(match.EndTurn(0), Refusal::WrongState);
    EXPECT_EQ(match.Move(0, {1, 0}, std::vector{2}), Refusal::NotOffered) << "the five has to be played first";
    EXPECT_EQ(match.Move(0, {0, 2}, std::vector{5}), Refusal::NotOffered);
    EXPECT_EQ(match.Move(0, {7, 9}, std::vector<int>{}), Refusal::NotOffered);
    EXPECT_EQ(match.Current().step, step + 1);
}

TEST(Rules, SellOneRerollForEachPrice) {
    Dice dice(1);
    dice.FallNext(std::vector{1, 2, 5, 6});
    Match match({.rerollPrices = {10}, .placed = InGoal({1, 2, 3}, {})}, dice);
    match.Start();
    ASSERT_EQ(match.Available().size(), 2u);
    EXPECT_TRUE(match.Available()[0].movements.empty());
    EXPECT_EQ(Describe(match.Available()[1].movements.at(0)), "p00 0,0>0,1 by 5 HALL MOVE_TO_SAFE");
    ASSERT_EQ(match.AcceptDice(0, 1), Refusal::None);
    EXPECT_EQ(match.Current().state, State::Moving);
    while (match.Current().zoneOnTurn == 0 || match.Current().state != State::EndTurn) {
        const int zone = match.Current().zoneOnTurn;
        if (match.Current().state == State::PreparingMove) {
            EXPECT_EQ(match.Available().size(), zone == 0 ? 1u : 2u);
        }
        if (match.AcceptDice(zone) == Refusal::None || match.EndTurn(zone) == Refusal::None) continue;
        const Movement first = match.Remaining().movements.at(0);
        ASSERT_EQ(match.Move(zone, first.pawn, first.values), Refusal::None);
    }
}

TEST(Rules, SellNothingInPlaceOfASixThatLeadsOn) {
    Dice dice(1);
    dice.FallNext(std::vector{6, 6, 6, 2});
    Match match({.game = Game::Ludo, .rerollPrices = {10}}, dice);
    match.Start();
    std::vector<std::size_t> rolls{match.Available().size()};
    for (int six = 0; six < 2; ++six) {
        ASSERT_EQ(match.AcceptDice(0), Refusal::None);
        rolls.push_back(match.Available().size());
    }
    EXPECT_EQ(rolls, (std::vector<std::size_t>{1, 1, 2})) << "the third one ends the turn";
}

TEST(Rules, TakeAFiveForTheForcedMovementThatUsesTwo) {
    Dice dice(1);
    dice.FallNext(std::vector{5, 5});
    // One five would end on a full safe square, which bars nobody.
    Match match({.seats = 3, .placed = InGoal({1, 2, 3}, {{{0, 0}, {0, 2}}, {{0, 1}, {0, 7}}, {{0, 2}, {0, 7}}})},
                dice);
    match.Start();
    ASSERT_EQ(match.AcceptDice(0), Refusal::None);
    ASSERT_EQ(match.Remaining().movements.size(), 1u);
    EXPECT_EQ(match.Move(0, {0, 0}, std::vector{5}), Refusal::None);
    EXPECT_EQ(match.Places().SquareOf({0, 0}), (SquareId{0, 12}));
}

}  // namespace
}  // namespace sandbox::rules

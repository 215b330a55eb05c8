/*
 * Compares the ways that the client works out for pawns with the positions of the squares on its
 * board. A bot plays a match by the rules, and every movement it makes from a square on the way is
 * handed to ProcessPath, whose places must lead step by step to the target. Further tests cover
 * the turn at the goal, the room left in the goal and ids that aren't on the board. Each test runs
 * once for Rudivirod and once for Ludo.
 */
#include <numeric>

#include "client/match/model/model/game_status.h"
#include "sandbox/rules/bot.h"
#include "tests/board/board_test.h"

namespace TandrelRudivirod::Domain::Board {
namespace {

using GameFramework::GameMode;
using test_support::BoardStage;

class Positions : public test_support::BoardTest, public testing::WithParamInterface<GameMode> {
protected:
    Positions() { PutUp(stage); }
    /// Every step leads to a neighbouring square.
    void ExpectWay(engine::Vec3 from, const std::vector<engine::Vec3>& path, const Models::SquareId& to) {
        for (const engine::Vec3 place : path) {
            // Together the two bounds catch a skipped square, which would be too far away, and a
            // square that comes twice, which would be too near.
            EXPECT_LT((place - from).Length(), 75);
            EXPECT_GT((place - from).Length(), 20);
            from = place;
        }
        EXPECT_LT((positions.GetPosition(to) - from).Length(), 1);
    }

    BoardStage stage{GetParam(), 2};
    // Taken from stage, which therefore has to be declared before it.
    ISquarePositionProvider& positions = stage.Get<ISquarePositionProvider>();
};

INSTANTIATE_TEST_SUITE_P(, Positions, testing::Values(GameMode::Rudivirod, GameMode::Ludo));

TEST_P(Positions, WalkEveryMovementOfAMatch) {
    sandbox::rules::Bot bot(3);
    int walks = 0, kills = 0;
    while (!stage.match.HasEnded()) {
        bot.Play(stage.match);
        if (stage.match.Current().action != sandbox::rules::Action::Move) continue;
        const auto last = Models::GameStatus::CreateOrEmpty(sandbox::MatchRecords(stage.match).Status()).LastMovement;
        // A copy, because ProcessPath changes the movement: after the blow its kill is gone.
        Models::Movement movement = last->Movements.front();
        if (movement.FromSquare.SquareId.ZonePosition == 0) continue;
        SCOPED_TRACE(movement.ToString());

        // One place for each point rolled, so rolls of 6 and 3 make 9 places.
        const auto steps = std::size_t(std::accumulate(movement.RollValues.begin(), movement.RollValues.end(), 0));
        auto path = positions.ProcessPath(movement, last->Pawn.PawnId);
        if (movement.HasKill()) {
            ++kills;
            // A way with a kill comes in two parts. For a roll of 5 the first call gives four
            // places, and the second one, after the signal, gives the fifth.
            EXPECT_EQ(path.size(), steps - 1) << "it stops before its victim";
            stage.Publish(Signals::Game::KillAnimationCompletedSignal());
            const auto blow = positions.ProcessPath(movement, last->Pawn.PawnId);
            EXPECT_FALSE(movement.HasKill());
            path.insert(path.end(), blow.begin(), blow.end());
        }
        EXPECT_EQ(path.size(), steps);
        ExpectWay(positions.GetPosition(movement.FromSquare.SquareId), path, movement.ToSquare.SquareId);
        ++walks;
    }
    EXPECT_GT(walks, 50);
    EXPECT_GT(kills, 0);
}

TEST_P(Positions, WalkBackFromTheGoalWhenTheRollIsTooHigh) {
    const auto board = stage.Board();
    const auto goal = int(board->Squares[1].size()) - 1;
    Models::Movement movement;
    // From two squares before the goal, a roll of 4 leads to goal - 1, goal, goal - 1 and goal -
    // 2. The pawn ends where it began, and path[1] is the goal.
    movement.FromSquare = movement.ToSquare = board->Squares[1][std::size_t(goal - 2)];
    movement.RollValues = {4};
    const auto path = positions.ProcessPath(movement, {0, 1});
    ASSERT_EQ(path.size(), 4u);
    EXPECT_EQ(path[1], positions.GetPosition({1, goal}));
    ExpectWay(positions.GetPosition({1, goal - 2}), path, {1, goal - 2});
}

TEST_P(Positions, AreFullInAGoalThatWaitsForItsLastPawn) {
    auto board = stage.Board();
    auto& goal = board->Squares[1].back();
    ASSERT_EQ(goal.Type, Models::SquareType::END);
    goal.Pawns.resize(3);
    for (int i = 0; i < 3; ++i) goal.Pawns[std::size_t(i)].PawnId = {i, 1};
    stage.Get<Providers::IBoardProvider>().OnBoardReceived(board);
    EXPECT_FALSE(positions.IsEndSquareFull(goal.SquareId, {2, 1})) << "the third one arrives, and the server knows it";
    // Pawn 2 is one of the three in the goal and must not count against itself, while pawn 3 finds
    // three others there.
    EXPECT_TRUE(positions.IsEndSquareFull(goal.SquareId, {3, 1}));
}

TEST_P(Positions, KnowNothingOfSquaresThatAreNotThere) {
    // A default id, a zone and a position beyond the board, and negative numbers must all give
    // empty results.
    for (const Models::SquareId square : {Models::SquareId(), {4, 1}, {0, 999}, {-5, -5}}) {
        EXPECT_EQ(positions.GetBoardPiece(square), nullptr);
        EXPECT_FALSE(positions.IsEndSquareFull(square, {}));
        Models::Movement movement;
        movement.FromSquare.SquareId = movement.ToSquare.SquareId = square;
        movement.RollValues = {6};
        EXPECT_TRUE(positions.ProcessPath(movement, {0, 0}).empty());
    }
}

}  // namespace
}  // namespace TandrelRudivirod::Domain::Board

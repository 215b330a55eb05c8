/*
 * Feeds hand-made records straight into the providers that hold the state of a match, then checks
 * their answers and the signals they send. A Heard object has to exist before the call whose
 * signal it is to count. The providers also work on one another: movements given to the movement
 * providers change the squares of the board provider, and the zone given to the status provider
 * decides what the player status provider says about turns. Questions about kills are answered by
 * tasks, so that test steps the application before it looks at a result.
 */
#include "client/match/model/providers/auto_move_provider.h"
#include "client/match/model/providers/available_movements_provider.h"
#include "client/match/model/providers/current_dice_roll_to_movement_provider.h"
#include "client/match/model/providers/last_movement_provider.h"
#include "client/match/model/providers/last_timer_provider.h"
#include "client/match/model/providers/pawns_provider.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/model/providers/players_provider.h"
#include "client/match/model/providers/step_provider.h"
#include "tests/match/match_services.h"

namespace TandrelRudivirod::Domain::Providers {
namespace {

using namespace Models;
using namespace Signals::RoomVars;
using namespace Signals::UserVars;
using Signals::Game::PlayersChangeSignal;

class Providers : public MatchServices {
protected:
    // The second player has index 1 but Zone 2, so a lookup by index can be told from a lookup by
    // zone. The second number of a PawnId is the zone. Pawns {0, 0} and {1, 0} share square {0,
    // 5}, while {0, 2} stands alone.
    static std::shared_ptr<std::vector<Player>> TwoPlayers() {
        std::vector<Player> players(2);
        players[0].Zone = 0;
        players[0].Pawns = {{.PawnId = {0, 0}, .SquareId = {0, 5}}, {.PawnId = {1, 0}, .SquareId = {0, 5}}};
        players[1].Zone = 2;
        players[1].Pawns = {{.PawnId = {0, 2}, .SquareId = {1, 3}}};
        players[1].DiceContainer.CurrentDiceRoll.Dice = {{.Value = 6}};
        return std::make_shared<std::vector<Player>>(players);
    }
    // Zone 0 alone, with squares 0 to 9, so a square of zone 1 lies off this board.
    static std::shared_ptr<Board> OneZone() {
        Board board;
        board.Squares.resize(1);
        for (int i = 0; i < 10; ++i) board.Squares[0].push_back({.SquareId = {0, i}});
        return std::make_shared<Board>(board);
    }
    // The destination carries a bridge and two pawns, the origin carries no pawns. This lets a
    // test see both ends of a movement being written to the board.
    static Movement Move(int from, int to) {
        Movement movement{.ValidMove = true};
        movement.FromSquare.SquareId = {0, from};
        movement.ToSquare = {.SquareId = {0, to}, .HasBridge = true, .Pawns = {{}, {}}};
        return movement;
    }
};

TEST_F(Providers, AnnounceWhateverTheyAreGiven) {
    Heard<StepChangeSignal> steps;
    EXPECT_EQ(Get<IStepProvider>().Step(), -1);
    Get<IStepProvider>().OnStepReceived(4);
    // A repeated step is announced again: the provider does not filter out equal values.
    Get<IStepProvider>().OnStepReceived(4);
    EXPECT_EQ(steps.count, 2);
    EXPECT_EQ(Get<IStepProvider>().Step(), 4);

    Heard<StatusChangeSignal> statuses;
    const auto status = std::make_shared<GameStatus>(GameStatus{.CurrentState = GameStateType::MOVING});
    // Asking for a state before the first status must give false rather than fail on the missing
    // record.
    EXPECT_FALSE(Get<IStatusProvider>().IsInState(GameStateType::NEW_GAME));
    Get<IStatusProvider>().OnStatusReceived(status);
    EXPECT_TRUE(Get<IStatusProvider>().IsInState(GameStateType::MOVING));
    EXPECT_EQ(statuses.last.Status, status);

    Heard<LastTimerChangedSignal> timers;
    // The duration comes in milliseconds and is announced in seconds. 10.5 has an exact float
    // value, so comparing with EXPECT_EQ works here.
    Get<ILastTimerProvider>().OnTimeTurnReceived(std::make_shared<TurnTimer>(TurnTimer{.TimerDuration = 10'500}));
    EXPECT_EQ(timers.last.TimerSeconds, 10.5f);
    Get<ILastTimerProvider>().Dispose();
    EXPECT_FALSE(Get<ILastTimerProvider>().TurnTimer());

    Heard<CurrentMovementsChangeSignal> movements;
    EXPECT_FALSE(movements.last.HasMovements());
    // One pawn entry with nothing filled in is enough to count as having movements.
    Get<ICurrentDiceRollToMovementProvider>().OnDiceRollReceived(
        std::make_shared<DiceRollToMovement>(DiceRollToMovement{.MovementsByPawns = {{}}}));
    EXPECT_TRUE(movements.last.HasMovements());

    int changes = 0;
    auto& autoMove = Get<IAutoMoveProvider>();
    autoMove.AutoMoveChange.AddListener(
        decltype(autoMove.AutoMoveChange)::EventDelegate::Free([&](bool) { ++changes; }));
    autoMove.OnAutoMoveReceived(true);
    EXPECT_TRUE(autoMove.AutoMove());
    // Dispose takes the flag back to false without raising the event, so the count stays at the
    // one change from OnAutoMoveReceived.
    autoMove.Dispose();
    EXPECT_FALSE(autoMove.AutoMove());
    EXPECT_EQ(changes, 1);
}

TEST_F(Providers, KnowTheSeats) {
    Heard<PlayersChangeSignal> changes;
    auto& players = Get<IPlayersProvider>();
    // Without players there is no dice container, and clearing the roll has to cope with that.
    EXPECT_FALSE(players.GetCurrentDiceContainer());
    players.ClearCurrentDiceRoll();

    // The same players arrive twice and just the action differs: ACCEPT_DICE sends no change
    // signal, MOVE does. The 2 is the zone on turn.
    players.OnPlayersReceived(TwoPlayers(), 2, GameActionType::ACCEPT_DICE);
    EXPECT_EQ(changes.count, 0);
    players.OnPlayersReceived(TwoPlayers(), 2, GameActionType::MOVE);
    EXPECT_EQ(changes.count, 1);

    // Zone 2 belongs to the player at index 1, so the match is made by Zone and not by place in
    // the list.
    EXPECT_EQ(players.GetCurrentPlayerPlaying(), &players.Players()[1]);
    EXPECT_FALSE(players.GetReRollInfo(1));
    EXPECT_EQ(players.GetCurrentDiceContainer()->CurrentDiceRoll.Dice.size(), 1u);
    // Empties the dice but keeps the container, which is dereferenced again right after this.
    players.ClearCurrentDiceRoll();
    EXPECT_TRUE(players.GetCurrentDiceContainer()->CurrentDiceRoll.Dice.empty());
}

TEST_F(Providers, KnowThePawns) {
    auto& pawns = Get<IPawnsProvider>();
    EXPECT_TRUE(pawns.GetAllPawns().empty());
    pawns.OnPawnsReceived(TwoPlayers());
    EXPECT_EQ(pawns.GetAllPawns().size(), 3u);
    // The argument is an index into the players: index 1 is the player of Zone 2, who has one
    // pawn. Read as a zone, 1 would find nobody.
    EXPECT_EQ(pawns.GetPawnsOfPlayer(1).size(), 1u);
    EXPECT_TRUE(pawns.AreMorePawnsInSameSquare({0, 0}, {0, 5}));
    EXPECT_FALSE(pawns.AreMorePawnsInSameSquare({0, 2}, {1, 3}));
    EXPECT_TRUE(pawns.IsPawnInSquare({0, 2}, {1, 3}));
    EXPECT_FALSE(pawns.IsPawnInSquare({0, 2}, {1, 4}));
    // No player owns pawn {3, 2}. An unknown pawn gives false, even for a square where another
    // pawn stands.
    EXPECT_FALSE(pawns.IsPawnInSquare({3, 2}, {1, 3}));

    pawns.OnPawnSelected({1, 0});
    // Unselecting a pawn other than the selected one must leave the selection alone.
    pawns.OnPawnUnselected({0, 0});
    EXPECT_EQ(pawns.GetSelectedPawn(), PawnId(1, 0));
    pawns.Dispose();
    EXPECT_FALSE(pawns.GetSelectedPawn().IsSet());
    EXPECT_TRUE(pawns.GetAllPawns().empty());
}

TEST_F(Providers, KeepTheBoardUpToDateWithMovements) {
    auto& board = Get<IBoardProvider>();
    // -1 stands for a square that isn't known, be it for lack of a board or of the zone, whereas 0
    // is a known square without pawns.
    EXPECT_EQ(board.AmountOfPawnsInSquare({0, 3}), -1);
    board.OnBoardReceived(OneZone());
    EXPECT_EQ(board.AmountOfPawnsInSquare({0, 3}), 0);
    EXPECT_EQ(board.AmountOfPawnsInSquare({1, 3}), -1);

    auto& available = Get<IAvailableMovementsProvider>();
    EXPECT_FALSE(available.AnyValidMovement());
    const auto roll = std::make_shared<DiceRollToMovement>();
    roll->MovementsByPawns = {{.Movements = {Move(1, 3)}}};
    // Receiving an offer also writes its destination to the board: Move(1, 3) brings two pawns, so
    // square {0, 3} goes from 0 to 2.
    available.OnAvailableMovementsReceived({roll});
    EXPECT_TRUE(available.AnyValidMovement());
    EXPECT_EQ(available.GetMovementsFromDiceIndex(0), roll);
    EXPECT_FALSE(available.GetMovementsFromDiceIndex(1));
    EXPECT_FALSE(available.GetMovementsFromDiceIndex(-1));
    EXPECT_EQ(board.AmountOfPawnsInSquare({0, 3}), 2);

    // A movement that was made updates both ends. Square 3 is now the origin and takes over its
    // empty pawn list, so its count falls from 2 to 0, and square 7 gets the bridge.
    Get<ILastMovementProvider>().OnLastMovementReceived(
        std::make_shared<LastMovement>(LastMovement{.Movements = {Move(3, 7)}}));
    EXPECT_TRUE(board.HasSquareBridge({0, 7}));
    EXPECT_EQ(board.AmountOfPawnsInSquare({0, 3}), 0);
}

TEST_F(Providers, WaitForTheNextKill) {
    auto& last = Get<ILastMovementProvider>();
    const auto kill = [](int id) {
        return std::make_shared<LastMovement>(
            LastMovement{.Pawn = {.PawnId = {0, 0}}, .KilledPawn = KilledPawn{.Pawn = {id, 2}, .To = {2, 0}}});
    };
    // Both questions are asked before there is a kill, so the tasks have to stay open. A movement
    // without a killed pawn must not complete them.
    const auto killed = last.GetKilledPawn();
    const auto killer = last.GetKillerPawn();
    last.OnLastMovementReceived(std::make_shared<LastMovement>());
    application.Step(2);
    EXPECT_FALSE(killed.IsDone());
    last.OnLastMovementReceived(kill(1));
    application.Step(2);
    EXPECT_EQ(killed.Result(), PawnId(1, 2));
    EXPECT_EQ(killer.Result(), PawnId(0, 0));
    EXPECT_EQ(last.GetKilledPawnSquare(), SquareId(2, 0));

    // After the reset the old kill no longer answers, so a new question waits for the next one.
    last.ResetKillData();
    const auto next = last.GetKilledPawn();
    application.Step(2);
    EXPECT_FALSE(next.IsDone());
    // Dispose cancels whoever still waits, but the provider stays usable: a question asked
    // afterwards is answered by the next kill.
    last.Dispose();
    application.Step();
    EXPECT_EQ(next.Status(), engine::TaskStatus::Cancelled);

    const auto afterwards = last.GetKilledPawn();
    last.OnLastMovementReceived(kill(3));
    application.Step(2);
    EXPECT_EQ(afterwards.Result(), PawnId(3, 2));
}

TEST_F(Providers, KnowWhoseTurnItIs) {
    auto& seats = Get<IPlayerStatusProvider>();
    const auto turnOf = [&](int zone) {
        Get<IStatusProvider>().OnStatusReceived(std::make_shared<GameStatus>(GameStatus{.PlayerTurnZone = zone}));
    };
    EXPECT_FALSE(seats.IsLocalTurn());
    turnOf(-1);
    EXPECT_FALSE(seats.IsLocalTurn()) << "nobody is on turn, and the player has no seat";

    game->kestrowId = 9;
    const auto status = std::make_shared<PlayerStatus>();
    // The local player is found by KestrowId: 9 sits at Position 2. The status still names zone
    // -1, so having a seat doesn't yet make it the local turn.
    status->Players = {{.Position = 0, .KestrowId = 7}, {.Position = 2, .KestrowId = 9}};
    seats.OnPlayerStatusReceived(status);
    EXPECT_EQ(seats.GetLocalPlayerZone(), 2);
    EXPECT_FALSE(seats.IsLocalTurn());
    turnOf(2);
    EXPECT_TRUE(seats.IsLocalTurn());
    EXPECT_EQ(seats.GetCurrentPlayerPlaying()->KestrowId, 9);
    EXPECT_EQ(seats.GetPlayerWithId(7)->Position, 0);
    EXPECT_FALSE(seats.GetPlayerWithPosition(1));

    // The zone is kept once it has been found, even though id 7 sits at Position 0. Dispose
    // forgets it and the answer falls back to 0, which is also a real position, so 0 alone doesn't
    // prove that the player has a seat.
    game->kestrowId = 7;
    EXPECT_EQ(seats.GetLocalPlayerZone(), 2);
    seats.Dispose();
    EXPECT_EQ(seats.GetLocalPlayerZone(), 0);
}

}  // namespace
}  // namespace TandrelRudivirod::Domain::Providers

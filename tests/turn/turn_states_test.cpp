#include <gmock/gmock.h>

#include "client/match/neighbours/i_game_state_machine.h"
#include "client/match/providers/available_movements_provider.h"
#include "client/match/providers/player_status_provider.h"
#include "client/match/providers/step_provider.h"
#include "client/match/requests/game_room_requests.h"
#include "client/match/rules/publish_selectable_pawns_rule.h"
#include "client/turn/signals/turn_signals.h"
#include "client/turn/turn_module.h"
#include "tests/match/match_services.h"

namespace TandrelRudivirod::Domain {
namespace {

using namespace Models;
using namespace Signals::Game;
using testing::ElementsAre;

constexpr int Local = 0;
constexpr int Other = 1;

/// Writes down what the turn flow tells the screen.
class Recorder : public virtual engine::Tracked {
public:
    Recorder() {
        auto& signals = KestrowLib::IOC::ActiveContainer::Resolve<Kestrow::SDK::React::ISignalBus>().Service();
        signals.Subscribe<&Recorder::OnStartedTurn>(this);
        signals.Subscribe<&Recorder::OnEndedTurn>(this);
        signals.Subscribe<&Recorder::OnRolled>(this);
        signals.Subscribe<&Recorder::OnPawns>(this);
        signals.Subscribe<&Recorder::OnNoPawns>(this);
        signals.Subscribe<&Recorder::OnMovement>(this);
    }
    std::vector<std::string> Take() { return std::exchange(lines_, {}); }

private:
    void OnStartedTurn(const StartedTurnSignal& s) { lines_.push_back(s.IsLocalTurn ? "own turn" : "turn"); }
    void OnEndedTurn(const EndedTurnSignal&) { lines_.push_back("end"); }
    void OnRolled(const RolledDiceResultReceivedSignal& s) { lines_.push_back("roll " + s.DiceRoll->ToString()); }
    void OnPawns(const SelectablePawnsSignal&) { lines_.push_back("pawns"); }
    void OnNoPawns(const NoSelectablePawnsSignal&) { lines_.push_back("no pawns"); }
    void OnMovement(const EnteredMovementSignal& s) {
        lines_.push_back("move to " + std::to_string(s.SimulatedMovement->ToSquare.SquareId.ZonePosition));
    }

    std::vector<std::string> lines_;
};

/// A turn flow that gets its statuses from the test. Requests are accepted at once, before any status says so.
class TurnStates : public MatchServices {
protected:
    TurnStates() {
        using namespace Systems::Rulesets;
        KestrowLib::IOC::BucketBuilder services;
        services.Add<Common::IDoubleDiceRule, Classic::DoubleDiceRule>()
            .Add<Common::IPublishSelectablePawnsRule, Classic::PublishSelectablePawnsRule>();
        Requests::AddMatchRequests(services);
        Subsystems::Net.addServices(services);
        Subsystems::Turn.addServices(services);
        GameFramework::TurnModule().AddServices(services, GameFramework::GameMode::Rudivirod);
        KestrowLib::IOC::ActiveContainer::Inject(services.Create());

        auto seats = std::make_shared<PlayerStatus>();
        seats->Players.resize(2);
        seats->Players[Local].KestrowId = game->kestrowId;
        seats->Players[Other].Position = Other;
        Get<Providers::IPlayerStatusProvider>().OnPlayerStatusReceived(seats);
        recorder = std::make_unique<Recorder>();
    }

    void Tell(int zone, GameStateType state, GameStateType before, GameActionType action, int movedTo = 0) {
        auto status = std::make_shared<GameStatus>();
        status->PlayerTurnZone = zone;
        status->CurrentState = state;
        status->PreviousState = before;
        status->CurrentAction = action;
        status->Players.resize(2);
        for (const int seat : {Local, Other}) {
            status->Players[seat].Zone = seat;
            auto& dice = status->Players[seat].DiceContainer;
            dice.CurrentDiceRoll.Dice.resize(1);
            dice.PendingDiceRoll.DiceRoll = {dice.CurrentDiceRoll};
        }
        status->LastMovement = std::make_shared<LastMovement>();
        if (movedTo > 0) status->LastMovement->Movements = {To(movedTo)};
        Get<Providers::IStepProvider>().OnStepReceived(++step);
        Get<Providers::IStatusProvider>().OnStatusReceived(status);
    }
    static Movement To(int position) {
        Movement movement;
        movement.ValidMove = true;
        movement.ToSquare.SquareId = {0, position};
        return movement;
    }
    void OfferTwoPawns() {
        auto movements = std::make_shared<DiceRollToMovement>();
        movements->MovementsByPawns.resize(2);
        for (const int pawn : {0, 1}) {
            movements->MovementsByPawns[pawn].Pawn.PawnId = {pawn, Local};
            movements->MovementsByPawns[pawn].Movements = {To(5 + pawn)};
        }
        Get<Providers::IAvailableMovementsProvider>().OnAvailableMovementsReceived({movements});
    }
    void Arrive() {
        application.Step();
        Publish(FinishedMovementSignal());
        application.Step();
    }
    void RollDice() {
        Publish(DiceClickedSignal());
        FinishedDiceAnimationSignal finished;
        finished.IsLocal = true;
        Publish(finished);
        application.Step();
    }
    void Pause() {
        for (const bool isPaused : {true, false}) {
            GamePauseChangeSignal pause;
            pause.IsPaused = isPaused;
            Publish(pause);
        }
        application.Step(2);
    }

    std::unique_ptr<Recorder> recorder;
    int step = 0;
};

constexpr auto Preparing = GameStateType::PREPARING_MOVE;
constexpr auto Moving = GameStateType::MOVING;
constexpr auto EndTurn = GameStateType::END_TURN;

TEST_F(TurnStates, ShowEachStatusOfOthersInItsTurn) {
    Tell(Other, Preparing, GameStateType::NEW_GAME, GameActionType::START_GAME);
    Get<StateMachines::Game::IGameStateMachine>().StartMatch();
    Tell(Other, Moving, Preparing, GameActionType::ACCEPT_DICE);
    EXPECT_THAT(recorder->Take(), ElementsAre("turn", testing::StartsWith("roll")));

    // All of this comes while the first pawn is on its way.
    Tell(Other, Moving, Moving, GameActionType::MOVE, 7);
    Tell(Other, EndTurn, Moving, GameActionType::MOVE, 9);
    Tell(Other, EndTurn, Moving, GameActionType::MOVE);  // a move without movements
    Tell(Local, Preparing, EndTurn, GameActionType::END_TURN);
    EXPECT_THAT(recorder->Take(), ElementsAre("move to 7"));
    Arrive();
    EXPECT_THAT(recorder->Take(), ElementsAre("move to 9"));
    Arrive();
    EXPECT_THAT(recorder->Take(), ElementsAre("end", "own turn"));
}

// The answer to the accepted roll can come before the status.
TEST_F(TurnStates, OfferPawnsOnceTheServerLetsThemMove) {
    Tell(Local, Preparing, GameStateType::NEW_GAME, GameActionType::START_GAME);
    OfferTwoPawns();
    Get<StateMachines::Game::IGameStateMachine>().StartMatch();
    RollDice();
    EXPECT_THAT(recorder->Take(), ElementsAre("own turn", testing::StartsWith("roll")));
    Tell(Local, Moving, Preparing, GameActionType::ACCEPT_DICE);
    application.Step();
    EXPECT_THAT(recorder->Take(), ElementsAre("pawns"));
}

TEST_F(TurnStates, KeepARollOverAPause) {
    Tell(Local, Preparing, GameStateType::NEW_GAME, GameActionType::START_GAME);
    OfferTwoPawns();
    Get<StateMachines::Game::IGameStateMachine>().StartMatch();
    RollDice();
    recorder->Take();
    Pause();
    EXPECT_THAT(recorder->Take(), ElementsAre("own turn", testing::StartsWith("roll"))) << "without a tap";
    Tell(Local, Moving, Preparing, GameActionType::ACCEPT_DICE);
    application.Step();
    EXPECT_THAT(recorder->Take(), ElementsAre("pawns"));
}

// The player gets the turn back when all that the server did in it has been shown, or has been skipped by a pause.
TEST_F(TurnStates, TakeUpATurnAnewThatAPauseInterruptsWhileItIsShown) {
    Tell(Other, Preparing, GameStateType::NEW_GAME, GameActionType::START_GAME);
    Get<StateMachines::Game::IGameStateMachine>().StartMatch();
    Tell(Other, EndTurn, Moving, GameActionType::MOVE, 7);
    Tell(Local, Preparing, EndTurn, GameActionType::END_TURN);
    Tell(Local, Moving, Moving, GameActionType::MOVE, 9);
    Arrive();
    EXPECT_THAT(recorder->Take(), ElementsAre("turn", "move to 7", "end", "own turn", "move to 9"));
    Pause();
    EXPECT_THAT(recorder->Take(), ElementsAre("own turn", testing::StartsWith("roll")));
}

TEST_F(TurnStates, EndTheTurnWhenTheRollMovesNothing) {
    Tell(Local, Preparing, GameStateType::NEW_GAME, GameActionType::START_GAME);
    Get<StateMachines::Game::IGameStateMachine>().StartMatch();
    RollDice();
    // A double without movement: another roll comes first.
    Tell(Local, Preparing, Preparing, GameActionType::ACCEPT_DICE);
    application.Step();
    EXPECT_THAT(recorder->Take(), ElementsAre("own turn", testing::StartsWith("roll")));
    RollDice();
    Tell(Local, EndTurn, Preparing, GameActionType::ACCEPT_DICE);
    application.Step();
    EXPECT_THAT(recorder->Take(), ElementsAre(testing::StartsWith("roll"), "no pawns"));
    Tell(Other, Preparing, EndTurn, GameActionType::END_TURN);
    EXPECT_THAT(recorder->Take(), ElementsAre("end", "turn"));
}

}  // namespace
}  // namespace TandrelRudivirod::Domain

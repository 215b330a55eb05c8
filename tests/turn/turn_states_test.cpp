#include <gmock/gmock.h>

#include <limits>

#include "client/match/model/neighbours/i_auto_move_data_transport.h"
#include "client/match/model/neighbours/i_game_state_machine.h"
#include "client/match/model/providers/auto_move_provider.h"
#include "client/match/model/providers/available_movements_provider.h"
#include "client/match/model/providers/last_timer_provider.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/model/providers/step_provider.h"
#include "client/match/model/requests/game_room_requests.h"
#include "client/match/model/rules/publish_selectable_pawns_rule.h"
#include "client/match/model/service/game_service_signals.h"
#include "client/match/turn/dice/dice_index_provider.h"
#include "client/match/turn/neighbours/i_board_messages_service.h"
#include "client/match/turn/signals/turn_signals.h"
#include "client/match/turn/turn_module.h"
#include "tests/match/match_services.h"

namespace TandrelRudivirod::Domain {
namespace {

using namespace Models;
using namespace Signals::Game;
using testing::ElementsAre;

constexpr auto Preparing = GameStateType::PREPARING_MOVE;
constexpr auto Moving = GameStateType::MOVING;
constexpr auto EndTurn = GameStateType::END_TURN;
constexpr int Local = 0;
constexpr int Other = 1;
constexpr int Partner = 2;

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
        signals.Subscribe<&Recorder::OnDeath>(this);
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

    void OnDeath(const DiePawnSignal&) { lines_.push_back("a pawn goes home"); }

    std::vector<std::string> lines_;
};

/// Keeps what would be said over the board, and about whom.
class Messages : public Systems::BoardMessages::IBoardMessagesService {
public:
    void Trigger(MessageType type, int position) override { said.emplace_back(type, position); }
    void Hide() override {}
    std::vector<std::pair<MessageType, int>> said;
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
        KestrowLib::IOC::ActiveContainer::Inject<Systems::BoardMessages::IBoardMessagesService>(messages);

        auto seats = std::make_shared<PlayerStatus>();
        seats->Players.resize(2);
        seats->Players[Local].KestrowId = game->kestrowId;
        seats->Players[Other].Position = Other;
        Get<Providers::IPlayerStatusProvider>().OnPlayerStatusReceived(seats);
        recorder = std::make_unique<Recorder>();
    }

    void Tell(int zone, GameStateType state, GameStateType before, GameActionType action, int movedTo = 0) {
        Tell(Make(zone, state, before, action, movedTo));
    }
    void Tell(std::shared_ptr<GameStatus> status) {
        Get<Providers::IStepProvider>().OnStepReceived(++step);
        Get<Providers::IStatusProvider>().OnStatusReceived(std::move(status));
    }
    static std::shared_ptr<GameStatus> Make(int zone, GameStateType state, GameStateType before, GameActionType action,
                                            int movedTo = 0) {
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
        return status;
    }
    /// A turn of the local player, who may roll.
    void Begin() {
        Tell(Local, Preparing, GameStateType::NEW_GAME, GameActionType::START_GAME);
        OfferTwoPawns();
        Get<StateMachines::Game::IGameStateMachine>().StartMatch();
        recorder->Take();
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
    /// The first one, after a roll.
    void ChoosePawn() {
        RollDice();
        Tell(Local, Moving, Preparing, GameActionType::ACCEPT_DICE);
        application.Step();
        SelectedPawnSignal pawn;
        pawn.PawnId = {0, Local};
        pawn.Selected = true;
        Publish(pawn);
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
    std::shared_ptr<Messages> messages = std::make_shared<Messages>();
    int step = 0;
};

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

// Whatever else the server says while the own dice fall, only an accepted roll is one.
TEST_F(TurnStates, TakeOnlyAnAcceptedRollForOne) {
    Begin();
    Publish(DiceClickedSignal());
    Tell(Local, Preparing, Preparing, GameActionType::ROLL_DICE);
    FinishedDiceAnimationSignal finished;
    finished.IsLocal = true;
    Publish(finished);
    Tell(Local, Moving, Preparing, GameActionType::ACCEPT_DICE);
    application.Step();
    EXPECT_THAT(recorder->Take(), ElementsAre(testing::StartsWith("roll"), "pawns"));
}

TEST_F(TurnStates, WaitForTheValuesOfARollThatWasPaidFor) {
    Begin();
    auto status = Make(Local, Preparing, Preparing, GameActionType::ACCEPT_DICE);
    const auto rolls = std::exchange(status->Players[Local].DiceContainer.PendingDiceRoll, {});
    Get<Providers::IDiceIndexProvider>().UpdateDice = true;
    Tell(status);
    application.Step();
    EXPECT_THAT(recorder->Take(), testing::IsEmpty());
    status->Players[Local].DiceContainer.PendingDiceRoll = rolls;
    application.Step();
    EXPECT_THAT(recorder->Take(), ElementsAre(testing::StartsWith("roll")));
    EXPECT_THAT(application.errors, testing::IsEmpty());
}

// The server's time for the offer can be over before the one on the screen.
TEST_F(TurnStates, LeaveTheNextRollToThePlayerWhenOtherDiceAreWantedTooLate) {
    Begin();
    Get<Providers::IReRollStateProvider>().ActiveReRollTimer = true;
    RollDice();
    Tell(Local, Moving, Preparing, GameActionType::ACCEPT_DICE);
    Publish(ReRollDecisionTakenSignal());
    application.Step();
    Get<Providers::IReRollStateProvider>().ActiveReRollTimer = false;
    Tell(Local, Preparing, EndTurn, GameActionType::END_TURN);
    recorder->Take();
    application.Step();
    EXPECT_THAT(recorder->Take(), testing::IsEmpty()) << "nobody has paid for it";
    EXPECT_EQ(Get<Providers::IDiceIndexProvider>().DiceIndex, 0);
}

TEST_F(TurnStates, HearAStatusThatComesBeforeItsStep) {
    Tell(Other, Preparing, GameStateType::NEW_GAME, GameActionType::START_GAME);
    Get<StateMachines::Game::IGameStateMachine>().StartMatch();
    recorder->Take();
    const auto status = Make(Other, Moving, Moving, GameActionType::MOVE, 7);
    Get<Providers::IStatusProvider>().OnStatusReceived(status);
    EXPECT_THAT(recorder->Take(), testing::IsEmpty());
    Get<Providers::IStepProvider>().OnStepReceived(++step);
    EXPECT_THAT(recorder->Take(), ElementsAre("move to 7"));
    Arrive();
    // Told again, before the next step: it is still the old one.
    Get<Providers::IStatusProvider>().OnStatusReceived(status);
    Publish(Signals::RoomVariablesSignal());
    Tell(Other, Moving, Moving, GameActionType::MOVE, 9);
    EXPECT_THAT(recorder->Take(), ElementsAre("move to 9"));
}

// Other servers end a turn in a status of its own, or roll without asking.
TEST_F(TurnStates, ShowTheEndOfATurnOnce) {
    Tell(Other, Preparing, GameStateType::NEW_GAME, GameActionType::START_GAME);
    Get<StateMachines::Game::IGameStateMachine>().StartMatch();
    Tell(Other, Preparing, Preparing, GameActionType::ROLL_DICE);
    EXPECT_THAT(recorder->Take(), ElementsAre("turn", testing::StartsWith("roll")));
    for (const GameActionType action : {GameActionType::ACCEPT_DICE, GameActionType::END_TURN}) {
        Tell(Other, EndTurn, Moving, action);
        EXPECT_THAT(recorder->Take(), ElementsAre("end"));
        Tell(Other, Preparing, EndTurn, GameActionType::END_TURN);
        EXPECT_THAT(recorder->Take(), ElementsAre("turn"));
    }
}

TEST_F(TurnStates, PunishTooManyDoublesOnce) {
    Begin();
    for (const bool isRepeated : {false, true}) {
        SCOPED_TRACE(isRepeated);
        RollDice();
        auto status = Make(Local, EndTurn, Preparing, GameActionType::ACCEPT_DICE);
        status->EndTurnReason = EndTurnReason::MAX_DICES_RULE;
        status->LastMovement->KilledPawn = KilledPawn{.Pawn = {0, Partner}, .To = {Partner, 0}};
        Tell(status);
        application.Step();
        EXPECT_THAT(recorder->Take(), testing::Contains("a pawn goes home"));
        EXPECT_THAT(std::exchange(messages->said, {}),
                    ElementsAre(std::pair(Messages::MessageType::MaxDoubles, Local)));
        auto next = Make(Other, Preparing, EndTurn, GameActionType::END_TURN);
        if (isRepeated) {
            next->EndTurnReason = status->EndTurnReason;
            next->LastMovement = status->LastMovement;
        }
        Tell(next);
        EXPECT_THAT(recorder->Take(), ElementsAre("end", "turn"));
        Tell(Local, Preparing, EndTurn, GameActionType::END_TURN);
    }
}

// Whoever looks at several pawns before choosing one isn't told again each time.
TEST_F(TurnStates, TellToOpenABridgeOnceForEachRoll) {
    Begin();
    auto movements = std::make_shared<DiceRollToMovement>();
    movements->DiceRoll.Dice = {{.Value = 3}, {.Value = 3}};
    movements->MovementsByPawns.resize(2);
    for (const int pawn : {0, 1}) {
        movements->MovementsByPawns[pawn].Pawn.PawnId = {pawn, Local};
        movements->MovementsByPawns[pawn].Movements = {To(5 + pawn)};
        movements->MovementsByPawns[pawn].Movements[0].SideEffects = {{MovementSideEffect::REMOVE_BRIDGE}};
    }
    Get<Providers::IAvailableMovementsProvider>().OnAvailableMovementsReceived({movements});
    RollDice();
    Tell(Local, Moving, Preparing, GameActionType::ACCEPT_DICE);
    application.Step();
    for (const bool isSelected : {true, false, true, false}) {
        SelectedPawnSignal selected;
        selected.PawnId = {0, Local};
        selected.Selected = isSelected;
        Publish(selected);
        application.Step();
    }
    EXPECT_THAT(messages->said, ElementsAre(std::pair(Messages::MessageType::BreakBridge, -1)));
}

// On a line that stands still it was taken for refused: the player chooses anew, or sees another pawn move already.
// That one is refused then, or gets the answer to the first one.
TEST_F(TurnStates, FollowAMovementThatIsCarriedOutLate) {
    Begin();
    game->isStill = true;
    const std::function<void()> answers[] = {nullptr, [this] { game->answerMove({}); },
                                             [this] { game->Accept(game->answerMove); }};
    for (const auto& answer : answers) {
        SCOPED_TRACE(&answer - answers);
        Tell(Local, Preparing, EndTurn, GameActionType::END_TURN);
        ChoosePawn();
        if (answer) Publish(SelectedDiceSignal());
        application.Step();
        const auto late = Make(Local, EndTurn, Moving, GameActionType::MOVE, 6);
        late->LastMovement->Pawn.PawnId = {1, Local};
        const int before = game->endedTurns;
        Tell(late);
        if (answer) answer();
        application.Step(2);
        EXPECT_EQ(game->endedTurns, before + 1);
    }
}

// A roll was given up as refused and has been accepted late, when the player's time was over. Its dice are seen all the
// same, also by whoever takes the seat back before the server moves.
TEST_F(TurnStates, ShowARollThatIsAcceptedLateBeforeTheServerPlays) {
    Begin();
    Tell(Local, Moving, Preparing, GameActionType::ACCEPT_DICE);
    auto& autoMove = Get<Providers::IAutoMoveProvider>();
    autoMove.OnAutoMoveReceived(true);
    application.Step(2);
    EXPECT_THAT(recorder->Take(), ElementsAre("own turn", testing::StartsWith("roll")));
    autoMove.OnAutoMoveReceived(false);
    application.Step(2);
    EXPECT_THAT(recorder->Take(), ElementsAre("pawns"));
}

// On a slow line the status may come before what it leaves to do, and the player be faster.
TEST_F(TurnStates, OfferAnewWhenTheChosenMovementIsGone) {
    Begin();
    ChoosePawn();
    recorder->Take();
    SelectedDiceSignal gone;
    gone.DiceValues = {4, 4};
    Publish(gone);
    application.Step(3);
    EXPECT_THAT(recorder->Take(), testing::Contains("pawns"));
}

// Who was absent may have been heard on a line that stands still: no answer says so, but the server doesn't play.
TEST_F(TurnStates, LeaveTheDiceToWhomTheServerWaitsFor) {
    Begin();
    Heard<PrepareRollDiceSignal> dice;
    Heard<ChangeAutoMoveStateSignal> seat;  // given back: the button for it goes
    for (const bool isPlayedByServer : {false, true}) {
        Tell(Other, Preparing, EndTurn, GameActionType::END_TURN);
        Get<StateMachines::Game::IAutoMoveDataTransport>().SetIsInAutoMove(true);
        Tell(Local, Preparing, EndTurn, GameActionType::END_TURN);
        if (isPlayedByServer) Get<Providers::IAutoMoveProvider>().OnAutoMoveReceived(true);
        const int before = dice.count;
        application.Step(180);
        EXPECT_EQ(dice.count, before + !isPlayedByServer);
        EXPECT_EQ(seat.count, 1);
    }
}

TEST_F(TurnStates, EndTheWaitForAKillWhenTheyAreForcedTo) {
    Begin();
    ChoosePawn();
    Publish(SelectedDiceSignal());
    application.Step();
    EXPECT_THAT(recorder->Take(), testing::Contains("move to 5"));

    Heard<StateMachines::Game::Signals::FinishTurnSignal> end;
    FinishedMovementSignal blow;
    blow.Pawn.PawnId = {0, Local};
    blow.HasKill = true;
    Publish(blow);
    application.Step(5);
    EXPECT_EQ(end.count, 0);
    Publish(ForceLocalMoveCompletionSignal());
    application.Step(2);
    EXPECT_EQ(end.count, 1);
}

// One of another board, say.
TEST_F(TurnStates, GoOnWithoutAPawnThatNeverArrives) {
    Tell(Other, Preparing, GameStateType::NEW_GAME, GameActionType::START_GAME);
    Get<StateMachines::Game::IGameStateMachine>().StartMatch();
    Tell(Other, Moving, Moving, GameActionType::MOVE, 7);
    Tell(Other, EndTurn, Moving, GameActionType::MOVE, 9);
    application.Step(30, 1);
    recorder->Take();
    Tell(Local, Preparing, EndTurn, GameActionType::END_TURN);
    EXPECT_THAT(recorder->Take(), testing::Contains("own turn"));
}

TEST_F(TurnStates, SurviveTimesThatCantBe) {
    Begin();
    Heard<Signals::RoomVars::LastTimerChangedSignal> timer;
    constexpr std::int64_t Longest = std::numeric_limits<std::int64_t>::max();
    for (const auto& [start, duration, shown] :
         {std::tuple(Longest, 20'000, 20.f), std::tuple(-Longest - 1, 20'000, 0.01f),
          std::tuple(Longest, std::numeric_limits<int>::min(), 0.01f)}) {
        auto record = std::make_shared<TurnTimer>();
        record->LastTurnTimer = start;
        record->TimerDuration = duration;
        Get<Providers::ILastTimerProvider>().OnTimeTurnReceived(record);
        Pause();
        EXPECT_EQ(timer.last.TimerSeconds, shown);
    }
}

}  // namespace
}  // namespace TandrelRudivirod::Domain

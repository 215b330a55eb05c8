#include "client/match/turn/game_state_machine.h"

#include <algorithm>
#include <array>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_match_tutorial.h"
#include "client/match/turn/states/recovered_connection_state.h"
#include "engine/app/application.h"
#include "engine/assets/packaged_files.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

using KestrowLib::ConnectionEvents;
using Models::GameActionType;
using Models::GameStateType;

bool IsTurnStart(const Models::GameStatus& status) {
    return status.CurrentState == GameStateType::PREPARING_MOVE &&
           (status.PreviousState == GameStateType::END_TURN || status.PreviousState == GameStateType::NEW_GAME);
}

void GameStateMachine::Describe(engine::ClassBuilder<GameStateMachine>& type) {
    using Self = GameStateMachine;
    type.Inject(&Self::signals_)
        .Inject(&Self::status_)
        .Inject(&Self::step_)
        .Inject(&Self::winners_)
        .Inject(&Self::seats_)
        .Inject(&Self::players_)
        .Inject(&Self::timer_)
        .Inject(&Self::movements_)
        .Inject(&Self::choice_)
        .Inject(&Self::reRoll_)
        .Inject(&Self::autoMoveData_)
        .Inject(&Self::saved_)
        .Inject(&Self::pawns_)
        .Inject(&Self::manualAbsent_)
        .Inject(&Self::server_);
}

void GameStateMachine::PostInjection() {
    states_ = std::make_unique<GameStatesProvider>();
    states_->RecoveredConnection->Build(*this);
    stateMachine_.Add(states_->GetStates());
    remoteTurns_.Build(*this);
    autoMove_ = KestrowLib::IOC::ActiveContainer::CreateInstance<AutoMoveStateActivationHandler>();
    autoMove_->Build(*this);
}

void GameStateMachine::StartMatch() {
    subscriptions_ = {signals_->Subscribe<&GameStateMachine::OnStatusChanged>(this),
                      signals_->Subscribe<&GameStateMachine::OnStepChanged>(this),
                      signals_->Subscribe<&GameStateMachine::OnRoomVariables>(this),
                      signals_->Subscribe<&GameStateMachine::OnFinishedDiceAnimation>(this),
                      signals_->Subscribe<&GameStateMachine::OnSelectedPawn>(this),
                      signals_->Subscribe<&GameStateMachine::OnSelectedDiceFinish>(this),
                      signals_->Subscribe<&GameStateMachine::OnChangeToOtherMovementSelection>(this),
                      signals_->Subscribe<&GameStateMachine::OnNoSelectablePawns>(this),
                      signals_->Subscribe<&GameStateMachine::OnRejectedDice>(this),
                      signals_->Subscribe<&GameStateMachine::OnSyncServer>(this),
                      signals_->Subscribe<&GameStateMachine::OnRequestRefused>(this),
                      signals_->Subscribe<&GameStateMachine::OnPauseChanged>(this)};
    ConnectionEvents::OnLostConnection.AddListener<&GameStateMachine::OnConnectionLost>(this);
    ConnectionEvents::OnRecoveredConnection.AddListener<&GameStateMachine::OnConnectionRecovered>(this);
    ConnectionEvents::OnLoginComplete.AddListener<&GameStateMachine::OnLoginComplete>(this);
    ConnectionEvents::OnPingPongReady.AddListener<&GameStateMachine::OnPingPongReady>(this);

    const bool isNew = status_->Status()->PreviousState == GameStateType::NEW_GAME && !saved_->HasSavedData();
    const auto& log = RudivirodLogger::Rudivirod();
    if (isNew) {
        RestoreTurn();
        log.Warning()("Loading from normal state: {0}", engine::ShortTypeName(typeid(*stateMachine_.CurrentState())));
    } else {
        log.Warning()("Loading from RecoveredConnectionState");
        Recover();
    }
    TryResetManualAbsent();
}

void GameStateMachine::Dispose() {
    for (const auto& subscription : subscriptions_) signals_->Unsubscribe(subscription);
    ConnectionEvents::OnLostConnection.RemoveListener<&GameStateMachine::OnConnectionLost>(this);
    ConnectionEvents::OnRecoveredConnection.RemoveListener<&GameStateMachine::OnConnectionRecovered>(this);
    ConnectionEvents::OnLoginComplete.RemoveListener<&GameStateMachine::OnLoginComplete>(this);
    ConnectionEvents::OnPingPongReady.RemoveListener<&GameStateMachine::OnPingPongReady>(this);
    autoMove_.reset();
    remoteTurns_.Clear();
    stateMachine_.Clear();
}

engine::Task<> GameStateMachine::Change(Kestrow::SDK::StateMachine::StateAsync& state, Status status) {
    return status ? stateMachine_.Change(&state, std::move(status), true) : stateMachine_.Change(&state, true);
}

// The course of a turn

void GameStateMachine::StartTurn(const Status& status) {
    isLocalTurn_ = seats_->IsLocalTurn(status->PlayerTurnZone);
    autoMove_->OnTurnStarted();
    Change(*states_->StartTurn, status);
    if (!isLocalTurn_) return;
    // A turn that the server has gone on with by itself is seen up to there.
    if (autoMoveData_->IsInAutoMove() || status != status_->Status()) {
        autoMove_->ChangeToAutoMoveState();
    } else {
        if (IsTurnStart(*status)) players_->ClearCurrentDiceRoll();
        UpdateStateMachine();
    }
}

Kestrow::SDK::StateMachine::StateAsync& GameStateMachine::GetClientState(GameStateType serverState) const {
    const auto& log = RudivirodLogger::Rudivirod();
    log.Info()("[StateMachine] Backend State to convert -> {0}", serverState);
    const std::array states = {states_->StartTurn, states_->RollingDice, states_->SelectingPawn, states_->EndTurn,
                               states_->Finish};
    auto& state = *states.at(std::size_t(serverState));
    log.Info()("[StateMachine] Client State converted -> {0}", engine::ShortTypeName(typeid(state)));
    return state;
}

void GameStateMachine::UpdateStateMachine() {
    const GameStateType serverState = status_->Status()->CurrentState;
    if (serverState == GameStateType::NEW_GAME) return;  // the first turn begins with another status
    choice_->DiceRollToMovement = serverState == GameStateType::MOVING ? movements_->DiceRollToMovement() : nullptr;
    isRollAccepted_ = false;
    Change(GetClientState(serverState));
}

void GameStateMachine::OnStatusChanged(const Domain::Signals::RoomVars::StatusChangeSignal& signal) {
    if (step_->Step() > lastStep_)
        FollowServer(signal.Status);
    else
        withoutStep_ = signal.Status;  // a server may list the two either way
}

void GameStateMachine::OnStepChanged(const Domain::Signals::RoomVars::StepChangeSignal&) {
    const Status status = std::exchange(withoutStep_, nullptr);
    if (status && step_->Step() > lastStep_) FollowServer(status);
}

void GameStateMachine::FollowServer(const Status& status) {
    if (!status || status->IsNewGame() || IsInterrupted()) return;
    lastStep_ = step_->Step();
    const bool isTurnStart = IsTurnStart(*status);
    if (std::exchange(lastZone_, status->PlayerTurnZone) != status->PlayerTurnZone && !isTurnStart) {
        Recover();  // a turn has been missed
    } else if (isTurnStart || !IsPlayedByHand()) {
        remoteTurns_.Add(status);
    } else if (status->CurrentState == GameStateType::FINISH) {
        // The winning movement is seen to its end.
        if (!IsIn(states_->Moving)) Change(*states_->Finish);
    } else if (IsIn(states_->RollingDice) && states_->RollingDice->IsCompleted()) {
        // It was paid for, and is seen to its end all the same.
        if (status->CurrentAction == GameActionType::ACCEPT_DICE) isRollAccepted_ = true;
    } else if (status->CurrentAction == GameActionType::MOVE && IsChoosing()) {
        Recover();  // a movement that was given up as refused has been accepted late
    } else if (status->CurrentState == GameStateType::PREPARING_MOVE) {
        // The player rolls again before anything moves.
        if (status->CurrentAction == GameActionType::ACCEPT_DICE) UpdateStateMachine();
    } else if (IsIn(states_->RollingDice)) {
        Recover();  // the same with a roll
    }
}

void GameStateMachine::OnFinishedDiceAnimation(const MatchSignals::FinishedDiceAnimationSignal& signal) {
    if (!signal.IsLocal || !IsPlayedByHand() || !IsIn(states_->RollingDice)) return;
    if (isRollAccepted_ && status_->IsInState(GameStateType::PREPARING_MOVE)) {
        UpdateStateMachine();
    } else {
        Change(*states_->SelectingPawn);
    }
}

void GameStateMachine::OnSelectedPawn(const MatchSignals::SelectedPawnSignal& signal) {
    if (!IsPlayedByHand() || !IsChoosing()) return;
    choice_->PawnId = signal.PawnId;
    choice_->Mandatory = signal.Mandatory;
    Change(signal.Selected ? *states_->SelectingDice : *states_->SelectingPawn);
}

void GameStateMachine::OnChangeToOtherMovementSelection(const Signals::ChangeToOtherMovementSelectionSignal& signal) {
    if (!signal.ToSelectingPawnState) return Recover();
    choice_->DiceRollToMovement = signal.DiceRollToMovement;
    Change(*states_->SelectingPawn);
}

// Lost and found

bool GameStateMachine::IsInterrupted() const {
    return IsIn(states_->LostConnection) || IsIn(states_->RecoveredConnection);
}

void GameStateMachine::Recover() {
    remoteTurns_.Clear();
    Change(*states_->RecoveredConnection);
}

bool GameStateMachine::RestoreTurn() {
    const Status status = status_->Status();
    const bool isRecovery = IsInterrupted();
    const bool wasChoosing = WasChoosing();
    saved_->Reset();
    if (!status) return false;
    pawns_->RepositionAllPawns();
    lastStep_ = step_->Step();
    lastZone_ = status->PlayerTurnZone;
    if (status->CurrentState == GameStateType::FINISH) {
        Change(*states_->Finish);
        return false;
    }
    StartTurn(status);
    if (!isLocalTurn_ && status->CurrentState != GameStateType::PREPARING_MOVE) {
        Change(*states_->SpectatingRollDice, status);
    }
    RecoverTimer();
    if (wasChoosing && IsIn(states_->RollingDice)) {
        reRoll_->ActiveReRollTimer = false;  // the roll is kept
        Change(*states_->SelectingPawn);
    }
    if (isRecovery) LogRecovery(wasChoosing);
    if (IsIn(states_->AutoMove)) {
        RudivirodLogger::Rudivirod().Warning()(
            "After recovering from background or closing the app, the game has returned in auto-move mode");
    }
    return IsIn(states_->SelectingPawn) || IsIn(states_->AutoMove) || IsIn(states_->EndTurn);
}

void GameStateMachine::LogRecovery(bool wasChoosing) const {
    const auto& log = RudivirodLogger::Rudivirod();
    if (wasChoosing) log.Info()("[RecoveredState] Step is up-to-date and saved state was not MovingState");
    log.Info()(wasChoosing    ? "[RecoveredState] Changing to new state: {0}"
               : isLocalTurn_ ? "[RecoveredState] Is local turn and not async state, changing to {0}"
                              : "[RecoveredState] Changing to async state {0}",
               engine::ShortTypeName(typeid(*stateMachine_.CurrentState())));
}

bool GameStateMachine::WasChoosing() const {
    if (!saved_->HasSavedData() || saved_->Step() != step_->Step()) return false;
    const auto timer = timer_->TurnTimer();
    return (timer && timer->IsReRoll) || saved_->StateId() == states_->SelectingPawn->Id() ||
           saved_->StateId() == states_->SelectingDice->Id();
}

void GameStateMachine::RecoverTimer() const {
    const auto timer = timer_->TurnTimer();
    if (!timer) return;
    const bool isOfferOver = timer->IsReRoll && !status_->IsInState(GameStateType::PREPARING_MOVE);
    const bool isPlayed = isLocalTurn_ && status_->IsInState(GameStateType::END_TURN);  // in time, so nobody is away
    if (isOfferOver || isPlayed) return;
    const std::int64_t aheadOfServer = server_->ConvertToLocalTimeInMiliSeconds(0);
    const std::int64_t left =
        timer_->TimeLeft(engine::Application::Current().WallClock().UtcMilliseconds() - aheadOfServer);
    Domain::Signals::RoomVars::LastTimerChangedSignal changed;
    changed.TimerSeconds = left < 1 ? 0.01f : float(left) / 1000;
    changed.IsReRoll = timer->IsReRoll;
    signals_->Publish(changed);
}

/// A player who comes back while others play is no longer absent.
engine::Task<> GameStateMachine::TryResetManualAbsent() {
    if (seats_->IsLocalTurn()) co_return;
    const bool isAccepted = co_await IsAccepted(manualAbsent_->SendAsync(false));
    if (isAccepted) signals_->Publish(MatchSignals::ChangeAutoMoveStateSignal());
}

void GameStateMachine::SaveState() {
    const auto* state = stateMachine_.CurrentState();
    if (saved_->HasSavedData() || !state || IsInterrupted()) return;
    saved_->SaveState(state->Id(), step_->Step());
}

void GameStateMachine::OnConnectionLost() {
    RudivirodLogger::Rudivirod().Warning()("[GameStateMachine] OnConnectionLost");
    if (IMatchTutorial::Current().IsTutorialActive()) return;
    SaveState();
    remoteTurns_.Clear();
    Change(*states_->LostConnection);
}

void GameStateMachine::OnConnectionRecovered() {
    RudivirodLogger::Rudivirod().Warning()("[GameStateMachine] OnConnectionRecovered");
    if (!IMatchTutorial::Current().IsTutorialActive()) Recover();
}

void GameStateMachine::OnLoginComplete() {
    RudivirodLogger::Rudivirod().Warning()("[ReconnectionHandler] Login complete after we lost connection");
    LoadRecoveredConnectionScene();
}

void GameStateMachine::OnPingPongReady() {
    RudivirodLogger::Rudivirod().Warning()("[GameStateMachine] OnPingPongReady");
    SaveState();
    LoadRecoveredConnectionScene();
}

void GameStateMachine::OnPauseChanged(const MatchSignals::GamePauseChangeSignal& signal) {
    if (signal.IsPaused) {
        SaveState();
    } else {
        LoadRecoveredConnectionScene();
    }
}

void GameStateMachine::LoadRecoveredConnectionScene() {
    const bool isSeenToItsEnd = status_->IsInState(GameStateType::FINISH) && winners_->MatchResults();
    if (IMatchTutorial::Current().IsTutorialActive() || isSeenToItsEnd) return;
    RudivirodLogger::Rudivirod().Warning()("[GameStateMachine] Loading RecoveredConnection scene...");
    if (engine::PackagedFileExists("scenes/RecoveredConnectionScene.json")) {
        engine::Application::Current().Scenes().Load("RecoveredConnectionScene");
    } else {
        Recover();
    }
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game

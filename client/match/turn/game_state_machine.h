#pragma once

#include "client/base/core/statemachine/state_machine_async.h"
#include "client/match/model/neighbours/i_game_state_machine.h"
#include "client/match/model/providers/current_dice_roll_to_movement_provider.h"
#include "client/match/model/providers/last_timer_provider.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/model/providers/players_provider.h"
#include "client/match/model/providers/step_provider.h"
#include "client/match/model/providers/winners_provider.h"
#include "client/match/model/service/game_service_signals.h"
#include "client/match/turn/auto_move_state_activation_handler.h"
#include "client/match/turn/before_disconnection_state_provider.h"
#include "client/match/turn/dice/dice_index_provider.h"
#include "client/match/turn/game_states_provider.h"
#include "client/match/turn/remote_turn_handler.h"
#include "client/match/turn/selected_pawn_provider.h"
#include "client/servers/net/transport/i_game_server_transport.h"
#include "engine/base/disposable.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

/// Whether the status opens a turn.
bool IsTurnStart(const Models::GameStatus& status);

/// Plays the turns of a match on this screen. The server owns the match: the local player's turn goes through its
/// states as the player acts and the server agrees, all other turns are shown as the server tells them.
///
///   local turn:  StartTurn → RollingDice → SelectingPawn → SelectingDice → Moving → … → EndTurn
///   other turns: StartTurn → SpectatingRollDice → Moving → … → EndTurn
class GameStateMachine : public IGameStateMachine,
                         public KestrowLib::IOC::IPostInjectionHook,
                         public engine::IDisposable {
public:
    static void Describe(engine::ClassBuilder<GameStateMachine>& type);
    void PostInjection() override;
    void Dispose() override;

    void StartMatch() override;

    // For the parts of the turn flow

    /// Of the turn that is on the screen; the server may be ahead.
    bool IsLocalTurn() const { return isLocalTurn_; }
    /// What the server did is still being shown, or everything is about to go back to where the server has it.
    bool IsCatchingUp() const { return remoteTurns_.IsExecuting() || IsInterrupted(); }
    const GameStatesProvider& States() const { return *states_; }
    engine::Task<> Change(Kestrow::SDK::StateMachine::StateAsync& state, Status status = nullptr);

    void StartTurn(const Status& status);
    /// In which the local player goes on when the server is in that state.
    Kestrow::SDK::StateMachine::StateAsync& GetClientState(Models::GameStateType serverState) const;
    /// Goes on with the local turn where the server has it.
    void UpdateStateMachine();
    /// Shows whose turn it is and goes on with it. True when its dice have been rolled and are there to be seen.
    bool RestoreTurn();

private:
    /// The player acts; neither another seat nor the server in the player's place.
    bool IsPlayedByHand() const { return isLocalTurn_ && !autoMove_->IsRunning(); }
    template <class State>
    bool IsIn(const std::shared_ptr<State>& state) const {
        return stateMachine_.CurrentState() == state.get();
    }
    /// The player has rolled, and says what moves.
    bool IsChoosing() const { return IsIn(states_->SelectingPawn) || IsIn(states_->SelectingDice); }
    /// The turn rests until RestoreTurn takes it up again.
    bool IsInterrupted() const;
    /// Puts everything back to where the server has it, and goes on from there.
    void Recover();
    /// The player had rolled when the connection was lost, and the server still waits for the roll to be accepted.
    bool WasChoosing() const;
    void LogRecovery(bool wasChoosing) const;
    engine::Task<> TryResetManualAbsent();
    /// Starts the turn's time on the screen with what is left of it.
    void RecoverTimer() const;
    void SaveState();
    /// The match is put together anew by way of that scene; without it the turn goes on in place. Nothing happens to
    /// one that has ended before the player's eyes.
    void LoadRecoveredConnectionScene();

    void OnStatusChanged(const Domain::Signals::RoomVars::StatusChangeSignal& signal);
    void OnStepChanged(const Domain::Signals::RoomVars::StepChangeSignal&);
    void OnRoomVariables(const Domain::Signals::RoomVariablesSignal&) { withoutStep_ = nullptr; }
    /// The server has gone on to there.
    void FollowServer(const Status& status);
    void OnFinishedDiceAnimation(const MatchSignals::FinishedDiceAnimationSignal& signal);
    void OnSelectedPawn(const MatchSignals::SelectedPawnSignal& signal);
    void OnSelectedDiceFinish(const MatchSignals::SelectedDiceFinishSignal&) { Change(*states_->Moving); }
    void OnChangeToOtherMovementSelection(const Signals::ChangeToOtherMovementSelectionSignal& signal);
    void OnNoSelectablePawns(const MatchSignals::NoSelectablePawnsSignal&) { UpdateStateMachine(); }
    void OnRejectedDice(const Signals::RejectedDiceSignal&) { UpdateStateMachine(); }
    void OnSyncServer(const Signals::SyncServerSignal&) { UpdateStateMachine(); }
    void OnRequestRefused(const Signals::RequestRefusedSignal&) { Recover(); }
    void OnPauseChanged(const MatchSignals::GamePauseChangeSignal& signal);
    void OnConnectionLost();
    void OnConnectionRecovered();
    void OnLoginComplete();
    void OnPingPongReady();

    Bridge<Kestrow::SDK::React::ISignalBus> signals_;
    Bridge<Providers::IStatusProvider> status_;
    Bridge<Providers::IStepProvider> step_;
    Bridge<Providers::IWinnersProvider> winners_;
    Bridge<Providers::IPlayerStatusProvider> seats_;
    Bridge<Providers::IPlayersProvider> players_;
    Bridge<Providers::ILastTimerProvider> timer_;
    Bridge<Providers::ICurrentDiceRollToMovementProvider> movements_;
    Bridge<Providers::ISelectedPawnProvider> choice_;
    Bridge<Providers::IReRollStateProvider> reRoll_;
    Bridge<IAutoMoveDataTransport> autoMoveData_;
    Bridge<IBeforeDisconnectionStateProvider> saved_;
    Bridge<Pawns::IPawnsPositionSync> pawns_;
    Bridge<Requests::IManualAbsentRequest> manualAbsent_;
    Bridge<KestrowLib::IGameServerTransport> server_;

    std::unique_ptr<GameStatesProvider> states_;
    Kestrow::SDK::StateMachine::StateMachineAsync stateMachine_;
    RemoteTurnHandler remoteTurns_;
    std::shared_ptr<AutoMoveStateActivationHandler> autoMove_;
    bool isLocalTurn_ = false;
    bool isRollAccepted_ = false;  ///< while the dice still roll
    std::vector<Kestrow::SDK::React::SignalToken> subscriptions_;
    Status withoutStep_;  ///< came before its step, or was told again
    // Of the status received last
    int lastStep_ = -1;
    int lastZone_ = -1;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game

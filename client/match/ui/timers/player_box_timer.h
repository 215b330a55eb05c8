#pragma once

#include "client/match/model/providers/last_timer_provider.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/match/turn/signals/turn_signals.h"
#include "client/match/ui/timers/countdown_timer_view.h"
#include "client/shell/neighbours/i_lobby_mode.h"

namespace TandrelRudivirod::Presentation {

/// The time of the turn of one seat. It rests while a pawn moves. When that of the player at this device runs out, the
/// server is told to play on.
class PlayerBoxTimer : public Actor {
public:
    static void Describe(ClassBuilder<PlayerBoxTimer>& type);

    void StartTurn();
    void EndTurn();
    /// As soon as no pawn moves, and then in full: the server waits longer than that.
    engine::Task<> StartTimer(float seconds);
    void StopTimer();
    void PauseTimer() { timer_->PauseTimer(); }

    // For the player at this device.

    engine::Task<> SubscribeToTimerEndEvent();
    /// The scene was put together anew in the midst of the player's turn, which goes on when the match is shown again.
    void SubscribeToRecoveredFromBackgroundSignal();

protected:
    void OnDie() override;

private:
    void OnMovementStarted(const Domain::Signals::Game::EnteredMovementSignal&);
    void OnMovementFinished(const Domain::Signals::Game::FinishedMovementSignal&) {
        isTimerPausedDuringMovement_ = false;
    }
    void OnKillCompleted(const Domain::Signals::Game::KillAnimationCompletedSignal&) {
        isTimerPausedDuringMovement_ = false;
    }
    /// The server has stopped the pawn on its way.
    void OnAutoMoveStarted(const Domain::Signals::Game::AutoMoveStateStartedSignal&) {
        isTimerPausedDuringMovement_ = false;
    }
    void OnRecoveredFromBackground(const Domain::Signals::Game::RecoveredFromBackgroundSignal&) { StartTurn(); }
    void OnCountdownTimerEnded();
    void Unsubscribe(Kestrow::SDK::React::SignalToken& token);

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Requests::IManualAbsentRequest> manualAbsent_;
    ServiceBridge<Domain::Requests::IDestroyRookieRequest> destroyRookie_;
    ServiceBridge<Domain::ILobbyMode> lobby_;
    ServiceBridge<Domain::Providers::IPlayerStatusProvider> seats_;
    ServiceBridge<Domain::Providers::ILastTimerProvider> times_;
    Ref<CountdownTimerView> timer_;

    Kestrow::SDK::React::SignalToken movementFinished_, movementStarted_, killCompleted_, autoMove_, recovered_;
    bool isTimerPausedDuringMovement_ = false;
    engine::CancellationSource start_;
};

}  // namespace TandrelRudivirod::Presentation

#include "client/match/ui/timers/player_box_timer.h"

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/match/turn/states/turn_state.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

void PlayerBoxTimer::Describe(ClassBuilder<PlayerBoxTimer>& type) {
    type.Base<Actor>()
        .Inject(&PlayerBoxTimer::signals_)
        .Inject(&PlayerBoxTimer::manualAbsent_)
        .Inject(&PlayerBoxTimer::destroyRookie_)
        .Inject(&PlayerBoxTimer::lobby_)
        .Inject(&PlayerBoxTimer::seats_)
        .Inject(&PlayerBoxTimer::times_)
        .Field("timer", &PlayerBoxTimer::timer_);
}

void PlayerBoxTimer::OnDie() {
    if (auto* countdown = timer_ ? timer_->CountdownTimer() : nullptr)
        countdown->Ended.RemoveListener<&PlayerBoxTimer::OnCountdownTimerEnded>(this);
    EndTurn();
    Actor::OnDie();
}

void PlayerBoxTimer::Unsubscribe(Kestrow::SDK::React::SignalToken& token) {
    if (token.IsAssigned && signals_.HasService()) signals_->Unsubscribe(std::exchange(token, {}));
}

void PlayerBoxTimer::StartTurn() {
    Unsubscribe(recovered_);
    isTimerPausedDuringMovement_ = false;     // nobody tells the end of a movement that a pause cut off
    if (movementStarted_.IsAssigned) return;  // the same seat rolls again
    movementFinished_ = signals_->Subscribe<&PlayerBoxTimer::OnMovementFinished>(this);
    movementStarted_ = signals_->Subscribe<&PlayerBoxTimer::OnMovementStarted>(this);
    killCompleted_ = signals_->Subscribe<&PlayerBoxTimer::OnKillCompleted>(this);
    autoMove_ = signals_->Subscribe<&PlayerBoxTimer::OnAutoMoveStarted>(this);
}

void PlayerBoxTimer::EndTurn() {
    for (auto* token : {&movementStarted_, &movementFinished_, &killCompleted_, &autoMove_, &recovered_})
        Unsubscribe(*token);
    isTimerPausedDuringMovement_ = false;
    start_.Cancel();
}

engine::Task<> PlayerBoxTimer::StartTimer(float seconds) {
    start_ = engine::CancellationSource();
    const engine::CancellationToken start = start_.Token();
    const double told = engine::GameSeconds();
    co_await engine::Until([this] { return !isTimerPausedDuringMovement_; }, start);
    // After a pause it goes on from where the player saw it.
    if (const double delay = engine::GameSeconds() - told; delay > 0) times_->OnClockDelayed(float(delay));
    timer_->StartTimer(seconds);
}

void PlayerBoxTimer::StopTimer() {
    start_.Cancel();
    timer_->StopTimer();
}

void PlayerBoxTimer::OnMovementStarted(const Domain::Signals::Game::EnteredMovementSignal&) {
    isTimerPausedDuringMovement_ = true;
    timer_->PauseTimer();
}

engine::Task<> PlayerBoxTimer::SubscribeToTimerEndEvent() {
    co_await engine::Until([this] { return timer_->CountdownTimer() != nullptr; });
    timer_->CountdownTimer()->Ended.AddListener<&PlayerBoxTimer::OnCountdownTimerEnded>(this);
}

void PlayerBoxTimer::SubscribeToRecoveredFromBackgroundSignal() {
    if (seats_->IsLocalTurn()) recovered_ = signals_->Subscribe<&PlayerBoxTimer::OnRecoveredFromBackground>(this);
}

void PlayerBoxTimer::OnCountdownTimerEnded() {
    using Domain::StateMachines::Game::DontWaitFor;
    if (lobby_->IsTutorialActive()) {
        DontWaitFor(destroyRookie_->SendAsync());
        return;
    }
    RudivirodLogger::Rudivirod().Warning()("[PlayerBoxTimer] OnCountDownTimerEnded sending activate manual absent");
    DontWaitFor(manualAbsent_->SendAsync(true));
}

}  // namespace TandrelRudivirod::Presentation

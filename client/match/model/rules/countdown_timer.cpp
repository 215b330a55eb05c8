/*
 * Counts down by the elapsed time its owner passes in, and tells each change of state through
 * events.
 */
#include "client/match/model/rules/countdown_timer.h"

namespace TandrelRudivirod::Domain::Systems::TurnCountdown {

void CountdownTimer::Start(float duration) {
    if (isRunning_) return;
    timeLeft_ = duration;
    isRunning_ = true;
    Started.Invoke(duration);
}

void CountdownTimer::Stop() {
    if (std::exchange(isRunning_, false)) Stopped.Invoke();
}

void CountdownTimer::Pause() {
    if (std::exchange(isRunning_, false)) Paused.Invoke();
}

void CountdownTimer::Update(float elapsed) {
    if (!isRunning_) return;
    timeLeft_ -= elapsed;
    if (timeLeft_ > 0) {
        Updated.Invoke(timeLeft_);
        return;
    }
    // Cleared before the events, so that a handler of Ended can start the timer anew. From 1.0,
    // updates of 0.6 give 0.4, then the end.
    isRunning_ = false;
    Stopped.Invoke();
    Ended.Invoke();
}

}  // namespace TandrelRudivirod::Domain::Systems::TurnCountdown

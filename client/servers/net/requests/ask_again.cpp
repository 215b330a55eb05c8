#include "client/servers/net/requests/ask_again.h"

#include "client/base/core/neighbours/connection_events.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

AskAgain::AskAgain(engine::Delegate<void()> ask) : ask_(std::move(ask)) {
    for (auto* const line : {&ConnectionEvents::OnLoginComplete, &ConnectionEvents::OnReloginComplete,
                             &ConnectionEvents::OnRecoveredConnection})
        line->AddListener<&AskAgain::AskAnew>(this);
    ConnectionEvents::OnPlayerGone.AddListener({*this, [this] { ++waits_; }});
}

/// The first pause lasts five to ten seconds, the longest ones a minute.
Backoff AskAgain::Pauses() {
    Backoff pauses(5, 60, 2);
    pauses.Duration(false);  // of the question that was asked already
    return pauses;
}

void AskAgain::Later() {
    isMissing_ = true;
    Wait();
}

void AskAgain::Settle() {
    isMissing_ = false;
    ++waits_;
    pauses_ = Pauses();
}

engine::Task<> AskAgain::Wait() {
    const int own = ++waits_;
    co_await engine::Delay(pauses_.ForAttempt(true));
    if (own != waits_) co_return;
    pauses_.Duration(false);
    Ask();
}

/// All whom an outage has thrown out ask now. There is no chance in pauses that have grown to the longest: those who
/// get no answer would ask together from then on.
void AskAgain::AskAnew() {
    pauses_ = Pauses();
    Ask();
}

void AskAgain::Ask() {
    if (!isMissing_) return;
    ++waits_;  // the next pause begins when this question has failed, too
    ask_();
}

}  // namespace KestrowLib

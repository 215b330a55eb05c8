/*
 * Shows a notice once a wait has lasted Patience seconds, and uses the counter wait_ to tell
 * timers and answers of earlier waits from the present one.
 */
#include "client/servers/connection/waiting_notice.h"

#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

constexpr float Patience = 10;

}  // namespace

void WaitingNotice::Begin() {
    if (!std::exchange(isWaiting_, true)) Tell(++wait_);
}

void WaitingNotice::End() {
    isWaiting_ = false;
    ++wait_;
    if (std::exchange(isShown_, false)) issues_->RemoveNotifications();
}

engine::Task<> WaitingNotice::Tell(int wait) {
    co_await engine::Delay(Patience);
    // End() or a newer Begin() has moved wait_ on during the delay.
    if (wait != wait_) co_return;
    isShown_ = true;
    const auto answered = [this, wait](bool isAgain) {
        if (wait != wait_) return;
        // Cleared first, since Begin() does nothing while isWaiting_ is true.
        isShown_ = isWaiting_ = false;
        isAgain ? onAgain_() : Begin();
    };
    const RequestError notice{missing_(), RequestErrorCode::SpecifiedInMessage};
    issues_->NotifyError(notice, {*this, [answered] { answered(true); }}, {*this, [answered] { answered(false); }});
}

}  // namespace KestrowLib

/*
 * Settles whether a feature works and treats its actions accordingly. Initialize leaves the
 * waiting state for good and hands the queue to RunOrEnqueue, which runs or drops each action.
 * Exceptions are logged and go no further, so one failed action doesn't stop the next.
 */
#include "client/online/cloud/online_system_feature.h"

#include "client/online/online_system_logger.h"

namespace Kestrow::SDK::Services::OnlineSystem {

void OnlineSystemFeature::Initialize(bool isLibraryThere) {
    // Stays in force if InitializeFeature throws. It also holds while that method runs, so actions
    // it passes to RunOrEnqueue are dropped.
    state_ = State::Off;
    if (isLibraryThere) {
        try {
            InitializeFeature();
            state_ = State::Ready;
        } catch (...) {
            OnlineSystemLogger::Service().Fatal(std::current_exception())("A part of the online system can't start");
        }
    }
    const auto waiting = std::exchange(waiting_, {});
    for (const auto& action : waiting) RunOrEnqueue(action);
}

void OnlineSystemFeature::RunOrEnqueue(std::function<void()> action) {
    if (state_ == State::Waiting) return waiting_.push_back(std::move(action));
    if (state_ == State::Off) return;
    try {
        action();
    } catch (...) {
        OnlineSystemLogger::Service().Fatal(std::current_exception())("A call of the online system failed");
    }
}

}  // namespace Kestrow::SDK::Services::OnlineSystem

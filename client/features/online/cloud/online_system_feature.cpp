/*
 * Holds back what is asked of a feature until its start is decided, then runs it in order, or
 * drops it when the start has failed.
 */
#include "client/features/online/cloud/online_system_feature.h"

#include "client/features/online/online_system_logger.h"

namespace Kestrow::SDK::Services::OnlineSystem {

void OnlineSystemFeature::Initialize(KestrowLib::IOnlineSystemService& systemService) {
    systemService_ = &systemService;
    try {
        InitializeFeature();
        // The state has to change before the replay below, or RunOrEnqueue would only put the
        // waiting actions back into the queue.
        state_ = State::Ready;
    } catch (...) {
        state_ = State::Off;
        OnlineSystemLogger::Service().Fatal(std::current_exception())("A part of the online system can't start");
    }
    OnlineSystemLogger::Service().Info()("Feature is initialized: {0}", IsReady());
    // After a failed start this still empties the queue, but RunOrEnqueue then drops what it is
    // given.
    for (const auto& action : std::exchange(waiting_, {})) RunOrEnqueue(action);
}

void OnlineSystemFeature::GiveUp() {
    state_ = State::Off;
    waiting_.clear();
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

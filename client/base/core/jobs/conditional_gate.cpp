#include "client/base/core/jobs/conditional_gate.h"

#include "client/base/core/diagnostics/kw_log.h"

namespace KestrowLib {

ConditionalGate& ConditionalGate::AddRequiredAction(const std::string& action, int count) {
    requiredActions_[action] += count;
    CheckGateState();
    return *this;
}

void ConditionalGate::NotifyActionPerformed(const std::string& action) {
    KWLog::L(CommonLogCategories::CoreTrackMutex)(":ConditionalGate: Action performed: {0}", action);
    ++performedActions_[action];
    CheckGateState();
}

void ConditionalGate::ClearPerformedActions() {
    for (auto& [action, count] : performedActions_) count = 0;
    CheckGateState();
}

void ConditionalGate::CheckGateState() {
    const bool wasOpen = std::exchange(isGateOpen_, AllPerformed());
    if (isGateOpen_ == wasOpen) return;
    KWLog::L(CommonLogCategories::CoreTrackMutex)(":ConditionalGate: Gate is now: {0}",
                                                  isGateOpen_ ? "OPEN" : "CLOSED");
    try {
        OnGateStateChanged.Invoke(isGateOpen_);
    } catch (...) {
        KWLog::F(CommonLogCategories::Core,
                 std::current_exception())("Exception caught executing 'ConditionalGate' 'OnStateChanged' event");
    }
}

bool ConditionalGate::AllPerformed() const {
    return std::all_of(requiredActions_.begin(), requiredActions_.end(), [&](const auto& required) {
        const auto performed = performedActions_.find(required.first);
        return performed != performedActions_.end() && performed->second <= required.second;
    });
}

}  // namespace KestrowLib

#pragma once

#include <map>
#include <string>

#include "client/base/core/react/event.h"

namespace KestrowLib {

/// Opens when every required action has been performed, each at most as often as required: one that is performed too
/// often closes the gate again. After ClearPerformedActions the actions performed before still count as done, so the
/// gate waits only for those that never arrived.
class ConditionalGate {
public:
    /// With the new state, open or not.
    Kestrow::SDK::React::Event<bool> OnGateStateChanged;

    /// Adds to the count of an action that is required already.
    ConditionalGate& AddRequiredAction(const std::string& action, int count = 1);
    void NotifyActionPerformed(const std::string& action);
    void ClearPerformedActions();
    /// Tells the listeners when the state has changed. The other operations end with it; a gate that requires nothing
    /// opens here.
    void CheckGateState();

private:
    bool AllPerformed() const;

    std::map<std::string, int> requiredActions_;
    std::map<std::string, int> performedActions_;
    bool isGateOpen_ = false;
};

}  // namespace KestrowLib

#pragma once

#include "engine/base/delegate.h"

namespace Kestrow::SDK::Extensions {

/// Logs the exception that is being handled.
void LogFailedCallback();

/// Reports a result to somebody whose faults are not ours: a missing callback is skipped, what it throws is logged.
template <class... Parameters, class... Arguments>
void SafeInvoke(const engine::Delegate<void(Parameters...)>& callback, Arguments&&... arguments) {
    try {
        callback(std::forward<Arguments>(arguments)...);
    } catch (...) {
        LogFailedCallback();
    }
}

}  // namespace Kestrow::SDK::Extensions

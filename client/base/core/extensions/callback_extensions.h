#pragma once

#include "engine/base/delegate.h"

namespace Kestrow::SDK::Extensions {

/// Logs the exception that is being handled.
void LogFailedCallback();

/// Calls somebody whose faults are not ours: a missing callback is skipped, what it throws is logged. One that should
/// have answered something then answers false, 0 or nothing.
template <class Result, class... Parameters, class... Arguments>
Result SafeInvoke(const engine::Delegate<Result(Parameters...)>& callback, Arguments&&... arguments) {
    try {
        return callback(std::forward<Arguments>(arguments)...);
    } catch (...) {
        LogFailedCallback();
    }
    return Result();
}

}  // namespace Kestrow::SDK::Extensions

namespace KestrowLib::Extensions::FuncExt {
using Kestrow::SDK::Extensions::SafeInvoke;
}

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

/// The same for any function that answers something: const int prize = SafeApply(countPrize, player).
template <class Function, class... Arguments>
auto SafeApply(const Function& f, Arguments&&... arguments) {
    using Result = std::decay_t<std::invoke_result_t<const Function&, Arguments...>>;
    return SafeInvoke(engine::Delegate<Result()>::Free([&]() -> Result {
        if constexpr (!std::is_empty_v<Function> && std::constructible_from<bool, const Function&>)
            if (!f) return Result();
        return f(std::forward<Arguments>(arguments)...);
    }));
}
}  // namespace KestrowLib::Extensions::FuncExt

#pragma once

#include <chrono>
#include <functional>

namespace engine {

/// Gives a time that only runs forward, for waits and time-outs. Tests put in one that they move by hand.
using SteadyClock = std::function<std::chrono::milliseconds()>;

inline std::chrono::milliseconds SystemSteadyTime() {
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now().time_since_epoch());
}

}  // namespace engine

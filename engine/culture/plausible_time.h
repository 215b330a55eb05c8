#pragma once

#include <algorithm>
#include <cstdint>

namespace engine {

/// A time in Unix milliseconds that came from outside, held to the years 100 to 9800: the clock of the device can be
/// reckoned against it, and the result is still a date.
constexpr std::int64_t PlausibleTime(std::int64_t milliseconds) {
    return std::clamp<std::int64_t>(milliseconds, -59'000'000'000'000, 247'000'000'000'000);
}

}  // namespace engine

#pragma once

#include <cmath>
#include <cstdint>

#include "client/base/core/extensions/time_utils.h"

namespace KestrowLib::Utils {

/// What is left of a division that rounds down: of the divisor's sign, so that Mod(-1, 3) is 2. 0 when b is 0.
constexpr int Mod(int a, int b) {
    if (b == 0 || b == -1) return 0;
    const int rest = a % b;
    return rest != 0 && (rest < 0) != (b < 0) ? rest + b : rest;
}
inline float FMod(float a, float b) { return a - std::floor(a / b) * b; }

constexpr double Lerpd(double a, double b, float alpha) { return alpha * b + (1 - alpha) * a; }

inline std::int64_t GetCurrentUnixTimestampSeconds() { return TimeUtils::CurrentTimeMillis() / 1000; }

}  // namespace KestrowLib::Utils

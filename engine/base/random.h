#pragma once

#include <cstdint>
#include <random>

namespace engine {

/// Chance that a test can repeat.
class Random {
public:
    explicit Random(std::uint64_t seed) : generator_(seed) {}

    /// From 0 up to, not including, `count`; 0 when the count is not positive.
    int Below(int count) { return count > 0 ? int(generator_() % std::uint64_t(count)) : 0; }
    /// Both ends included.
    int Between(int low, int high) { return low + Below(high - low + 1); }
    /// From 0 up to, not including, 1.
    float Unit() { return float(generator_() >> 40) * 0x1p-24f; }
    float Between(float low, float high) { return low + (high - low) * Unit(); }

private:
    std::mt19937_64 generator_;
};

}  // namespace engine

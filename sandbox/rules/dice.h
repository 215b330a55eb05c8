#pragma once

#include <cstdint>
#include <deque>
#include <span>

#include "engine/base/random.h"

namespace sandbox::rules {

/// A fair die that falls alike for the same seed. A test can put the next throws into its hand.
class Dice {
public:
    explicit Dice(std::uint32_t seed) : random_(seed) {}

    /// These values fall first, after those that were asked for earlier.
    void FallNext(std::span<const int> values) { arranged_.insert(arranged_.end(), values.begin(), values.end()); }

    int Roll();

private:
    engine::Random random_;
    std::deque<int> arranged_;
};

}  // namespace sandbox::rules

#pragma once

#include <cstdint>

#include "engine/base/random.h"
#include "sandbox/rules/match.h"

namespace sandbox::rules {

/// Plays a seat as a decent player would: into the goal and onto others first, then out of danger and into bridges.
/// With less skill than 1 it is careless so often, and moves whatever it can.
class Bot {
public:
    explicit Bot(std::uint32_t seed, double skill = 1) : random_(seed), skill_(skill) {}

    /// Takes the next action of the seat on turn.
    void Play(Match& match);

    /// Among what the match offers now.
    const Movement& Choose(const Match& match);

    /// Whether the seat, or its pair, may well win yet. Nobody raises a bet on a lost match.
    static bool HasHope(const Match& match, int zone);

private:
    engine::Random random_;
    double skill_;
};

}  // namespace sandbox::rules

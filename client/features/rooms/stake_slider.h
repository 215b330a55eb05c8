#pragma once

#include <cstdint>
#include <vector>

#include "client/screens/legacy_ui/texts/discrete_slider.h"

namespace KestrowLib {

/// Lets the player choose what a new room is played for, among the stakes that they can afford (see StakeLadder).
class StakeSlider : public DiscreteSlider {
public:
    static void Describe(engine::ClassBuilder<StakeSlider>& type);

    void Offer(std::int64_t leastStake);
    std::int64_t Stake() const { return stakes_.empty() ? leastStake_ : stakes_[stake_]; }
    /// To the first one that is no less; exactly there when the player can't afford that.
    void Raise(std::int64_t least);

    Kestrow::SDK::React::Event<> OnStakeChanged;

private:
    void OnMoved(float, float, float place);
    void ShowPlaces();

    std::int64_t leastStake_ = 0;
    std::vector<std::int64_t> stakes_;
    std::size_t stake_ = 0;
};

}  // namespace KestrowLib

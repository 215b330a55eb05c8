#include "client/features/rooms/stake_slider.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "client/features/game_client/game_client.h"
#include "client/features/rooms/stake_ladder.h"

namespace KestrowLib {
namespace {

constexpr int FirstPercent = 5;  ///< of the player's coins

std::int64_t CoinsOfPlayer() { return GameClient::Get()->Player().UserVariables.Coins; }

}  // namespace

void StakeSlider::Describe(engine::ClassBuilder<StakeSlider>& type) { type.Base<DiscreteSlider>(); }

void StakeSlider::Offer(std::int64_t leastStake) {
    const std::int64_t coins = CoinsOfPlayer();
    leastStake_ = leastStake;
    stakes_ = StakeLadder::Build(leastStake, coins);
    stake_ = StakeLadder::FirstChoice(stakes_, leastStake, coins, FirstPercent);
    ShowPlaces();
    OnValueChanged = Callback::Of<&StakeSlider::OnMoved>(this);
}

/// The slider has the places of the stakes, not the stakes themselves: large ones are no exact floats.
void StakeSlider::ShowPlaces() {
    std::vector<float> places(stakes_.size());
    std::iota(places.begin(), places.end(), 0.f);
    SetValues(std::move(places));
    SetValue(float(stake_));
}

/// Who has no more than the least stake stays there.
void StakeSlider::OnMoved(float, float, float place) {
    const auto wanted = std::size_t(std::clamp<long>(std::lround(place), 0, long(stakes_.size()) - 1));
    stake_ = leastStake_ < CoinsOfPlayer() ? wanted : 0;
    if (stake_ != wanted) SetValue(float(stake_));
    OnStakeChanged.InvokeSafe();
}

void StakeSlider::Raise(std::int64_t least) {
    if (Stake() >= least) return;
    auto place = std::ranges::lower_bound(stakes_, least);
    if (place == stakes_.end() || *place > CoinsOfPlayer()) place = stakes_.insert(place, least);
    stake_ = std::size_t(place - stakes_.begin());
    ShowPlaces();
}

}  // namespace KestrowLib

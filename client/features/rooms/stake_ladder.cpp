#include "client/features/rooms/stake_ladder.h"

#include <algorithm>
#include <iterator>

namespace KestrowLib::StakeLadder {
namespace {

/// A part of the ladder. Stakes are in multiples of the least one.
struct Band {
    std::int64_t coinsBelow;  ///< who has less doesn't get beyond this part
    std::int64_t lastStep;    ///< the number of the part's last stake
    std::int64_t start;       ///< the stake before its first one
    std::int64_t stride;
};
constexpr Band Bands[] = {
    {100, 20, 0, 1}, {180, 40, 20, 2}, {660, 60, 60, 10}, {1060, 80, 260, 20}, {4460, 99, 660, 200}};
constexpr std::int64_t MostStakes = 100;

}  // namespace

std::vector<std::int64_t> Build(std::int64_t leastStake, std::int64_t coins) {
    const std::int64_t least = std::max<std::int64_t>(leastStake, 1);
    const auto isIn = [&](const Band& band) { return coins < band.coinsBelow * least; };
    const auto top = std::find_if(std::begin(Bands), std::end(Bands), isIn);
    std::int64_t count = MostStakes;
    if (top != std::end(Bands)) {
        const std::int64_t before = top == std::begin(Bands) ? 0 : std::prev(top)->lastStep;
        count = before + (coins - top->start * least) / (top->stride * least);
    }
    std::vector<std::int64_t> stakes;
    for (std::int64_t step = 1; step <= std::max<std::int64_t>(count, 2); ++step) {
        const auto band = std::find_if(std::begin(Bands), std::end(Bands),
                                       [&](const Band& b) { return step <= b.lastStep || isIn(b); });
        const std::int64_t before = band == std::begin(Bands) ? 0 : std::prev(band)->lastStep;
        stakes.push_back(band == std::end(Bands) ? coins : (band->start + (step - before) * band->stride) * least);
    }
    for (std::int64_t& stake : stakes) stake = std::min(stake, std::max(MostCoins, least));
    return stakes;
}

std::size_t FirstChoice(const std::vector<std::int64_t>& stakes, std::int64_t leastStake, std::int64_t coins,
                        int percent) {
    const std::int64_t wanted = std::max(leastStake, coins / 100 * percent + coins % 100 * percent / 100);
    const auto found = std::ranges::lower_bound(stakes, std::min(wanted, stakes.back()));
    return std::size_t(found - stakes.begin());
}

}  // namespace KestrowLib::StakeLadder

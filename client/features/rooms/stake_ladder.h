#pragma once

#include <cstdint>
#include <vector>

/// The stakes that a player can choose from when they make a room: small steps at first, larger ones further up, and at
/// the top of it all that the player has.
namespace KestrowLib::StakeLadder {

inline constexpr std::int64_t MostCoins = 500'000'000;

/// From the least stake of the game up to what the player has; two at least, and a hundred at most.
std::vector<std::int64_t> Build(std::int64_t leastStake, std::int64_t coins);
/// Where the player begins: the first one that is no less than so many per cent of the coins.
std::size_t FirstChoice(const std::vector<std::int64_t>& stakes, std::int64_t leastStake, std::int64_t coins,
                        int percent);

}  // namespace KestrowLib::StakeLadder

/*
 * Decides whether a feature is on for the current player, from a flat list of values that the
 * groups share in equal parts.
 */
#include "client/settings/server/feature.h"

#include "client/core/neighbours/i_game_client.h"

namespace KestrowLib::Settings {

bool Feature::Enabled() const { return groups.empty() ? ValueFor(0, enabled.size()) : EnabledForAllGroups(); }

bool Feature::EnabledForAllGroups() const {
    return !groups.empty() &&
           std::ranges::all_of(groups, [this](const std::string& group) { return IsEnabledForGroup(group); });
}

// The n-th group owns the n-th part of the list. With 4 values and 2 groups each has 2, and the
// second starts at index 2. An unknown group is off.
bool Feature::IsEnabledForGroup(const std::string& group) const {
    const auto found = std::ranges::find(groups, group);
    if (found == groups.end()) return false;
    const std::size_t count = enabled.size() / groups.size();
    return ValueFor(std::size_t(found - groups.begin()) * count, count);
}

// Accounts take turns through the part: number 4 with start 2 and count 2 reads index 2 + 3 % 2 =
// 3. Without a valid account the first value counts.
bool Feature::ValueFor(std::size_t start, std::size_t count) const {
    if (count == 0) return false;
    const std::int64_t account = IGameClient::Current().GetPlayerKestrowId();
    return enabled[start + (account > 0 ? std::size_t(account - 1) % count : 0)];
}

}  // namespace KestrowLib::Settings

/*
 * Decides whether a feature is on for the current player by picking one value from its list with
 * the account number. Without groups the whole list is one share; with groups each has its own,
 * and all must be on.
 */
#include "client/servers/settings/server/feature.h"

#include "client/base/core/neighbours/i_game_client.h"

namespace KestrowLib::Settings {

void Feature::Describe(ClassBuilder<Feature>& type) {
    type.Field("guid", &Feature::guid_)
        .Field("name", &Feature::name_)
        .Field("groups", &Feature::groups_)
        .Field("enabled", &Feature::enabled_);
}

bool Feature::Enabled() const { return groups_.empty() ? ValueFor(0, enabled_.size()) : EnabledForAllGroups(); }

bool Feature::EnabledForAllGroups() const {
    return !groups_.empty() &&
           std::ranges::all_of(groups_, [this](const std::string& group) { return IsEnabledForGroup(group); });
}

bool Feature::IsEnabledForGroup(const std::string& group) const {
    const auto found = std::ranges::find(groups_, group);
    if (found == groups_.end()) return false;
    // Rounded down: with fewer values than groups the share is 0 and the answer is off.
    const std::size_t count = enabled_.size() / groups_.size();
    return ValueFor(std::size_t(found - groups_.begin()) * count, count);
}

bool Feature::ValueFor(std::size_t start, std::size_t count) const {
    if (count == 0) return false;
    const std::int64_t account = IGameClient::Current().GetPlayerKestrowId();
    // Account 5, second of two groups, six values: start 3, count 3, 4 % 3 = 1, so index 4.
    // Accounts of 0 or less take the first value.
    return enabled_[start + (account > 0 ? std::size_t(account - 1) % count : 0)];
}

}  // namespace KestrowLib::Settings

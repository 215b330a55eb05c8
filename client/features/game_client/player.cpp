#include "client/features/game_client/player.h"

#include <algorithm>

#include "client/base/util/text/string_extensions.h"
#include "client/servers/net/objects/server_object_utils.h"

namespace KestrowLib {

Player::Player() { UserVariables.OnBenefitsChanged.AddListener<&Player::OnBenefitsChanged>(this); }

void Player::EnableNotifications(bool force, bool animate, bool particles) {
    suspensions_ = force ? 0 : std::max(suspensions_ - 1, 0);
    if (suspensions_ > 0) return;
    UserVariables.NotifyAccumValues();
    UserVariables.OnValuesChanged.InvokeSafe(UserVariables, animate, particles);
}

void Player::UpdateUservariables(std::int64_t account, const engine::GameServerUser& user,
                                 const std::vector<std::string>& changed) {
    SwitchTo(account);
    UserVariables.UpdateUser(user, changed);
}

void Player::UpdateUserVariables(const engine::GameServerObject& profile) {
    if (!profile) return;
    SwitchTo(ServerObjectUtils::GetLong(profile, "id", 0));
    UserVariables.UpdateUser(profile);
}

void Player::UpdateRanges(const engine::GameServerArray& loyalty, const engine::GameServerArray& status) {
    LoyaltyRanges = RangeInfo::CreateFromArray(loyalty);
    StatusRanges = RangeInfo::CreateFromArray(status);
}

/// Nothing that another account owned may show under this one. The variables themselves can't tell: the id in them is
/// the first that changes.
void Player::SwitchTo(std::int64_t account) {
    const std::int64_t previous = account_;
    if (account == 0 || account == std::exchange(account_, account)) return;
    UserVariables.EmptyUser();
    UserVariables.CustomCurrencies.clear();
    LoyaltyRanges.clear();
    StatusRanges.clear();
    if (previous == 0) return;
    if (!std::exchange(Friends, {}).empty()) OnFriendsUpdated.InvokeSafe();
    OnAccountChanged.InvokeSafe();
}

// Friends

void Player::AddFriends(const engine::GameServerArray& friends) {
    Friends.clear();
    for (const engine::GameServerValue& value : friends) {
        if (const auto* const object = value.If<engine::GameServerObject>()) Friends.emplace_back(*object);
        const auto* const user = value.If<engine::GameServerArray>();
        if (user && ServerObjectUtils::GetLong(*user, 6, 0) != account_) Friends.emplace_back(*user);
    }
    TellOfFriends();
}

void Player::AddFriends(const std::vector<FriendExtract>& friends) {
    Friends.clear();
    for (const FriendExtract& extract : friends)
        if (extract.Id != account_) Friends.emplace_back(extract);
    TellOfFriends();
}

void Player::UpdateFriend(const FriendExtract& extract) {
    const auto known = std::ranges::find(Friends, extract.Id, &Friend::KestrowId);
    if (known == Friends.end())
        Friends.emplace_back(extract);
    else
        known->UpdateFriend(extract);
    TellOfFriends();
}

void Player::RemoveFriend(std::int64_t account) {
    if (std::erase_if(Friends, [=](const Friend& each) { return each.KestrowId == account; }) > 0) TellOfFriends();
}

void Player::TellOfFriends() {
    std::ranges::stable_sort(Friends, [](const Friend& a, const Friend& b) { return a.CompareWeekPoints(b) < 0; });
    OnFriendsUpdated.InvokeSafe();
}

// Benefits

const ServerObject* Player::FindBenefit(BenefitDesc description) const {
    using Kestrow::SDK::ApiRest::Common::Models::BenefitUtils::GetBenefitDesc;
    for (const ServerObject& benefit : UserVariables.Benefits)
        if (GetBenefitDesc(benefit.GetString("de")) == description) return &benefit;
    return nullptr;
}

const ServerObject* Player::FindBenefit(std::string_view description) const {
    using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;
    for (const ServerObject& benefit : UserVariables.Benefits)
        if (EqualsIgnoreCase(benefit.GetString("de"), description)) return &benefit;
    return nullptr;
}

}  // namespace KestrowLib

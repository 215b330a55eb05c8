#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "client/base/core/react/event.h"
#include "client/features/game_client/friend.h"
#include "client/servers/net/users/benefit_kinds.h"
#include "client/servers/net/users/range_info.h"
#include "client/servers/net/users/user_variables.h"
#include "engine/culture/date_time.h"

namespace KestrowLib {

/// The player on this device, as the game client keeps them for the whole run: what they own and how far they have
/// come. The record stays the same when another account logs in; what it says is replaced.
class Player : public virtual engine::Tracked {
public:
    enum class GenderType : std::uint8_t { Undefined, Male, Female };
    using BenefitDesc = Kestrow::SDK::ApiRest::Common::Models::BenefitDesc;

    Player();

    KestrowLib::UserVariables UserVariables;

    // From the login.
    std::int64_t PlatformId = 0;  ///< the player's id on the platform that vouches for them
    std::int64_t RegistrationDate = 0;
    engine::DateTime Birthday;  ///< the zero date when it isn't known
    GenderType Gender = GenderType::Undefined;

    /// From the lowest to the highest; the player's variables say which one they are in.
    std::vector<RangeInfo> LoyaltyRanges, StatusRanges;

    /// Friends who can be played with come first, see Friend.
    std::vector<Friend> Friends;
    Kestrow::SDK::React::Event<> OnFriendsUpdated;
    // A new list takes the place of the old one. The player is no friend of themselves.
    /// "f" of "lobby.listfriends", or "ud" of "lobby.listUsers".
    void AddFriends(const engine::GameServerArray& friends);
    void AddFriends(const std::vector<FriendExtract>& friends);
    /// Somebody new, or news of one of them.
    void UpdateFriend(const FriendExtract& extract);
    void RemoveFriend(std::int64_t account);

    Kestrow::SDK::React::Event<> OnBenefitsUpdated;
    /// Somebody else has logged in than before.
    Kestrow::SDK::React::Event<> OnAccountChanged;

    // Suspended while an animation tells the player of a gain. Several may hold it back at once.

    bool NotifyVariablesUpdated() const { return suspensions_ == 0; }
    void DisableNotifications() { ++suspensions_; }
    /// Ends one suspension, or all of them when forced. With the last one everybody hears of the changes, in this way.
    void EnableNotifications(bool force, bool animate, bool particles);

    // What the game server tells.

    /// Of variables that have changed.
    void UpdateUservariables(std::int64_t account, const engine::GameServerUser& user,
                             const std::vector<std::string>& changed);
    /// Of the profile. Nothing without an object.
    void UpdateUserVariables(const engine::GameServerObject& profile);
    void UpdateBenefits(const engine::GameServerArray& benefits) { UserVariables.UpdateBenefits(benefits); }
    void UpdateRanges(const engine::GameServerArray& loyalty, const engine::GameServerArray& status);

    // A benefit of the player: none when they haven't got it.

    /// By its key, in whatever letter case.
    const ServerObject* FindBenefit(std::string_view description) const;
    const ServerObject* FindBenefit(BenefitDesc description) const;
    bool HasBenefit(std::string_view description) const { return FindBenefit(description); }
    bool HasBenefit(BenefitDesc description) const { return FindBenefit(description); }

private:
    void OnBenefitsChanged(const KestrowLib::UserVariables&) { OnBenefitsUpdated.InvokeSafe(); }
    void SwitchTo(std::int64_t account);
    void TellOfFriends();

    std::int64_t account_ = 0;  ///< that all this is of, also after a logout
    int suspensions_ = 0;
};

}  // namespace KestrowLib

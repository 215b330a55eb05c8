#pragma once

#include <cstdint>
#include <string>

#include "client/shell/neighbours/i_friends.h"
#include "engine/types/type.h"

namespace KestrowLib {

/// A friend in the list of the player, or somebody who is in the lobby; see Player.
struct Friend {
    /// Who vouches for them.
    enum class AuthType : std::int32_t { Facebook, WebPortal, PartnerPortal, Kestrow, Unkown };

    /// As the game server tells of a friend, or of a user: an object, or an array.
    explicit Friend(const engine::GameServerObject& source) { UpdateFriend(source); }
    explicit Friend(const engine::GameServerArray& user);
    explicit Friend(const FriendExtract& extract) { UpdateFriend(extract); }

    void UpdateFriend(const engine::GameServerObject& source);
    void UpdateFriend(const FriendExtract& extract);

    std::int32_t Rank = 0;
    std::int64_t KestrowId = 0;
    std::int64_t PlatformId = -1;
    AuthType Auth = AuthType::Facebook;
    std::string Nickname, Realname;
    bool Online = false;  ///< in this game
    std::int32_t Level = 0;
    std::int64_t WeekPoints = 0, TotalPoints = 0;
    std::int64_t Coins = 0;
    std::int32_t Achievements = 0;
    engine::GameServerObject Room = nullptr;  ///< that they are in
    std::int16_t Server = 0;

    /// Friends of a social network know each other by their real names.
    bool ShouldShowRealName() const { return Auth == AuthType::Facebook; }
    std::string GetDisplayName() const;

    // Below 0 when this one comes first.

    /// By points.
    int CompareRankingWeekPoints(const Friend& other) const;
    /// Friends who can be played with come first: online, and not in a match.
    int CompareWeekPoints(const Friend& other) const;
};
std::vector<engine::EnumValue> EnumNames(Friend::AuthType*);

}  // namespace KestrowLib

#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/net/game_server_object.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// A friend as the backend tells of them.
struct FriendExtract {
    std::int64_t Id = 0;  ///< of the account
    std::string Nickname, RealName;
    std::int32_t VideoGame = 0;
    bool IsOnline = false;
    std::string AuthType = {};  ///< who vouches for them, by name
    std::int32_t Server = 0;    ///< that they are on
    std::string GameName = {};  ///< of that game, if the backend names it
    bool IsPlaying = false;     ///< sits in a match now
    bool Favourite = false;
    std::int32_t Level = -1;
    std::int64_t LastLogin = -1;  ///< in milliseconds since 1970
};

/// The player's friends, as far as the scenes need them.
class IFriends : public Neighbour<IFriends> {
public:
    /// Friends who are in another game of the house now.
    std::set<std::int64_t> FriendsConnected;

    /// The player has logged in: who their friends are, and whom they don't want to hear of.
    virtual void RequestLists() {}
    /// Nothing of another account's.
    virtual void Forget() {}
    /// Makes a friend of whoever sent the link. False when that can't be done any more.
    virtual engine::Task<bool> PutFriendLink(std::string /*link*/) { return engine::Task<bool>::Done(false); }
    /// From the game server; they take the place of the old list.
    virtual void AddFriends(const engine::GameServerArray& /*friends*/) {}
    /// Friends as the backend lists them.
    virtual void AddFriends(const std::vector<FriendExtract>& /*friends*/) {}
    virtual void UpdateFriend(const FriendExtract& /*newcomer*/) {}
    /// The player hears that a friend is here, when there is time for it.
    virtual void AnnounceFriend(const FriendExtract& /*newcomer*/) {}
    virtual void SetOffline(std::int64_t /*accountId*/) {}
    /// Asks the backend about one who has come online, or has gone.
    virtual void RequestFriendInfo(std::int64_t /*accountId*/, bool /*online*/) {}
    virtual bool IsBlocked(std::int64_t /*accountId*/) const { return false; }
    /// This game has friends, and a list of them that slides in.
    virtual bool HasList() const { return false; }
    virtual void ShowList() {}
    /// Asks anew whom the player has met in matches.
    virtual void RefreshMatchList() {}
};

}  // namespace KestrowLib

#pragma once

#include <set>

#include "client/features/game_client/player.h"
#include "client/shell/neighbours/i_friends.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Brings the friends of the player from the backend into the player's record, and keeps them up to date while they
/// come and go.
class FriendsService : public IFriends {
public:
    explicit FriendsService(Player& player) : player_(player) { SetCurrent(this); }

    void RequestFriendList() override;
    /// Whom the player doesn't want to hear of.
    engine::Task<> RequestBlockedList();
    /// Makes a friend of whoever sent the link. False when that can't be done any more.
    engine::Task<bool> PutFriendLink(std::string link);

    void AddFriends(const engine::GameServerArray& friends) override { player_.AddFriends(friends); }
    void AddFriends(const std::vector<FriendExtract>& friends) override;
    void UpdateFriend(const FriendExtract& newcomer) override;
    void SetOffline(std::int64_t accountId) override;
    void RequestFriendInfo(std::int64_t accountId, bool online) override;
    bool IsBlocked(std::int64_t accountId) const override { return blocked_.contains(accountId); }
    /// Nothing of another account's.
    void Forget();

private:
    engine::Task<> FetchList();
    engine::Task<> FetchInfo(std::int64_t accountId);

    Player& player_;
    std::vector<FriendExtract> list_;
    std::set<std::int64_t> blocked_;
    int fetches_ = 0;
    int accounts_ = 0;  ///< answers may come when another player is here
};

}  // namespace KestrowLib

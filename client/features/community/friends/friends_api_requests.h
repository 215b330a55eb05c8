#pragma once

#include "client/servers/net/records/server_object_wrapper.h"
#include "client/servers/net/rest/json_result.h"
#include "client/shell/neighbours/i_friends.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Somebody who asks for the player's friendship, who has been asked, or whom the player doesn't want to hear of.
struct UserNotifcation : ServerObjectWrapper<UserNotifcation> {
    std::int64_t Id = -1;  ///< of the account
    std::string Nickname, RealName;
    std::int64_t LastUpdate = -1;  ///< in milliseconds since 1970
    bool IsSent = false;           ///< the player has asked

    void UpdateObject(const ServerObject& source);
};

/// What the backend does for friends. Who fails throws, see Backend.
namespace FriendsApiRequests {

enum class FriendListType { All, Online };
enum class FriendRequestType { All, Send, Received };

struct FriendInfo : ServerObjectWrapper<FriendInfo, FriendExtract> {
    void UpdateObject(const ServerObject& source);
};
struct Friends : ServerObjectWrapper<Friends> {
    std::vector<FriendInfo> Values;
    void UpdateObject(const ServerObject& source) { source.Read("values", Values); }
};
struct Notifications : ServerObjectWrapper<Notifications> {
    std::vector<UserNotifcation> Values;
    std::int32_t TotalAmount = 0;  ///< of those who ask, be they on this page or not
    void UpdateObject(const ServerObject& source);
};

using Done = engine::Task<VoidResponse>;

// Pages begin at `start` and have at most `max` entries; below 0: all.

engine::Task<Friends> GetListOfFriends(int start = 0, int max = -1, FriendListType type = FriendListType::All);
engine::Task<FriendInfo> GetFriendInfo(std::int64_t idFriend);
Done PutFriendFavourite(std::int64_t idFriend, bool favourite);
Done DeleteFriend(std::int64_t idFriend);

engine::Task<Notifications> GetListOfRequests(int start = 0, int max = -1, int page = -1,
                                              FriendRequestType type = FriendRequestType::All);
Done PostFriendRequest(std::int64_t idFriend);
Done PutFriendRequestAction(std::int64_t idFriend, bool accept);
Done DeleteFriendRequest(std::int64_t idFriend);

engine::Task<Notifications> GetListOfFriendsBanned(int start = 0, int max = -1);
Done PostFriendBan(std::int64_t idFriend);
Done DeleteFriendBan(std::int64_t idFriend);

/// A link that makes a friend of whoever opens it.
engine::Task<std::string> PostFriendLink();
/// Opens that of somebody else, which may be no such link at all: then this fails like one that is over.
Done PutFriendLink(std::string uuid);

}  // namespace FriendsApiRequests
}  // namespace KestrowLib

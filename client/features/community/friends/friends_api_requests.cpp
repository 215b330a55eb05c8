#include "client/features/community/friends/friends_api_requests.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/text/unicode_extensions.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/settings/project_settings.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Extensions::UnicodeExtensions::FromHtmlEncodeToString;
using RESTClient::MakePath;

std::string PathOf(const char* path, std::int64_t account) { return MakePath(path, {std::to_string(account)}); }
const char* ToText(bool flag) { return flag ? "true" : "false"; }

}  // namespace

// What it answers

/// A request names both sides, a blocked user stands for himself.
void UserNotifcation::UpdateObject(const ServerObject& source) {
    const ServerObject asked = source.GetObject("user"), asker = source.GetObject("friend");
    IsSent = asked && asked.GetLong("id", -1) != IGameClient::Current().GetPlayerKestrowId();
    const ServerObject other = IsSent ? asked : asked || asker ? asker : source;
    Id = other.GetLong("id", -1);
    Nickname = FromHtmlEncodeToString(other.GetString("nickname"));
    RealName = FromHtmlEncodeToString(other.GetString("realName"));
    LastUpdate = source.GetLong(source.ContainsKey("lastUpdate") ? "lastUpdate" : "registrationDate", -1);
}

namespace FriendsApiRequests {

void FriendInfo::UpdateObject(const ServerObject& source) {
    const ServerObject relationship = source.GetObject("relationship"), user = relationship.GetObject("friend");
    const ServerObject server = source.GetObject("server");
    Id = user.GetLong("id", -1);
    Nickname = FromHtmlEncodeToString(user.GetString("nickname"));
    RealName = FromHtmlEncodeToString(user.GetString("realName"));
    AuthType = relationship.GetString("authType");
    Favourite = relationship.GetBool("favourite", false);
    VideoGame = source.GetObject("videoGame").GetInt("id", -1);
    GameName = source.GetObject("videoGameType").GetString("uid");
    IsOnline = server || !source.ContainsKey("server");  // whoever isn't there has none
    Server = IsOnline ? server.GetInt("id", -1) : 0;
    IsPlaying = source.GetObject("r").GetBool("g", false);
    LastLogin = source.GetLong("lastLogin", -1);
    Level = source.GetInt("level", -1);
}

void Notifications::UpdateObject(const ServerObject& source) {
    source.Read("values", Values);
    TotalAmount = source.GetInt("totalAmount", 0);
}

struct LinkAnswer : ServerObjectWrapper<LinkAnswer> {
    std::string Url;
    void UpdateObject(const ServerObject& source) { Url = source.GetString("url"); }
};

// What it is asked

namespace {

engine::Table PageOf(int start, int max) {
    engine::Table query;
    if (start > 0) query.Set("start", std::to_string(start));
    if (max > 0) query.Set("max", std::to_string(max));
    return query;
}
engine::Table OfThisGame() { return {{"idVideoGame", std::to_string(IGameClient::Current().IdVideoGame())}}; }

}  // namespace

engine::Task<Friends> GetListOfFriends(int start, int max, FriendListType type) {
    engine::Table query = PageOf(start, max);
    if (type == FriendListType::Online) query.Set("type", "online");
    query.Set("idVideoGame", OfThisGame()["idVideoGame"]);
    return Backend::Get<Friends>("/user/friend", query);
}
engine::Task<FriendInfo> GetFriendInfo(std::int64_t idFriend) {
    return Backend::Get<FriendInfo>(PathOf("/user/friend/{0}", idFriend), OfThisGame());
}
Done PutFriendFavourite(std::int64_t idFriend, bool favourite) {
    return Backend::Put(PathOf("/user/friend/{0}", idFriend), {{"favourite", ToText(favourite)}});
}
Done DeleteFriend(std::int64_t idFriend) { return Backend::Delete(PathOf("/user/friend/{0}", idFriend)); }

/// With at most 0 entries there is only the number of them.
engine::Task<Notifications> GetListOfRequests(int start, int max, int page, FriendRequestType type) {
    engine::Table query = PageOf(start, -1);
    if (max >= 0) query.Set("max", std::to_string(max));
    if (page >= 0) query.Set("page", std::to_string(page));
    if (type != FriendRequestType::All) query.Set("type", type == FriendRequestType::Send ? "send" : "received");
    return Backend::Get<Notifications>("/user/friend/request", query);
}
Done PostFriendRequest(std::int64_t idFriend) { return Backend::Post(PathOf("/user/friend/request/{0}", idFriend)); }
Done PutFriendRequestAction(std::int64_t idFriend, bool accept) {
    return Backend::Put(PathOf("/user/friend/request/{0}", idFriend), {{"accept", ToText(accept)}});
}
Done DeleteFriendRequest(std::int64_t idFriend) {
    return Backend::Delete(PathOf("/user/friend/request/{0}", idFriend));
}

engine::Task<Notifications> GetListOfFriendsBanned(int start, int max) {
    return Backend::Get<Notifications>("/user/friend/banned", PageOf(start, max));
}
Done PostFriendBan(std::int64_t idFriend) { return Backend::Post(PathOf("/user/friend/banned/{0}", idFriend)); }
Done DeleteFriendBan(std::int64_t idFriend) { return Backend::Delete(PathOf("/user/friend/banned/{0}", idFriend)); }

engine::Task<std::string> PostFriendLink() {
    const std::string path =
        MakePath("/user/friend/link/{0}/{1}", {ProjectSettings::GetGameName(), ProjectSettings::GetEnvironmentLabel()});
    const LinkAnswer answer = co_await Backend::Post<LinkAnswer>(path);
    co_return answer.Url;
}
Done PutFriendLink(std::string uuid) {
    const std::string path = MakePath("/user/friend/link/{0}", {uuid});
    co_return co_await Backend::Put(path);
}

}  // namespace FriendsApiRequests
}  // namespace KestrowLib

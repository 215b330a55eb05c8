#include "client/features/game_client/friends_service.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/servers/net/records/server_object_wrapper.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/rest_client_response.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {
namespace {

using RESTClient::MakePath;

struct FriendAnswer : ServerObjectWrapper<FriendAnswer> {
    FriendExtract Extract;

    void UpdateObject(const ServerObject& source) {
        const ServerObject relationship = source.GetObject("relationship"), user = relationship.GetObject("friend");
        const ServerObject server = source.GetObject("server");
        Extract = {.Id = user.GetLong("id", -1),
                   .Nickname = user.GetString("nickname"),
                   .RealName = user.GetString("realName"),
                   .VideoGame = source.GetObject("videoGame").GetInt("id", -1),
                   .IsOnline = bool(server),
                   .AuthType = relationship.GetString("authType"),
                   .Server = server.GetInt("id", 0)};
    }
};
struct FriendsAnswer : ServerObjectWrapper<FriendsAnswer> {
    std::vector<FriendAnswer> Values;
    void UpdateObject(const ServerObject& source) { source.Read("values", Values); }
};

struct BlockedUser : ServerObjectWrapper<BlockedUser> {
    std::int64_t Id = -1;
    void UpdateObject(const ServerObject& source) { Id = source.GetLong("id", -1); }
};
struct BlockedAnswer : ServerObjectWrapper<BlockedAnswer> {
    std::vector<BlockedUser> Values;
    void UpdateObject(const ServerObject& source) { source.Read("values", Values); }
};

engine::Table OfThisGame() { return {{"idVideoGame", std::to_string(IGameClient::Current().IdVideoGame())}}; }

void LogFailure(const char* what, const std::exception& error) {
    KWLog::W(CommonLogCategories::Friends)("{0} failed: {1}", what, error.what());
}

}  // namespace

// From the backend

void FriendsService::RequestFriendList() { FetchList(); }

engine::Task<> FriendsService::FetchList() {
    const int own = ++fetches_;
    FriendsAnswer answer;
    try {
        const std::string path = "/user/friend";
        const engine::Table query = OfThisGame();
        answer = co_await Backend::Get<FriendsAnswer>(path, query);
    } catch (const std::exception& error) {
        co_return LogFailure("Get list of friends", error);
    }
    if (own != fetches_) co_return;  // of somebody else, or older than the next one
    std::vector<FriendExtract> friends;
    for (const FriendAnswer& each : answer.Values) friends.push_back(each.Extract);
    // The scene also tells who is around.
    if (auto* const scene = friends.empty() ? nullptr : CurrentScene::Get())
        scene->BaseScene().OnReceivedNewListFriends(friends);
    else
        AddFriends(friends);
}

void FriendsService::RequestFriendInfo(std::int64_t accountId, bool) { FetchInfo(accountId); }

/// Whether they are here is what the backend says by then.
engine::Task<> FriendsService::FetchInfo(std::int64_t accountId) {
    const int account = accounts_;
    FriendAnswer answer;
    try {
        const std::string path = MakePath("/user/friend/{0}", {std::to_string(accountId)});
        const engine::Table query = OfThisGame();
        answer = co_await Backend::Get<FriendAnswer>(path, query);
    } catch (const std::exception& error) {
        co_return LogFailure("Get info of a friend", error);
    }
    const FriendExtract& extract = answer.Extract;
    if (extract.Id == -1 || account != accounts_) co_return;
    UpdateFriend(extract);
    if (auto* const scene = CurrentScene::Get())
        extract.IsOnline ? scene->BaseScene().OnReceivedNewFriend(extract)
                         : scene->BaseScene().OnFriendOffline(extract);
}

engine::Task<> FriendsService::RequestBlockedList() {
    const int account = accounts_;
    try {
        const auto answer = co_await Backend::Get<BlockedAnswer>("/user/friend/banned");
        if (account != accounts_) co_return;
        blocked_.clear();
        for (const BlockedUser& user : answer.Values) blocked_.insert(user.Id);
    } catch (const std::exception& error) {
        LogFailure("Get list of banned", error);
    }
}

engine::Task<bool> FriendsService::PutFriendLink(std::string link) {
    try {
        const std::string path = MakePath("/user/friend/link/{0}", {link});
        co_await Backend::Put(path);
        co_return true;
    } catch (const std::exception& error) {
        LogFailure("Put friend link", error);
    }
    co_return false;
}

// What is known

void FriendsService::AddFriends(const std::vector<FriendExtract>& friends) {
    list_ = friends;
    player_.AddFriends(friends);
}

void FriendsService::UpdateFriend(const FriendExtract& newcomer) {
    const auto known = std::ranges::find(list_, newcomer.Id, &FriendExtract::Id);
    if (known == list_.end())
        list_.push_back(newcomer);
    else
        *known = newcomer;
    player_.UpdateFriend(newcomer);
}

void FriendsService::SetOffline(std::int64_t accountId) {
    const auto known = std::ranges::find(list_, accountId, &FriendExtract::Id);
    if (known == list_.end()) return;
    known->IsOnline = false;
    player_.UpdateFriend(*known);
}

void FriendsService::Forget() {
    ++fetches_;
    ++accounts_;
    list_.clear();
    blocked_.clear();
    FriendsConnected.clear();
}

}  // namespace KestrowLib

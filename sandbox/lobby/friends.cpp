#include "sandbox/lobby/friends.h"

#include <algorithm>

#include "sandbox/backend/backend_services.h"

namespace sandbox {
namespace {

using httplib::Request;
using Entry = engine::Table;

constexpr struct {
    std::int64_t id;
    const char* nickname;
    bool isOnline;
} FriendsOfAll[] = {{900'001, "Ada", true}, {900'002, "Bruno", false}};

Entry FriendOf(std::int64_t id, const std::string& nickname, bool isOnline, const Request& request) {
    const std::string game = request.get_param_value("idVideoGame");
    return {{"relationship", Entry{{"friend", Entry{{"id", id}, {"nickname", nickname}, {"realName", nickname}}},
                                   {"authType", "Kestrow"},
                                   {"favourite", false}}},
            {"videoGame", Entry{{"id", std::int64_t(std::atoi(game.c_str()))}}},
            {"server", isOnline ? engine::Value(Entry{{"id", 1}}) : engine::Value()}};
}

/// Accounts that the player has become a friend of.
engine::ValueList& FoundBy(PlayerRecord& player) {
    if (!player.more["friends"].If<engine::ValueList>()) player.more["friends"] = engine::ValueList();
    return *player.more["friends"].If<engine::ValueList>();
}

engine::ValueList ListFriends(PlayerRecord& player, const Request& request) {
    engine::ValueList friends;
    for (const auto& [id, nickname, isOnline] : FriendsOfAll)
        friends.push_back(FriendOf(id, nickname, isOnline, request));
    for (const engine::Value& found : FoundBy(player)) {
        const std::int64_t id = found.ToInt64();
        friends.push_back(FriendOf(id, "Player " + std::to_string(id), false, request));
    }
    return friends;
}

}  // namespace

void AddFriends(BackendServices& services, PlayerRecords& players) {
    services.AddForPlayer("GET", "/web/user/friend", [](PlayerRecord& player, const Request& request) {
        return BackendReply{.body = Entry{{"values", ListFriends(player, request)}}};
    });
    services.AddForPlayer("GET", "/web/user/friend/banned", [](PlayerRecord&, const Request&) {
        return BackendReply{.body = Entry{{"values", engine::ValueList()}}};
    });
    services.AddForPlayer("GET", R"(/web/user/friend/(\d+))", [](PlayerRecord&, const Request& request) {
        const std::int64_t id = std::atoll(request.matches[1].str().c_str());
        const auto* known = std::ranges::find(FriendsOfAll, id, [](const auto& each) { return each.id; });
        if (known == std::end(FriendsOfAll)) return BackendReply{.status = 404};
        return BackendReply{.body = FriendOf(id, known->nickname, known->isOnline, request)};
    });
    // A link bears the number of the account that it is from. (Clients send all but GET as POST.)
    services.AddForPlayer("POST", R"(/web/user/friend/link/(\w+))", [&](PlayerRecord& player, const Request& request) {
        const std::int64_t from = std::atoll(request.matches[1].str().c_str());
        auto& found = FoundBy(player);
        if (from <= 0 || from == player.account || std::ranges::find(found, engine::Value(from)) != found.end())
            return BackendReply{.status = 409};
        found.push_back(from);
        players.Save();
        return BackendReply();
    });
}

}  // namespace sandbox

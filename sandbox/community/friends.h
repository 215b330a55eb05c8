#pragma once

#include <map>

#include "engine/net/game_server_object.h"
#include "sandbox/backend/backend_services.h"
#include "sandbox/community/friendships.h"
#include "sandbox/lobby/residents.h"

namespace sandbox {

/// What the servers say of friends: the backend's lists and the wishes of players, and at once who comes, goes, asks or
/// agrees.
class Friends {
public:
    Friends(BackendServices& services, GameServer& game, PlayerRecords& players);
    void Update();

    /// For tests and for those who play with the sandbox.
    Friendships& Ties() { return ties_; }
    Residents& People() { return people_; }
    /// One more who asks the account for friendship.
    void LetAsk(std::int64_t who, std::int64_t account);

private:
    using Request = httplib::Request;
    using Entry = engine::Table;
    /// What friends know of somebody. They invite each other by their names: they have to hear of a new one.
    struct Known {
        Residents::Place place = Residents::Place::Away;
        std::string name{};
        friend bool operator==(const Known&, const Known&) = default;
    };

    void AddLists(BackendServices& services);
    void AddWishes(BackendServices& services);

    /// Whoever is new here gets friends.
    void Welcome(PlayerRecord& player);
    Entry DescribeFriend(std::int64_t account, std::int64_t theFriend, const Request& request);
    Entry Describe(std::int64_t account);
    engine::GameServerArray ListPresent(std::int64_t asker) const;
    BackendReply Page(std::vector<engine::Value> entries, const Request& request) const;

    BackendReply Change(const PlayerRecord& player, const Request& request);
    BackendReply ChangeRequest(const PlayerRecord& player, const Request& request);
    BackendReply ChangeBlocked(const PlayerRecord& player, const Request& request);
    BackendReply Reply(Friendships::Answer answer, const char* problem = "");

    void Tell(std::int64_t account, const std::string& event, std::int64_t about = 0) const;
    Residents::Place PlaceOf(std::int64_t account) const;
    void TellWhoMoved();
    void LetSomebodyAsk();

    GameServer& game_;
    Friendships ties_;
    Residents people_;
    std::map<std::int64_t, Known> known_;
    std::map<std::int64_t, std::int64_t> lastSeen_;
    std::vector<std::pair<std::int64_t, std::chrono::milliseconds>> thinking_;  ///< of requests, and until when
    std::chrono::milliseconds nextRequest_;
};

}  // namespace sandbox

#pragma once

#include <chrono>
#include <cstdint>
#include <map>
#include <random>
#include <vector>

#include "sandbox/game_server/accounts.h"

namespace sandbox {

class GameServer;

/// People who live in the sandbox, so that nobody is alone there. The first of them are everybody's friends, so many as
/// the options say. They play when they are invited and, if the options say so, come and go.
class Residents {
public:
    enum class Place { Away, Lobby, Match, OtherGame };

    explicit Residents(GameServer& game);
    void Update();

    static bool IsOne(std::int64_t account) { return account > Accounts::kLastPlayer; }
    std::vector<std::int64_t> FriendsOfAll();
    /// Anybody who plays here, as GameServer::FindPerson. More may have been friends of all at an earlier start.
    const Account* Find(std::int64_t id);
    /// People with a life of their own. The others only make long lists longer.
    const std::vector<std::int64_t>& Lively() const { return lively_; }

    Place PlaceOf(std::int64_t account) const;
    /// In milliseconds since 1970.
    std::int64_t LastSeen(std::int64_t account) const;

private:
    struct Invitation {
        std::chrono::milliseconds answeredAt;
        std::int64_t inviter, invited;
    };
    void MoveSomebody();

    GameServer& game_;
    std::mt19937 random_;
    std::vector<std::int64_t> lively_;
    std::map<std::int64_t, Place> places_;
    std::map<std::int64_t, std::int64_t> lastSeen_;
    std::vector<Invitation> invitations_;
    std::chrono::milliseconds nextMove_;
};

}  // namespace sandbox

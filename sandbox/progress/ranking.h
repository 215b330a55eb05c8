#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "sandbox/backend/player_records.h"

namespace sandbox {

class BackendServices;
class GameServer;
class Gifts;

/// Who has won most trophies from Monday to Sunday: the player, among people who live in the sandbox and win more with
/// each hour. The first three of a week get a present. The backend tells of it, and the game server for older clients.
class Ranking {
public:
    struct Line {
        std::int64_t account;
        std::string nickname;
        std::int32_t trophies;
        std::int32_t level;
    };

    Ranking(BackendServices& services, GameServer& game, PlayerRecords& players, Gifts& gifts);
    /// Whoever plays on over midnight on Sunday hears that they begin anew, too.
    void Update();

    /// The best first.
    std::vector<Line> Of(PlayerRecord& player, bool previousWeek);

private:
    std::int64_t ThisWeek() const;
    /// From 0 on Monday to 1.
    double PartOfWeek() const;
    /// Of players, and of those who live in the sandbox.
    WeekOfPlayer WeekOf(const Account& account);
    void MakeRivals();
    /// Begins a new week when it is time.
    void Count(PlayerRecord& player);
    void Reward(PlayerRecord& player, std::int64_t week, std::int64_t trophies);

    GameServer& game_;
    PlayerRecords& players_;
    Gifts& gifts_;
    std::vector<std::int64_t> rivals_;
    std::int64_t toldWeek_;
};

}  // namespace sandbox

#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/random.h"
#include "sandbox/game_server/accounts.h"
#include "sandbox/game_server/game_server_options.h"

namespace sandbox {

/// What a match brings one of its players.
struct Gain {
    /// Before the player's pet has raised it, and in the end.
    struct Reward {
        const char* currency;
        std::int64_t base = 0, total = base;
    };
    Reward coins{"COINS"}, experience{"POINTS"}, trophies{"TROPHIES"}, petExperience{"GENERIC_2"};

    /// Bots have no account, and no pet.
    static Gain At(std::int64_t prize, bool isWinner, const Account* account, const GameServerOptions& options);

    void PayTo(Account& account) const;
    /// For everybody at the table.
    engine::GameServerObject Record() const;
};

/// Why somebody has won whose pawns aren't at home.
std::string EverybodyHasLeft(const std::string& language);

/// The winnings that a player may double or lose after the match, again and again.
class DoubleOrNothing {
public:
    DoubleOrNothing() = default;
    explicit DoubleOrNothing(std::int64_t winnings) : stake_(winnings) {}

    std::int64_t Stake() const { return stake_; }
    void Stop() { stake_ = 0; }
    /// Attempts are counted from 1, and each is played once, however often it arrives. Nothing when it isn't played.
    std::optional<bool> Play(std::int32_t attempt, Account& account, engine::Random& luck);

private:
    std::int64_t stake_ = 0;
    std::int32_t attempts_ = 0;
};

}  // namespace sandbox

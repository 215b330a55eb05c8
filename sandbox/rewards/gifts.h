#pragma once

#include <cstdint>
#include <string>

#include "engine/data/value.h"
#include "sandbox/backend/player_records.h"

namespace sandbox {

class BackendServices;
class GameServer;
class Payouts;

/// Presents that wait until their player opens them. The game server tells how many there are, the backend which, and
/// pays each out once. "sandbox_server gift ACCOUNT" brings one.
class Gifts {
public:
    static constexpr std::int64_t UsualCoins = 500;

    Gifts(BackendServices& services, GameServer& game, PlayerRecords& players, Payouts& payouts);

    /// Entries as clients read them; those that are missing make it a present of coins.
    void Give(PlayerRecord& player, engine::Table gift = {});

private:
    static engine::ValueList& WaitingFor(PlayerRecord& player);
    /// With what the player's language says of the things in them.
    engine::ValueList List(PlayerRecord& player, const std::string& language) const;
    void Pay(PlayerRecord& player, const engine::Table& gift);
    /// False when there is no such present any more.
    bool Collect(PlayerRecord& player, std::int64_t id);

    GameServer& game_;
    PlayerRecords& players_;
    Payouts& payouts_;
};

}  // namespace sandbox

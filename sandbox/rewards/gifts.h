#pragma once

#include <cstdint>

#include "engine/data/value.h"
#include "sandbox/backend/player_records.h"

namespace sandbox {

class BackendServices;
class GameServer;

/// Presents that wait until their player opens them. The game server tells how many there are, the backend which, and
/// pays each out once. "sandbox_server gift ACCOUNT" brings one.
class Gifts {
public:
    static constexpr std::int64_t UsualCoins = 500;

    Gifts(BackendServices& services, GameServer& game, PlayerRecords& players);

    /// Entries as clients read them; those that are missing make it a present of coins.
    void Give(PlayerRecord& player, engine::Table gift = {});

private:
    static engine::ValueList& WaitingFor(PlayerRecord& player);
    /// False when there is no such present any more.
    bool Collect(PlayerRecord& player, std::int64_t id);

    GameServer& game_;
    PlayerRecords& players_;
};

}  // namespace sandbox

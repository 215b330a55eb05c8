#pragma once

#include <cstdint>
#include <string>

#include "engine/data/value.h"
#include "sandbox/backend/player_records.h"

namespace sandbox {

class BackendServices;
class GameServer;
class Goods;

/// What players earn and pay, whoever gives it. The sandbox's data words prizes as {"lobby.coins": 50,
/// "lobby.generic.generic_3": 2, "lobby.item": 42}: a benefit by its name, and how much of it, or which item.
class Payouts {
public:
    Payouts(BackendServices& services, GameServer& game, PlayerRecords& players, Goods& goods,
            std::string catalogueFile);

    /// The client hears of it at once.
    void Pay(PlayerRecord& player, const engine::Table& prizes);
    /// As the backend tells them.
    engine::ValueList Describe(const engine::Table& prizes, const std::string& language) const;

    /// By its name on the wire: "COINS", "CREDITS" or one of the game's own, "GENERIC_3".
    std::int64_t Balance(PlayerRecord& player, const std::string& currency);
    /// False, and nothing happens, for those who haven't so much.
    bool Take(PlayerRecord& player, const std::string& currency, std::int64_t amount);

private:
    void Add(PlayerRecord& player, const std::string& currency, std::int64_t amount);

    GameServer& game_;
    PlayerRecords& players_;
    Goods& goods_;
    std::string catalogueFile_;
    std::int64_t lastChange_ = 0;
};

}  // namespace sandbox

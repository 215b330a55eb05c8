#pragma once

#include <cstdint>
#include <string>

#include "engine/data/value.h"
#include "sandbox/backend/player_records.h"

namespace sandbox {

class BackendServices;
class GameServer;
class Goods;

/// Presents that players get by a name: from a link, a message or the page of a campaign. What each gives, and whether
/// it can be had anew each day, says sandbox/data/promotions.json; any other name gives some coins once.
class Promotions {
public:
    static constexpr std::int64_t UsualCoins = 500;

    Promotions(BackendServices& services, GameServer& game, PlayerRecords& players, Goods& goods,
               const std::string& dataFolder);

    /// What the player would get for it now; 0 when they have had it.
    std::int64_t CoinsFor(const PlayerRecord& player, const std::string& uid) const;
    /// The player has chosen one.
    bool HasFace(const PlayerRecord& player) const;

private:
    engine::Table Find(const std::string& uid) const;
    engine::ValueList BenefitsOf(const engine::Table& promotion, const std::string& language) const;
    engine::Table Open(PlayerRecord& player, const std::string& uid);
    std::int64_t Today() const;

    GameServer& game_;
    PlayerRecords& players_;
    Goods& goods_;
    std::string file_, catalogueFile_;
};

}  // namespace sandbox

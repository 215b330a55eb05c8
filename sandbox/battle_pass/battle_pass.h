#pragma once

#include <cstdint>
#include <string>

#include "engine/data/value.h"
#include "sandbox/backend/player_records.h"

namespace sandbox {

class BackendServices;
class GameServer;
class Gifts;
class Goods;
class Payouts;

/// The season's pass (sandbox/data/battle_pass.json): a path of milestones that players walk along with what matches
/// bring, or pay for, with rewards on both sides. "sandbox_server premium ACCOUNT" opens the other side,
/// "sandbox_server season ACCOUNT '{"seconds": 20, "hasNext": false}'" ends the season soon.
class BattlePass {
public:
    /// The item of packs that open the other side of whatever season is on.
    static constexpr std::int32_t PresentPremium = 900;

    BattlePass(BackendServices& services, GameServer& game, PlayerRecords& players, Payouts& payouts, Goods& goods,
               Gifts& gifts, std::string dataFile);

    void MakePremium(PlayerRecord& player);
    void EndSeason(std::int64_t milliseconds, bool hasNext);

private:
    using Object = engine::Table;

    struct Season {
        std::int64_t id = 0, start = 0, end = 0;
    };
    /// None between two.
    Season Present() const;
    Object Data() const;
    std::int64_t Now() const;
    /// Whoever has it walks on both sides in that season.
    static std::int32_t PremiumItem(std::int64_t season) { return std::int32_t(900 + season % 90); }

    /// What is kept of the player's way in this season. With the first look at a new one the last one ends.
    Object& WayOf(PlayerRecord& player);
    /// Presents of what was reached on that way, and not taken.
    void GiveWhatIsLeft(PlayerRecord& player, Object way);
    Object DescribeWay(PlayerRecord& player);
    Object DescribeStep() const;
    std::int64_t PathLength() const;
    /// The status of the answer.
    int Step(PlayerRecord& player, bool isPaid);
    int Collect(PlayerRecord& player, std::int64_t milestone, bool isPremium);
    Object PrizesAt(std::int64_t milestone, bool isPremium) const;
    /// Something that the player hasn't got yet: the path is the same in each season.
    Object PrizesOf(PlayerRecord& player, std::int64_t milestone, bool isPremium);

    GameServer& game_;
    PlayerRecords& players_;
    Payouts& payouts_;
    Goods& goods_;
    Gifts& gifts_;
    std::string dataFile_;
    bool hasNext_ = true;
};

}  // namespace sandbox

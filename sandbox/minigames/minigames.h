#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/base/random.h"
#include "engine/data/value.h"
#include "sandbox/backend/backend_services.h"

namespace sandbox {

class Goods;
class Payouts;

/// Games of chance between the matches (sandbox/data/minigames.json): slot machines, wheels, what pages of the web
/// play. A play is drawn, paid for and paid out here, in one step. Clients only show it.
class Minigames {
public:
    Minigames(BackendServices& services, GameServer& game, PlayerRecords& players, Goods& goods, Payouts& payouts,
              std::string file);

    /// What the next plays bring, for tests: the index of a prize or of a row of the pay table, -1 for nothing. They
    /// are drawn where this is empty.
    std::vector<int> nextResults;

private:
    using Object = engine::Table;
    struct Draw {
        Object answer;
        std::int64_t prize = 0;  ///< in the currency of the bet
    };

    Object Find(const std::string& uid) const;
    /// The wheel that it turns.
    Object FindForTicket(std::int64_t item) const;
    engine::ValueList Games() const;

    BackendReply Describe(PlayerRecord& player, const Object& game);
    BackendReply Play(PlayerRecord& player, const Object& game, const httplib::Request& request);
    BackendReply PlayTicket(PlayerRecord& player, std::int64_t item);
    /// 0 when the player may stake this now, else why not.
    int Refusal(PlayerRecord& player, const Object& game, std::int64_t bet);
    Draw DrawReels(const Object& game, std::int64_t bet);
    Draw DrawChoice(const Object& game, std::int64_t bet, std::int64_t choice);
    /// Gives it at once.
    Draw DrawPrize(PlayerRecord& player, const Object& game);
    /// By the chances of each; one more than there are for none of them.
    int Choose(const std::vector<std::int64_t>& chances, std::int64_t chanceOfNone);

    /// With coins in place of parts for whoever has all things.
    engine::ValueList PrizesOf(PlayerRecord& player, const Object& game);
    Object ExtractOf(const PlayerRecord& player);
    Object ExtraBonusOf(PlayerRecord& player, const std::string& uid);
    engine::Value& LastCollect(PlayerRecord& player, const std::string& uid);

    GameServer& game_;
    PlayerRecords& players_;
    Goods& goods_;
    Payouts& payouts_;
    std::string file_;
    engine::Random random_;
};

}  // namespace sandbox

#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/data/value.h"
#include "engine/net/game_server_object.h"
#include "sandbox/backend/player_records.h"

namespace sandbox {

class BackendServices;
class GameServer;

/// The shop of the sandbox: what packs there are (sandbox/data/packs.json), whether a receipt is one, and that each
/// purchase is credited once, to whoever paid. It also stands behind the app store's stand-in in the client, for which
/// it vouches.
class Store {
public:
    Store(BackendServices& services, GameServer& game, PlayerRecords& players, std::string packsFile);

    /// For tests: whether the game server tells players of their payments.
    bool tellsPayments = true;
    /// For packs of other things than money.
    std::function<void(const Account& account, std::int32_t item)> grantItem;
    std::function<bool(const Account& account, std::int32_t item)> hasItem;
    /// The player has what the pack brings, and would pay for nothing: nobody needs a colour twice.
    bool IsOwned(const PlayerRecord& player, const engine::Table& pack) const;
    /// The smallest pack that brings so much of a currency, else the largest, as the backend words it.
    engine::Table PackFor(std::int64_t currency, std::int64_t amount) const;
    /// The one with this id at the app store, in the same words; empty when there is none.
    engine::Table Offer(const std::string& sku) const;
    /// One page of the store for this player, as the game server words it, with what can be paid by that method. The
    /// web takes the money of players whose country is known.
    engine::GameServerObject Page(const Account& account, std::int64_t currency,
                                  const std::string& method = "PLAYSTORE") const;
    /// As the data file has it, with title and price as they are read in this language, by its number or its id at the
    /// app store; empty when there is none.
    engine::Table FindPack(std::int64_t id, const std::string& language = "en") const;
    engine::Table FindPack(const std::string& sku, const std::string& language = "en") const;
    engine::ValueList Packs(const std::string& language = "en") const;
    /// What was paid for with this transaction. False when the player has had it, or there is no such player.
    bool Deliver(std::int64_t player, const engine::Table& pack, const std::string& transaction);
    /// The accounts that got what was paid, by the transactions.
    engine::Table Credited() const;

private:
    void AddTo(BackendServices& services);
    engine::ValueList PacksOfTheWebStore(const PlayerRecord* player, const std::string& language) const;

    struct Answer {
        int status = 200;
        std::string error{};  ///< empty: the player has the goods
    };

    /// A receipt for whoever the client's words name.
    engine::Table Sell(const std::string& sku, const std::string& payload);
    Answer Credit(std::int64_t player, const std::string& receipt, const std::string& transaction);
    void TellPayment(const Account& account, const engine::Table& pack);
    /// Of its signatures.
    std::string Key();
    engine::Table& Kept();

    GameServer& game_;
    PlayerRecords& players_;
    std::string packsFile_;
    std::map<std::int64_t, engine::GameServerArray> payments_;  ///< the last one of each account
};

}  // namespace sandbox

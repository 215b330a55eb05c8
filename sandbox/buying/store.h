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
    /// The smallest pack that brings so much of a currency, else the largest, as the backend words it.
    engine::Table PackFor(std::int64_t currency, std::int64_t amount) const;
    /// One page of the store, as the game server words it.
    engine::GameServerObject Page(std::int64_t currency) const;
    /// The accounts that got what was paid, by the transactions.
    engine::Table Credited() const;

private:
    void AddTo(BackendServices& services);

    struct Answer {
        int status = 200;
        std::string error{};  ///< empty: the player has the goods
    };

    /// What is sold now: the file may change while the sandbox runs.
    engine::ValueList Packs() const;
    engine::Table FindPack(const std::string& sku) const;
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

#include "sandbox/rewards/payouts.h"

#include <algorithm>

#include "sandbox/backend/backend_services.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/goods/goods.h"

namespace sandbox {

using engine::GameServerArray;
using engine::GameServerObject;
using engine::Value;
using engine::ValueList;
using Object = engine::Table;

namespace {

constexpr std::string_view Item = "lobby.item", Coins = "COINS", Credits = "CREDITS";

/// The game's own currencies, by the numbers that the game server has for them.
constexpr std::pair<std::string_view, std::int32_t> Own[] = {
    {"GENERIC_1", 9}, {"GENERIC_2", 10}, {"GENERIC_3", 11}, {"GENERIC_4", 12}, {"GENERIC_5", 13}};

constexpr std::pair<std::string_view, std::string_view> CurrencyOf[] = {
    {"lobby.coins", Coins},
    {"lobby.credits", Credits},
    {"lobby.generic.generic_1", "GENERIC_1"},
    {"lobby.generic.generic_2", "GENERIC_2"},
    {"lobby.generic.generic_3", "GENERIC_3"},
};

Object& OwnBalances(PlayerRecord& player) {
    Value& balances = player.more["currencies"];
    if (!balances.IsTable()) balances = Object();
    return *balances.If<Object>();
}

}  // namespace

Payouts::Payouts(BackendServices& services, GameServer& game, PlayerRecords& players, Goods& goods,
                 std::string catalogueFile)
    : game_(game), players_(players), goods_(goods), catalogueFile_(std::move(catalogueFile)) {
    services.AddForPlayer("GET", "/web/user/genericCurrency/\\d+", [this](PlayerRecord& player, const auto&) {
        Object balances;
        for (const auto& [name, number] : Own) {
            const std::int64_t amount = Balance(player, std::string(name));
            balances.Set(name, Object{{"amount", amount},
                                      {"lastUpdate", std::max(lastChange_, game_.Options().UnixTime())},
                                      {"amountInt", std::int32_t(amount)}});
        }
        return BackendReply{.body = balances};
    });
}

ValueList Payouts::Describe(const Object& prizes, const std::string& language) const {
    const GoodsCatalogue catalogue(catalogueFile_, language);
    ValueList benefits;
    for (const auto& [name, value] : prizes) {
        Object benefit{{"description", name}, {"type", "INTEGER"}, {"value", value}, {"amount", 1}};
        if (name == Item) {
            benefit.Set("type", "ITEM");
            benefit.Set("item", catalogue.Describe(catalogue.Find(value.ToInt64())));
        }
        benefits.push_back(benefit);
    }
    return benefits;
}

void Payouts::Pay(PlayerRecord& player, const Object& prizes) {
    for (const auto& [name, value] : prizes) {
        if (name == Item) goods_.Grant(player, {std::int32_t(value.ToInt64())});
        for (const auto& [benefit, currency] : CurrencyOf)
            if (name == benefit) Add(player, std::string(currency), value.ToInt64());
    }
    players_.Save();
}

std::int64_t Payouts::Balance(PlayerRecord& player, const std::string& currency) {
    if (currency == Coins) return players_.AccountOf(player).coins;
    if (currency == Credits) return players_.AccountOf(player).credits;
    return OwnBalances(player)[currency].ToInt64();
}

bool Payouts::Take(PlayerRecord& player, const std::string& currency, std::int64_t amount) {
    if (amount < 0 || Balance(player, currency) < amount) return false;
    Add(player, currency, -amount);
    players_.Save();
    return true;
}

/// The account tells by itself of coins and credits.
void Payouts::Add(PlayerRecord& player, const std::string& currency, std::int64_t amount) {
    Account& account = players_.AccountOf(player);
    if (currency == Coins) account.coins += amount;
    if (currency == Credits) account.credits += std::int32_t(amount);
    for (const auto& [name, number] : Own) {
        if (currency != name) continue;
        const std::int64_t balance = Balance(player, currency) + amount;
        OwnBalances(player).Set(currency, balance);
        const GameServerObject update{{"currencyType", number}, {"finalAmount", balance}};
        lastChange_ = std::max(lastChange_ + 1, game_.Options().UnixTime());  // clients take only newer ones
        game_.TellProfile(account,
                          {{"currencyUpdates", GameServerArray::Of(update)}, {"currencyUpdatesDate", lastChange_}});
    }
}

}  // namespace sandbox

#include "sandbox/rewards/payouts.h"

#include <algorithm>

#include "sandbox/backend/json_reading.h"
#include "sandbox/goods/goods.h"
#include "sandbox/pets/pets.h"

namespace sandbox {

using engine::Value;
using engine::ValueList;
using Object = engine::Table;

namespace {

constexpr std::string_view Item = "lobby.item";
constexpr std::int64_t FirstDoubled = 10'000;  ///< no number of an item
constexpr std::size_t MostOpen = 1'000;        ///< for doubling: what a few hundred chests held
/// What a thing is worth in coins.
constexpr std::pair<std::string_view, int> Worth[] = {{"normal", 500}, {"rare", 1'000}, {"epic", 2'000}};
constexpr int MostWorth = 4'000;

}  // namespace

Object Payouts::UsefulTo(PlayerRecord& player, const Object& prizes) const {
    const std::int64_t id = prizes.Contains(Item) ? prizes[Item].ToInt64() : 0;
    const GoodsCatalogue catalogue(catalogueFile_);
    const Object& item = catalogue.Find(id);
    const bool wearsOut = NumberIn(item, "uses") > 0;
    if (item.IsEmpty() || wearsOut || goods_.Count(player, id % GoodsCatalogue::PartOffset) == 0) return prizes;
    const auto worth = std::ranges::find(Worth, TextIn(item, "rarity"), &std::pair<std::string_view, int>::first);
    const int coins = id >= GoodsCatalogue::PartOffset ? WorthOfPart
                      : worth != std::end(Worth)       ? worth->second
                                                       : MostWorth;
    Object useful = prizes;
    useful.Remove(Item);
    useful.Set("lobby.coins", prizes["lobby.coins"].ToInt64() + coins);
    return useful;
}

ValueList Payouts::Describe(const Object& prizes, const std::string& language) const {
    const GoodsCatalogue catalogue(catalogueFile_, language);
    ValueList benefits;
    for (const auto& [name, value] : prizes) {
        Object benefit{{"description", name}, {"type", "INTEGER"}, {"value", value}, {"amount", 1}};
        if (name == Item) {
            benefit.Set("type", "ITEM");
            benefit.Set("item", catalogue.Describe(value.ToInt64()));
        }
        benefits.push_back(benefit);
    }
    return benefits;
}

ValueList Payouts::PayForDoubling(PlayerRecord& player, const ValueList& prizes, const std::string& language) {
    Object open = TableOf(player.more["doubles"]);
    ValueList paid;
    std::int64_t id = std::max(player.more["lastDoubled"].ToInt64(), FirstDoubled);
    for (const Value& prize : prizes) {
        Pay(player, TableOf(prize));
        for (const auto& [name, value] : TableOf(prize)) {
            open.Set(std::to_string(++id), Object{{name, value}});
            Value benefit = Describe({{name, value}}, language).front();
            benefit.If<Object>()->Set("id", id);
            paid.push_back(std::move(benefit));
        }
    }
    while (open.Size() > MostOpen) open.Remove(std::string(open.begin()->first));
    player.more.Set("doubles", open);
    player.more.Set("lastDoubled", id);
    players_.Save();
    return paid;
}

ValueList Payouts::Double(PlayerRecord& player, const std::string& id, const std::string& language) {
    Object open = TableOf(player.more["doubles"]);
    const Object prize = TableOf(open[id]);
    open.Remove(id);
    player.more.Set("doubles", open);
    Pay(player, prize);
    return Describe(prize, language);
}

void Payouts::Pay(PlayerRecord& player, const Object& prizes) {
    Account& account = players_.AccountOf(player);
    for (const auto& [name, value] : prizes) {
        const std::int64_t amount = value.ToInt64();
        if (name == "lobby.coins")
            account.coins += amount;
        else if (name == "lobby.credits")
            account.credits += std::int32_t(amount);
        else if (name == "lobby.generic.generic_3")
            account.stars += amount;
        else if (name == Item)
            goods_.Grant(player, {std::int32_t(amount)});
        else
            pets_.Give(account, name, amount);
    }
    players_.Save();
}

}  // namespace sandbox

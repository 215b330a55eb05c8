#include "sandbox/rewards/payouts.h"

#include "sandbox/goods/goods.h"
#include "sandbox/pets/pets.h"

namespace sandbox {

using engine::Value;
using engine::ValueList;
using Object = engine::Table;

namespace {

constexpr std::string_view Item = "lobby.item";

}  // namespace

ValueList Payouts::Describe(const Object& prizes, const std::string& language) const {
    const GoodsCatalogue catalogue(catalogueFile_, language);
    ValueList benefits;
    for (const auto& [name, value] : prizes) {
        Object benefit{{"description", name}, {"type", "INTEGER"}, {"value", value}, {"amount", 1}};
        if (name == Item) {
            Object item = TableOf(catalogue.Describe(catalogue.Find(value.ToInt64())));
            if (value.ToInt64() >= GoodsCatalogue::PartOffset) {
                item.Set("id", value);
                item["equipmentTypes"].If<ValueList>()->push_back(Object{{"id", "item.part"}});
            }
            benefit.Set("type", "ITEM");
            benefit.Set("item", item);
        }
        benefits.push_back(benefit);
    }
    return benefits;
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

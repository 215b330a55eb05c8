/*
 * Reads items, their prices and tags, and the inventories that hold them, from server objects in
 * two forms. Item keeps its tags and picture either as records or as plain strings, and the
 * getters hide part of that difference. Prices stay optional, so that an item not sold in a
 * currency differs from one that costs 0, and the choice of currency rests on this. The store
 * records derive category and level from the text of the tags, so these have to be read first.
 */
#include "client/features/goods/records/older_item.h"

#include <algorithm>
#include <charconv>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/servers/net/users/user_variables.h"

namespace KestrowLib {
namespace {

// A missing key gives no cost rather than 0, because GetCost and CanBuy take an empty cost as not
// sold in that currency.
std::optional<std::int32_t> ReadCost(const ServerObject& source, std::string_view key) {
    if (!source.ContainsKey(key)) return {};
    return source.GetInt(key, std::optional<std::int32_t>());
}

Item::Price FindBestCurrency(const Item& item, const UserVariables* player, CurrencyType preferred) {
    // Without a player nothing can be paid, so the preferred currency stays chosen whenever it has
    // a price.
    const auto canPay = [player](CurrencyType currency, std::int64_t cost) {
        return player && player->HasEnoughCurrency(currency, cost);
    };
    const CurrencyType other = CurrencyTypeConv::Inverse(preferred);
    const auto cost = item.GetCost(preferred), otherCost = item.GetCost(other);
    // The other currency wins only if it has a price and the preferred one has none, or is out of
    // reach while the other isn't. Say an item costs 100 coins or 5 credits and coins are
    // preferred: with 50 coins and 5 credits the result is 5 credits, but with 4 credits it stays
    // 100 coins.
    const bool isOtherBetter = otherCost && (!cost || (!canPay(preferred, *cost) && canPay(other, *otherCost)));
    // An item without any price comes back as 0 in the preferred currency, just like one that
    // costs 0; look at GetCost to tell them apart.
    return isOtherBetter ? Item::Price(other, *otherCost) : Item::Price(preferred, cost.value_or(0));
}

}  // namespace

EquipmentTypeApiRest::TypeEnum EquipmentTypeApiRest::Type() const {
    constexpr std::pair<std::string_view, TypeEnum> sorts[] = {
        {"lobby.pair.game", TypeEnum::Pairs}, {"lobby.fast.game", TypeEnum::Turbo},
        {"avatar", TypeEnum::Avatar},         {"item.part", TypeEnum::Fragment},
        {"pawntype", TypeEnum::Pawn},         {"zuruvev.dicetype", TypeEnum::Dice},
    };
    // These ids must match in full, while gift cards are known by their prefix: "giftcard.x" is
    // found only after this loop has failed.
    for (const auto& [id, sort] : sorts)
        if (Id == id) return sort;
    return IsGiftCard() ? TypeEnum::GiftCard : TypeEnum::Unsupported;
}

// Shares the range check of ScopeFromInt, so a scope cast from a number outside the enum gives -1
// too.
std::int32_t Item::ToInt(ItemScope scope) { return ScopeFromInt(std::int32_t(scope)) ? std::int32_t(scope) : -1; }

std::optional<ItemScope> Item::ScopeFromInt(std::int32_t number) {
    // Game is the upper bound, so a scope added after it has to replace it here, or its number
    // would be refused.
    if (number < 0 || number > std::int32_t(ItemScope::Game)) return {};
    return ItemScope(number);
}

std::optional<std::int64_t> Item::GetCost(CurrencyType currency) const {
    // Every currency other than Coins is answered with the price in credits.
    return currency == CurrencyType::Coins ? CostCoins : CostCredits;
}

bool Item::CanBuy(const UserVariables& player) const {
    // One currency has to cover the whole price; the two balances aren't added up. An item without
    // prices can't be bought.
    return (CostCoins && player.Coins >= *CostCoins) || (CostCredits && player.Credits >= *CostCredits);
}

bool Item::CanBuy() const {
    const UserVariables* player = IGameClient::Current().PlayerVariables();
    // Without player variables the answer is no.
    return player && CanBuy(*player);
}

Item::Price Item::GetBestCurrency(const UserVariables& player, CurrencyType preferred) const {
    return FindBestCurrency(*this, &player, preferred);
}
Item::Price Item::GetBestCurrency(CurrencyType preferred) const {
    return FindBestCurrency(*this, IGameClient::Current().PlayerVariables(), preferred);
}

std::vector<std::string> Item::GetEquipmentTypes() const {
    // UpdateObject fills the strings only when no tag records are left, so at most one of the two
    // lists has entries after it.
    if (!EquipmentTypes.empty()) return EquipmentTypes;
    std::vector<std::string> ids;
    for (const auto& type : EquipmentTypesApiRest) ids.push_back(type.Id);
    return ids;
}

Item::Rarity Item::GetRarity() const {
    using namespace Kestrow::SDK::ApiRest::Common::Models;
    // The first tag that names a rarity decides. Only tag records are searched, so an item whose
    // tags came as strings gives None.
    for (const auto& type : EquipmentTypesApiRest)
        if (const auto rarity = RarityUtils::GetRarityFromId(type.Id)) return *rarity;
    return Rarity::None;
}

void Item::UpdateObject(const ServerObject& source) {
    Id = source.GetInt("id", -1);
    MaxUses = source.GetInt("maxUses", 0);
    Title = source.GetString("title");
    Description = source.GetString("description");
    source.Read("translated", Translated);
    CostCoins = ReadCost(source, "costCoins");
    CostCredits = ReadCost(source, "costCredits");
    // No scope results both from a missing key and from a number outside 0 to 2.
    Scope = source.ContainsKey("scope") ? ScopeFromInt(source.GetInt("scope", -1)) : std::nullopt;

    // The same key may hold a record or a path, so the record is tried first and the string is
    // read only without one.
    source.Read("storeGraphic", StoreGraphicApiRest);
    StoreGraphic = StoreGraphicApiRest ? "" : source.GetString("storeGraphic");
    source.Read("equipmentTypes", EquipmentTypesApiRest);
    // Entries without an id have to go before the test for emptiness below; if they stayed, the
    // list would not be empty and the strings would not be read.
    std::erase_if(EquipmentTypesApiRest, [](const auto& type) { return type.Id.empty(); });
    EquipmentTypes =
        EquipmentTypesApiRest.empty() ? source.GetStringArray("equipmentTypes") : std::vector<std::string>();
}

std::string Item::ToString() const {
    // A missing cost prints as empty text, which keeps it apart from a cost of 0.
    const auto toText = [](const std::optional<std::int32_t>& cost) { return cost ? std::to_string(*cost) : ""; };
    std::string types;
    for (const std::string& type : EquipmentTypes) types += type + ";";
    return Extensions::MiscExt::Fmt("<{0} id: {1}, EquipmentType: {2}, costCoins: {3}, costCredits: {4}>", "Item", Id,
                                    types, toText(CostCoins), toText(CostCredits));
}

void InventoryItem::UpdateObject(const ServerObject& source) {
    // Kept for the comparison, which goes by the source object and not by Id.
    source_ = source;
    Id = source.GetLong("id", -1);
    Item = KestrowLib::Item::CreateOrNull(source.GetObject("item"));
}

void Inventory::UpdateObject(const ServerObject& source) {
    source.Read("inventory", Items);
    RequestId = source.GetInt("c", 0);
    Scope = source.ContainsKey("s") ? KestrowLib::Item::ScopeFromInt(source.GetInt("s", -1)) : std::nullopt;
}

}  // namespace KestrowLib

namespace KestrowLib::Model::Store {
namespace {

EquipmentItem::CategoryType FindCategory(const std::vector<KestrowLib::EquipmentTypeApiRest>& types) {
    using Category = EquipmentItem::CategoryType;
    // UNCOMMON has to stand before COMMON, which is part of it: otherwise "X_UNCOMMON" would be
    // found as COMMON.
    constexpr std::pair<std::string_view, Category> words[] = {
        {"UNCOMMON", Category::UNCOMMON}, {"COMMON", Category::COMMON}, {"RARE", Category::RARE}};
    // The order of the tags counts before the order of the words: with "X_RARE" and then
    // "X_COMMON" the category is RARE. Without a match it is COMMON.
    for (const auto& type : types)
        for (const auto& [word, category] : words)
            if (type.Id.find(word) != std::string::npos) return category;
    return Category::COMMON;
}

/// The first run of digits that is a number of 32 bits; none without digits.
std::optional<std::int32_t> FirstNumber(std::string_view text) {
    // The search starts at a digit, so a minus sign is passed over: "a-7b3" gives 7.
    const auto start = text.find_first_of("0123456789");
    if (start == text.npos) return {};
    std::int32_t number = 0;
    const auto read = std::from_chars(text.data() + start, text.data() + text.size(), number);
    // A run of digits too large for 32 bits ends the search in this text; later digits aren't
    // tried.
    if (read.ec != std::errc()) return {};
    return number;
}

}  // namespace

void EquipmentItem::UpdateObject(const ServerObject& source) {
    Id = source.GetInt("id", -1);
    // The same list is read into two types: GetLevel goes through Types, FindCategory through
    // EquipmentTypesApiRest.
    source.Read("equipmentTypes", Types);
    source.Read("equipmentTypes", EquipmentTypesApiRest);
    source.Read("storeGraphic", StoreGraphicApiRest);
    source.Read("currencyPack", CurrencyPack);
    // Has to follow the reading of the tags, from which the category is derived.
    Category = FindCategory(EquipmentTypesApiRest);
}

std::int32_t EquipmentInventoryItem::GetLevel() const {
    // A tag without a usable number is skipped: "chest" and then "level3" give 3. A tag with the
    // number 0 ends the search with 0, the same result as no number at all.
    for (const EquipmentTypes& type : Item.Types)
        if (const auto level = FirstNumber(type.Id)) return *level;
    return 0;
}

void EquipmentInventoryItem::UpdateObject(const ServerObject& source) {
    Id = source.GetLong("id", 0);
    RemainingUses = source.GetInt("remainingUses", 0);
    source.Read("item", Item);
}

void EquipmentTypeSummary::UpdateObject(const ServerObject& source) {
    source.Read("inventory", PlayerInventory);
    source.Read("items", Items);
}

void UserInventoryItem::UpdateObject(const ServerObject& source) {
    Id = source.GetLong("id", -1);
    BeingUsed = source.GetBool("beingUsed", false);
    source.Read("item", Item);
}

void EquipmentInventory::UpdateObject(const ServerObject& source) {
    Id = source.GetShort("id", 0);
    source.Read("storeCollection", Collection);
    source.Read("equipmentType", InventoryEquipped);
}

void EquipmentInventories::UpdateObject(const ServerObject& source) {
    source.Read("equipmentTypeInventoryOrders", Inventories);
    // The items stand apart from their inventories, under the id written as text: the inventory
    // with id 4 takes the list under "4". The inventories must therefore be read first, and the
    // loop needs references to fill them in place.
    const ServerObject itemsByInventory = source.GetObject("inventoryByEquipmentTypeOrder");
    for (EquipmentInventory& inventory : Inventories)
        itemsByInventory.Read(std::to_string(inventory.Id), inventory.InventoryItems);
}

}  // namespace KestrowLib::Model::Store

#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "client/features/goods/records/item.h"
#include "client/screens/content/texts/translation.h"
#include "client/servers/net/records/server_object_wrapper.h"

// Items and inventories as the game server and the older calls of the backend tell them.

namespace KestrowLib {

class UserVariables;

/// Where an item can be used.
enum class ItemScope : std::int32_t { Global, Lobby, Game };

/// A tag of an item, and what sort of thing it makes of it.
struct EquipmentTypeApiRest : ServerObjectWrapper<EquipmentTypeApiRest> {
    enum class TypeEnum : std::int32_t { Unsupported = -1, GiftCard, Pairs, Turbo, Avatar, Fragment, Pawn, Dice };

    std::string Id;

    TypeEnum Type() const;
    bool IsGiftCard() const { return Id.starts_with("giftcard"); }

    void UpdateObject(const ServerObject& source) { Id = source.GetString("id"); }
};

/// The picture of an item, on the content server.
struct StoreGraphicApiRest : ServerObjectWrapper<StoreGraphicApiRest> {
    std::string Name, Path;

    void UpdateObject(const ServerObject& source) {
        Name = source.GetString("name");
        Path = source.GetString("path");
    }
};

struct Item : ServerObjectWrapper<Item, engine::Tracked> {
    using Rarity = Kestrow::SDK::ApiRest::Common::Models::Rarity;
    using Price = std::pair<CurrencyType, std::int64_t>;

    std::int32_t Id = -1, MaxUses = 0;
    std::string Title, Description;
    std::optional<KestrowLib::Translation> Translated;
    std::optional<std::int32_t> CostCoins, CostCredits;  ///< none: it isn't sold for them
    std::optional<ItemScope> Scope;
    std::string EquipmentType;  ///< for whoever wants to note one; no server sends it

    // The game server sends a path and texts, the backend records.
    std::string StoreGraphic;
    std::optional<KestrowLib::StoreGraphicApiRest> StoreGraphicApiRest;
    std::vector<std::string> EquipmentTypes;
    std::vector<EquipmentTypeApiRest> EquipmentTypesApiRest;

    /// -1 for no scope.
    static std::int32_t ToInt(ItemScope scope);
    static std::optional<ItemScope> ScopeFromInt(std::int32_t number);

    /// In coins, or else in credits.
    std::optional<std::int64_t> GetCost(CurrencyType currency) const;
    bool CanBuy(const UserVariables& player) const;
    /// The player of this device.
    bool CanBuy() const;
    /// What it costs in this currency; in the other main one when it has no price in this, or only the other is within
    /// the player's means. 0 for an item that isn't sold.
    Price GetBestCurrency(const UserVariables& player, CurrencyType preferred) const;
    Price GetBestCurrency(CurrencyType preferred) const;

    /// In whichever form they came.
    std::vector<std::string> GetEquipmentTypes() const;
    Rarity GetRarity() const;

    void UpdateObject(const ServerObject& source);
    std::string ToString() const;
    friend bool operator==(const Item& a, const Item& b) { return a.Id == b.Id; }
};

/// One thing that a player has.
struct InventoryItem : ServerObjectWrapper<InventoryItem> {
    std::int64_t Id = -1;
    std::shared_ptr<KestrowLib::Item> Item;

    void UpdateObject(const ServerObject& source);
    friend bool operator==(const InventoryItem& a, const InventoryItem& b) { return a.source_ == b.source_; }

private:
    ServerObject source_;
};

/// What the game server answers to "store.inventory".
struct Inventory : ServerObjectWrapper<Inventory> {
    std::vector<InventoryItem> Items;
    std::int32_t RequestId = 0;
    std::optional<ItemScope> Scope;

    void UpdateObject(const ServerObject& source);
};

}  // namespace KestrowLib

namespace KestrowLib::Model::Store {

struct EquipmentTypes : ServerObjectWrapper<EquipmentTypes> {
    std::string Id;

    void UpdateObject(const ServerObject& source) { Id = source.GetString("id"); }
};

/// Names a pack that is sold for money.
struct CurrencyPackItem : ServerObjectWrapper<CurrencyPackItem> {
    std::string Uid;

    void UpdateObject(const ServerObject& source) { Uid = source.GetString("uid"); }
};

struct EquipmentItem : ServerObjectWrapper<EquipmentItem> {
    enum class CategoryType : std::int32_t { COMMON, UNCOMMON, RARE };

    std::int32_t Id = -1;
    std::vector<EquipmentTypes> Types;
    std::vector<KestrowLib::EquipmentTypeApiRest> EquipmentTypesApiRest;
    std::optional<KestrowLib::StoreGraphicApiRest> StoreGraphicApiRest;
    std::optional<CurrencyPackItem> CurrencyPack;
    CategoryType Category = CategoryType::COMMON;  ///< by the first tag that tells one

    void UpdateObject(const ServerObject& source);
    friend bool operator==(const EquipmentItem& a, const EquipmentItem& b) { return a.Id == b.Id; }
};

struct EquipmentInventoryItem : ServerObjectWrapper<EquipmentInventoryItem> {
    std::int64_t Id = 0;
    std::int32_t RemainingUses = 0;
    EquipmentItem Item;

    /// The first number in the tags of its item, as chests have it; 0 without one.
    std::int32_t GetLevel() const;
    void UpdateObject(const ServerObject& source);
};

/// What there is of some sorts of things, and what the player has of them.
struct EquipmentTypeSummary : ServerObjectWrapper<EquipmentTypeSummary> {
    std::vector<EquipmentInventoryItem> PlayerInventory;
    std::vector<EquipmentItem> Items;

    bool HasAnyInventoryItem() const { return !PlayerInventory.empty(); }
    /// The first entry has an item; one that the server doesn't describe counts.
    bool HasValidInventoryItem() const { return HasAnyInventoryItem(); }
    void UpdateObject(const ServerObject& source);
};

struct UserInventoryItem : ServerObjectWrapper<UserInventoryItem> {
    std::int64_t Id = -1;
    bool BeingUsed = false;
    std::optional<EquipmentItem> Item;

    void UpdateObject(const ServerObject& source);
};

/// What the store sells together.
struct StoreCollection : ServerObjectWrapper<StoreCollection> {
    std::int16_t Id = 0;
    std::vector<EquipmentItem> CollectionItems;  ///< they stand elsewhere in the answer: whoever reads it sets them

    void UpdateObject(const ServerObject& source) { Id = source.GetShort("id", 0); }
};

/// What a player has of one sort.
struct EquipmentInventory : ServerObjectWrapper<EquipmentInventory> {
    std::int16_t Id = 0;
    std::optional<StoreCollection> Collection;
    std::optional<EquipmentTypes> InventoryEquipped;
    std::vector<UserInventoryItem> InventoryItems;  ///< set by EquipmentInventories

    void UpdateObject(const ServerObject& source);
};

struct EquipmentInventories : ServerObjectWrapper<EquipmentInventories> {
    std::vector<EquipmentInventory> Inventories;

    void UpdateObject(const ServerObject& source);
};

}  // namespace KestrowLib::Model::Store

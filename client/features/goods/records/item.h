#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/base/core/react/event.h"
#include "client/servers/net/rest/backend_record.h"
#include "client/servers/net/users/benefit_kinds.h"

// What a player can own, as the backend tells it: pawns, avatars, dice, and the parts that some of them are made of.
// (What the game server and the older calls of the backend say of the same things is in older_item.h.)

namespace Kestrow::SDK::ApiRest::Common::Models {

struct Item;

/// A picture of the content server.
struct GraphicResource : KestrowLib::BackendRecord<GraphicResource> {
    std::int32_t Id = -1;
    std::string Name, Path;
    std::int32_t TriggerTime = -1, Duration = -1;
    bool Animation = false;

    static void Describe(ClassBuilder<GraphicResource>& type);
};

/// A benefit as the backend tells it; see IGive.
struct Benefit : KestrowLib::BackendRecord<Benefit>, IGive {
    std::int32_t Id = -1;
    std::string Description, Type;  ///< what it gives, and in which form Value comes, by their names
    bool ShowOnClient = true;
    std::string FireWhen;
    engine::Value Value;
    std::shared_ptr<const Models::Item> Item;  ///< of an item benefit
    std::string Translation;
    std::shared_ptr<const GraphicResource> Graphic;

    BenefitTypeEnum GiveTypeEnum() const override { return BenefitUtils::GetBenefitTypeEnum(Type); }
    BenefitDesc GiveDesc() const override { return BenefitUtils::GetBenefitDesc(Description); }
    std::int32_t Amount() const override { return amount_; }

    static void Describe(ClassBuilder<Benefit>& type);

protected:
    engine::Value HeldValue() const override { return Value; }

private:
    std::int32_t amount_ = 1;
};

/// What was in a chest.
struct OpenedChest : KestrowLib::BackendRecord<OpenedChest> {
    std::vector<Benefit> Benefits;

    static void Describe(ClassBuilder<OpenedChest>& type);
};

/// The frame that an item is shown in.
enum class Rarity : std::int32_t { None = -1, Normal, Rare, Epic, Legendary };
std::vector<engine::EnumValue> EnumNames(Rarity*);
/// What is shown together, a tab for each.
enum class CollectionType : std::int32_t { Pawns, Avatars, Dice };
std::vector<engine::EnumValue> EnumNames(CollectionType*);

namespace RarityUtils {

// The tags that items have.
inline constexpr std::string_view NORMAL_RARITY = "rarity.normal";
inline constexpr std::string_view RARE_RARITY = "rarity.rare";
inline constexpr std::string_view EPIC_RARITY = "rarity.epic";
inline constexpr std::string_view LEGENDARY_RARITY = "rarity.legendary";
// What pets have.
inline constexpr std::string_view COMMON_UID = "COMMON";
inline constexpr std::string_view RARE_UID = "RARE";
inline constexpr std::string_view EPIC_UID = "EPIC";
inline constexpr std::string_view LEGENDARY_UID = "LEGENDARY";

Rarity GetRarityFromEquipmentType(std::string_view tag);
/// Nothing for a tag that tells none.
std::optional<Rarity> GetRarityFromId(std::string_view tag);
Rarity GetRarityFromUid(std::string_view uid);
/// Throws an engine::EngineException for one without a tag.
std::string_view GetEquipmentTypeFromRarity(Rarity rarity);

}  // namespace RarityUtils

/// A tag: what sort of thing it is, how rare, and others.
struct EquipmentType : KestrowLib::BackendRecord<EquipmentType> {
    std::string Id, Color;
    bool Hidden = false;

    static void Describe(ClassBuilder<EquipmentType>& type);
};

/// Texts in the player's language.
struct ItemTranslated : KestrowLib::BackendRecord<ItemTranslated> {
    std::string ShortDescription;  ///< the name
    std::string Description;       ///< how to get it
    bool EmptyTranslationFields = false;

    static void Describe(ClassBuilder<ItemTranslated>& type);
};

/// Which of an item's prices one is.
struct CurrencyPricesId : KestrowLib::BackendRecord<CurrencyPricesId> {
    std::int32_t IdCurrencyType = 0, PriceOption = 0, IdItem = 0;

    static void Describe(ClassBuilder<CurrencyPricesId>& type);
};

struct ItemCurrencyPrice : KestrowLib::BackendRecord<ItemCurrencyPrice> {
    CurrencyPricesId Id;
    std::int32_t Price = 0;
    std::string CurrencyType;  ///< its name on the wire

    static void Describe(ClassBuilder<ItemCurrencyPrice>& type);
};

/// The item that another one is made of. Players own as many parts as their inventory has entries of it.
struct ItemPart : KestrowLib::BackendRecord<ItemPart> {
    std::int32_t Id = 0;

    static void Describe(ClassBuilder<ItemPart>& type);
};

/// Whatever names an item.
struct IItemReference : virtual engine::Tracked {
    std::int32_t Id = -1;
};

struct Item : KestrowLib::BackendRecord<Item>, IItemReference {
    std::shared_ptr<const GraphicResource> StoreGraphic;
    bool IsEquipable = false;
    std::int32_t MaxUses = -1;
    ItemTranslated Translated;
    std::vector<ItemCurrencyPrice> ItemCurrencyPrices;
    std::vector<Benefit> Benefits;
    std::vector<EquipmentType> EquipmentTypes;
    std::shared_ptr<const Models::ItemPart> ItemPart;  ///< none when it isn't made of parts
    std::int32_t RequiredAmountOfParts = 0;

    /// One of its tags contains this text.
    bool HasEquipmentType(std::string_view text) const;
    /// By the first tag that tells one.
    Rarity GetRarity() const;

    static void Describe(ClassBuilder<Item>& type);
};

/// An item as the inventory shows it. Everybody shares the same object.
struct ItemViewModel : IItemReference {
    std::optional<std::int32_t> IdItemPart;
    Models::Rarity Rarity = Models::Rarity::Normal;
    std::string Name, RemoteImagePath;
    std::string UnlockCondition;  ///< a text, or the key of one
    std::int32_t RequiredParts = 0;

    bool IsLocked = true;  ///< the player doesn't own it yet
    std::int32_t OwnedParts = 0;
    bool IsEquipped = false;                  ///< the one in use of its collection
    std::optional<std::int64_t> InventoryId;  ///< the player's own entry, once it is known

    React::Event<> OnGranted;  ///< the player got it, or a part of it
};

/// An entry in use, and what for.
struct Equipped : KestrowLib::BackendRecord<Equipped> {
    std::string Id;
    std::vector<EquipmentType> EquipmentTypes;

    static void Describe(ClassBuilder<Equipped>& type);
};

/// An entry of a player's inventory.
struct InventoryItem : KestrowLib::BackendRecord<InventoryItem> {
    std::int64_t Id = -1;  ///< of the entry
    std::shared_ptr<const Models::Item> Item;
    bool BeingUsed = false;

    // Carried as they came: nothing, or a number.
    std::int32_t Order = 0;
    std::int64_t BuyDate = 0;
    engine::Value UsedDate, DurationDate, RemainingGames, RemainingUses, RemainingTime;
    bool CanBeUsed = false;
    std::shared_ptr<const Models::Equipped> Equipped;

    static void Describe(ClassBuilder<InventoryItem>& type);
};

/// The answer when an entry is put away.
struct UnUseResult : KestrowLib::BackendRecord<UnUseResult> {
    std::string Result;

    static void Describe(ClassBuilder<UnUseResult>& type);
};

}  // namespace Kestrow::SDK::ApiRest::Common::Models

#include "client/features/goods/records/item.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"

namespace Kestrow::SDK::ApiRest::Common::Models {
namespace {

struct RarityNames {
    Rarity rarity;
    const char* name;
    std::string_view tag, uid;
};
constexpr RarityNames Rarities[] = {
    {Rarity::Normal, "Normal", RarityUtils::NORMAL_RARITY, RarityUtils::COMMON_UID},
    {Rarity::Rare, "Rare", RarityUtils::RARE_RARITY, RarityUtils::RARE_UID},
    {Rarity::Epic, "Epic", RarityUtils::EPIC_RARITY, RarityUtils::EPIC_UID},
    {Rarity::Legendary, "Legendary", RarityUtils::LEGENDARY_RARITY, RarityUtils::LEGENDARY_UID},
};

Rarity FindRarity(std::string_view RarityNames::*name, std::string_view text) {
    for (const RarityNames& rarity : Rarities)
        if (rarity.*name == text) return rarity.rarity;
    return Rarity::None;
}

}  // namespace

std::vector<engine::EnumValue> EnumNames(Rarity*) {
    std::vector<engine::EnumValue> names{{"None", int(Rarity::None)}};
    for (const RarityNames& rarity : Rarities) names.push_back({rarity.name, int(rarity.rarity)});
    return names;
}

std::vector<engine::EnumValue> EnumNames(CollectionType*) { return {{"Pawns", 0}, {"Avatars", 1}, {"Dice", 2}}; }

Rarity RarityUtils::GetRarityFromEquipmentType(std::string_view tag) { return FindRarity(&RarityNames::tag, tag); }
std::optional<Rarity> RarityUtils::GetRarityFromId(std::string_view tag) {
    const Rarity rarity = GetRarityFromEquipmentType(tag);
    return rarity == Rarity::None ? std::nullopt : std::optional(rarity);
}
Rarity RarityUtils::GetRarityFromUid(std::string_view uid) { return FindRarity(&RarityNames::uid, uid); }

std::string_view RarityUtils::GetEquipmentTypeFromRarity(Rarity rarity) {
    for (const RarityNames& known : Rarities)
        if (known.rarity == rarity) return known.tag;
    const std::string name = rarity == Rarity::None ? "None" : std::to_string(int(rarity));
    throw engine::EngineException("Make sure " + name + " is registered in the admin as an Rarity");
}

bool Item::HasEquipmentType(std::string_view text) const {
    return std::any_of(EquipmentTypes.begin(), EquipmentTypes.end(), [text](const EquipmentType& type) {
        return !type.Id.empty() && type.Id.find(text) != std::string::npos;
    });
}

Rarity Item::GetRarity() const {
    for (const EquipmentType& type : EquipmentTypes)
        if (const auto rarity = RarityUtils::GetRarityFromId(type.Id)) return *rarity;
    return Rarity::None;
}

void GraphicResource::Describe(ClassBuilder<GraphicResource>& type) {
    BackendKeys(type)
        .Field("id", &GraphicResource::Id)
        .Field("name", &GraphicResource::Name)
        .Field("path", &GraphicResource::Path)
        .Field("triggerTime", &GraphicResource::TriggerTime)
        .Field("duration", &GraphicResource::Duration)
        .Field("animation", &GraphicResource::Animation);
}

void Benefit::Describe(ClassBuilder<Benefit>& type) {
    BackendKeys(type)
        .Field("id", &Benefit::Id)
        .Field("description", &Benefit::Description)
        .Field("type", &Benefit::Type)
        .Field("showOnClient", &Benefit::ShowOnClient)
        .Field("fireWhen", &Benefit::FireWhen)
        .Field("value", &Benefit::Value)
        .Field("item", &Benefit::Item)
        .Field("amount", &Benefit::amount_)
        .Field("translation", &Benefit::Translation)
        .Field("graphic", &Benefit::Graphic);
}

void OpenedChest::Describe(ClassBuilder<OpenedChest>& type) {
    BackendKeys(type).Field("benefits", &OpenedChest::Benefits);
}

void EquipmentType::Describe(ClassBuilder<EquipmentType>& type) {
    BackendKeys(type)
        .Field("id", &EquipmentType::Id)
        .Field("color", &EquipmentType::Color)
        .Field("hidden", &EquipmentType::Hidden);
}

void ItemTranslated::Describe(ClassBuilder<ItemTranslated>& type) {
    BackendKeys(type)
        .Field("shortDescription", &ItemTranslated::ShortDescription)
        .Field("description", &ItemTranslated::Description)
        .Field("emptyTranslationFields", &ItemTranslated::EmptyTranslationFields);
}

void CurrencyPricesId::Describe(ClassBuilder<CurrencyPricesId>& type) {
    BackendKeys(type)
        .Field("idCurrencyType", &CurrencyPricesId::IdCurrencyType)
        .Field("priceOption", &CurrencyPricesId::PriceOption)
        .Field("idItem", &CurrencyPricesId::IdItem);
}

void ItemCurrencyPrice::Describe(ClassBuilder<ItemCurrencyPrice>& type) {
    BackendKeys(type)
        .Field("id", &ItemCurrencyPrice::Id)
        .Field("price", &ItemCurrencyPrice::Price)
        .Field("currencyType", &ItemCurrencyPrice::CurrencyType);
}

void Item::Describe(ClassBuilder<Item>& type) {
    BackendKeys(type)
        .Field("id", &Item::Id)
        .Field("storeGraphic", &Item::StoreGraphic)
        .Field("equipable", &Item::IsEquipable)
        .Field("maxUses", &Item::MaxUses)
        .Field("translated", &Item::Translated)
        .Field("itemCurrencyPrices", &Item::ItemCurrencyPrices)
        .Field("benefits", &Item::Benefits)
        .Field("equipmentTypes", &Item::EquipmentTypes)
        .Field("itemPart", &Item::ItemPart)
        .Field("requiredAmountOfParts", &Item::RequiredAmountOfParts);
}

void Equipped::Describe(ClassBuilder<Equipped>& type) {
    BackendKeys(type).Field("id", &Equipped::Id).Field("equipmentTypes", &Equipped::EquipmentTypes);
}

void InventoryItem::Describe(ClassBuilder<InventoryItem>& type) {
    BackendKeys(type)
        .Field("id", &InventoryItem::Id)
        .Field("equipped", &InventoryItem::Equipped)
        .Field("item", &InventoryItem::Item)
        .Field("order", &InventoryItem::Order)
        .Field("buyDate", &InventoryItem::BuyDate)
        .Field("usedDate", &InventoryItem::UsedDate)
        .Field("beingUsed", &InventoryItem::BeingUsed)
        .Field("durationDate", &InventoryItem::DurationDate)
        .Field("remainingGames", &InventoryItem::RemainingGames)
        .Field("remainingUses", &InventoryItem::RemainingUses)
        .Field("remainingTime", &InventoryItem::RemainingTime)
        .Field("canBeUsed", &InventoryItem::CanBeUsed);
}

void ItemPart::Describe(ClassBuilder<ItemPart>& type) { BackendKeys(type).Field("id", &ItemPart::Id); }

void UnUseResult::Describe(ClassBuilder<UnUseResult>& type) { BackendKeys(type).Field("result", &UnUseResult::Result); }

}  // namespace Kestrow::SDK::ApiRest::Common::Models

#include "client/features/goods/records/collections.h"

#include <stdexcept>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/extensions/misc_ext.h"

namespace Kestrow::SDK::ApiRest::Common::Models {
namespace {

using KestrowLib::Extensions::MiscExt::Fmt;

/// The lists under their keys, with a line for each thing in them.
template <class Lists, class Write>
std::string DumpLists(const Lists& lists, const Write& write) {
    std::string dump;
    for (const auto& [key, things] : lists) {
        dump += "-- " + key + ":\n";
        for (const auto& thing : things) dump += write(thing);
    }
    return dump;
}

}  // namespace

std::string StoreCollections::ToString() const {
    std::string dump = "- Collections:\n";
    for (const Collection& collection : Collections) dump += Fmt("-- {0} | {1}\n", collection.Id, collection.Uid);
    return dump + "- ItemsByCollection:\n" + DumpLists(ItemsByCollection, [](const auto& item) {
               return Fmt("--- {0} | {1}\n", item->Id, item->Translated.ShortDescription);
           });
}

std::string InventoryCollections::ToString() const {
    std::string dump = "- EquipmentTypeInventoryOrders:\n";
    for (const auto& order : EquipmentTypeInventoryOrders)
        dump += Fmt("-- {0} | {1}\n", order.Id, order.Translated.ShortDescription);
    return dump + "- InventoryByEquipmentTypeOrder:\n" +
           DumpLists(InventoryByEquipmentTypeOrder, [](const auto& entry) {
               return Fmt("--- {0} | {1}\n", entry.Id, entry.Item ? entry.Item->Translated.ShortDescription : "");
           });
}

void Collection::Describe(ClassBuilder<Collection>& type) {
    BackendKeys(type)
        .Field("id", &Collection::Id)
        .Field("uid", &Collection::Uid)
        .Field("color", &Collection::Color)
        .Field("active", &Collection::Active)
        .Field("availableForUser", &Collection::AvailableForUser)
        .Field("translated", &Collection::Translated);
}

void StoreCollections::Describe(ClassBuilder<StoreCollections>& type) {
    BackendKeys(type)
        .Field("collections", &StoreCollections::Collections)
        .Field("itemsByCollection", &StoreCollections::ItemsByCollection);
}

void EquipmentTypeInventoryOrder::Describe(ClassBuilder<EquipmentTypeInventoryOrder>& type) {
    using Self = EquipmentTypeInventoryOrder;
    BackendKeys(type)
        .Field("id", &Self::Id)
        .Field("equipmentType", &Self::EquipmentType)
        .Field("order", &Self::Order)
        .Field("translated", &Self::Translated);
}

void InventoryCollections::Describe(ClassBuilder<InventoryCollections>& type) {
    BackendKeys(type)
        .Field("equipmentTypeInventoryOrders", &InventoryCollections::EquipmentTypeInventoryOrders)
        .Field("inventoryByEquipmentTypeOrder", &InventoryCollections::InventoryByEquipmentTypeOrder);
}

}  // namespace Kestrow::SDK::ApiRest::Common::Models

namespace Kestrow::SDK::Services::Feature::Items::Common {
namespace {

using Models::CollectionType;

std::optional<CollectionType> FindCollectionType(std::string_view name) {
    constexpr std::pair<std::string_view, CollectionType> names[] = {
        {"Pawn Types", CollectionType::Pawns},
        {"pawntype", CollectionType::Pawns},
        {"Player Avatars", CollectionType::Avatars},
        {"avatar", CollectionType::Avatars},
        {"Dice", CollectionType::Dice},
        {"zuruvev.dicetype", CollectionType::Dice},
    };
    for (const auto& [known, type] : names)
        if (known == name) return type;
    return {};
}

void LogSkipped(std::string_view group, const char* reason) {
    Diagnostics::CoreLogger::Inventory().Warning()("The group {0} is left out: {1}", group, reason);
}

void AddTab(CollectionsFilters::Tabs& tabs, std::int32_t id, const std::string& name,
            const CollectionsFilters::Names& names) {
    if (!names.contains(name)) return;
    const auto type = FindCollectionType(name);
    if (!type) return LogSkipped(name, "no tab shows it");
    for (const auto& tab : tabs)
        if (tab.second == *type) return LogSkipped(name, "its tab has another one");
    tabs.emplace_back(id, *type);
}

template <class Lists>
auto Filter(const CollectionsFilters::Tabs& tabs, const Lists& lists) {
    std::map<CollectionType, typename Lists::mapped_type> filtered;
    for (const auto& [id, type] : tabs) {
        const auto list = lists.find(std::to_string(id));
        if (list == lists.end())
            LogSkipped(std::to_string(id), "it has no list");
        else
            filtered.emplace(type, list->second);
    }
    return filtered;
}

}  // namespace

CollectionsFilters::Tabs CollectionsFilters::MapStoreCollectionIdToUid(const Models::StoreCollections& collections,
                                                                       const Names& uids) {
    Tabs tabs;
    for (const auto& collection : collections.Collections) AddTab(tabs, collection.Id, collection.Uid, uids);
    return tabs;
}

CollectionsFilters::Tabs CollectionsFilters::MapInventoryCollectionIdToUid(
    const Models::InventoryCollections& collections, const Names& equipmentTypes) {
    Tabs tabs;
    for (const auto& order : collections.EquipmentTypeInventoryOrders)
        AddTab(tabs, order.Id, order.EquipmentType.Id, equipmentTypes);
    return tabs;
}

decltype(StoreAndInventoryItemsData::FilteredStoreItems) CollectionsFilters::FilterStoreCollectionsByCollectionType(
    const Models::StoreCollections& collections, const Names& uids) {
    return Filter(MapStoreCollectionIdToUid(collections, uids), collections.ItemsByCollection);
}

decltype(StoreAndInventoryItemsData::FilteredInventoryItems)
CollectionsFilters::FilterInventoryCollectionsByCollectionType(const Models::InventoryCollections& collections,
                                                               const Names& equipmentTypes) {
    return Filter(MapInventoryCollectionIdToUid(collections, equipmentTypes),
                  collections.InventoryByEquipmentTypeOrder);
}

CollectionType CollectionsFilters::ConvertUidToCollectionType(std::string_view collectionUid) {
    if (const auto type = FindCollectionType(collectionUid)) return *type;
    throw std::out_of_range("collectionUid");
}

}  // namespace Kestrow::SDK::Services::Feature::Items::Common

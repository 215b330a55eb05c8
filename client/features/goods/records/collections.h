#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "client/features/goods/records/item.h"

// How the backend groups what there is, and what a player has of it.

namespace Kestrow::SDK::ApiRest::Common::Models {

/// Two lists that belong together: one names the groups, the other holds what is in them, by their ids as texts.
template <class Self>
struct Grouping : KestrowLib::BackendRecord<Self> {
    /// The backend sent both, be they empty.
    bool IsComplete = true;

    void FromHash(const engine::Table& data, bool dataOnly = false) override {
        KestrowLib::BackendRecord<Self>::FromHash(data, dataOnly);
        IsComplete = KestrowLib::HasAllKeysOf(*this, data);
    }
};

/// What the store offers together.
struct Collection : KestrowLib::BackendRecord<Collection> {
    std::int32_t Id = 0;
    std::string Uid;  ///< its name: "Pawn Types"
    std::string Color;
    bool Active = false, AvailableForUser = false;
    ItemTranslated Translated;

    static void Describe(ClassBuilder<Collection>& type);
};

struct StoreCollections : Grouping<StoreCollections> {
    std::vector<Collection> Collections;
    std::map<std::string, std::vector<std::shared_ptr<const Item>>> ItemsByCollection;

    /// A line for each group and each item.
    std::string ToString() const;
    static void Describe(ClassBuilder<StoreCollections>& type);
};

/// What lies together in the inventory.
struct EquipmentTypeInventoryOrder : KestrowLib::BackendRecord<EquipmentTypeInventoryOrder> {
    std::int32_t Id = 0;
    Models::EquipmentType EquipmentType;  ///< its id names the group: "pawntype"
    std::int32_t Order = 0;
    ItemTranslated Translated;

    static void Describe(ClassBuilder<EquipmentTypeInventoryOrder>& type);
};

struct InventoryCollections : Grouping<InventoryCollections> {
    std::vector<EquipmentTypeInventoryOrder> EquipmentTypeInventoryOrders;
    std::map<std::string, std::vector<InventoryItem>> InventoryByEquipmentTypeOrder;

    std::string ToString() const;
    static void Describe(ClassBuilder<InventoryCollections>& type);
};

}  // namespace Kestrow::SDK::ApiRest::Common::Models

namespace Kestrow::SDK::Services::Feature::Items {

namespace Models = ApiRest::Common::Models;

/// What there is, and what the player has of it, by the tabs that show them.
struct StoreAndInventoryItemsData {
    std::map<Models::CollectionType, std::vector<Models::InventoryItem>> FilteredInventoryItems;
    std::map<Models::CollectionType, std::vector<std::shared_ptr<const Models::Item>>> FilteredStoreItems;
};

/// Picks the groups with these names. One that can't be used is left out, with a line in the log: a name that no tab
/// has, a second group for a tab, a group without its list.
namespace Common::CollectionsFilters {

using Names = std::set<std::string>;
using Tabs = std::vector<std::pair<std::int32_t, Models::CollectionType>>;  ///< by the groups' ids

decltype(StoreAndInventoryItemsData::FilteredStoreItems) FilterStoreCollectionsByCollectionType(
    const Models::StoreCollections& collections, const Names& uids);
decltype(StoreAndInventoryItemsData::FilteredInventoryItems) FilterInventoryCollectionsByCollectionType(
    const Models::InventoryCollections& collections, const Names& equipmentTypes);

Tabs MapStoreCollectionIdToUid(const Models::StoreCollections& collections, const Names& uids);
Tabs MapInventoryCollectionIdToUid(const Models::InventoryCollections& collections, const Names& equipmentTypes);

/// By the name of a group of either sort. Throws a std::out_of_range for any other text.
Models::CollectionType ConvertUidToCollectionType(std::string_view collectionUid);

}  // namespace Common::CollectionsFilters
}  // namespace Kestrow::SDK::Services::Feature::Items

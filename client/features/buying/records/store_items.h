#pragma once

#include "client/features/goods/records/older_item.h"

// What the store sells for the game's own money, as the older calls of the backend tell it.

namespace KestrowLib::Model::Store {

/// The items of each collection.
struct StoreCollectionItems : ServerObjectWrapper<StoreCollectionItems> {
    /// By the collection's number; none for one that isn't there.
    std::vector<EquipmentItem> GetItems(const std::string& collectionKey) const {
        return EquipmentItem::CreateFromArray(source_.GetCollection(collectionKey));
    }
    void UpdateObject(const ServerObject& source) { source_ = source; }

private:
    ServerObject source_;
};

struct StoreItemsCollection : ServerObjectWrapper<StoreItemsCollection> {
    std::vector<StoreCollection> Collections;
    std::optional<StoreCollectionItems> CollectionItems;

    void UpdateObject(const ServerObject& source) {
        source.Read("collections", Collections);
        source.Read("itemsByCollection", CollectionItems);
        for (StoreCollection& collection : Collections)
            collection.CollectionItems = CollectionItems ? CollectionItems->GetItems(std::to_string(collection.Id))
                                                         : std::vector<EquipmentItem>();
    }
};

}  // namespace KestrowLib::Model::Store

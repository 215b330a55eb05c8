#include "client/features/goods/inventory/item_suppliers.h"

namespace Kestrow::SDK::Services::Feature::Items {

engine::Task<Store::IItemSupplier::ItemPtr> Store::ItemSupplier::GetItemById(ItemReference item) {
    if (const auto known = itemsCache_.find(item); known != itemsCache_.end()) co_return known->second;
    const FindItemByIdQueryParams query{item, {true, true, true, true, true}};
    Models::Item found = co_await findItem_->SendAsync(query);
    co_return itemsCache_[item] = std::make_shared<const Models::Item>(std::move(found));
}

void Store::ItemSupplier::RegisterItems(const std::vector<ItemPtr>& items) {
    for (const ItemPtr& item : items) itemsCache_.emplace(item, item);
}

engine::Task<std::shared_ptr<const Models::StoreCollections>> Store::StoreCollectionsSupplier::Load() {
    const auto collections = std::make_shared<Models::StoreCollections>();
    *collections = co_await request_->SendAsync();
    items_->Clear();
    for (const auto& [id, items] : collections->ItemsByCollection) items_->RegisterItems(items);
    co_return collections;
}

void InventoryItemsSupplier::Describe(engine::ClassBuilder<InventoryItemsSupplier>& type) {
    type.Inject(&InventoryItemsSupplier::findEntries_);
}

engine::Task<InventoryEntries> InventoryItemsSupplier::GetItemsById(ItemReference item) {
    if (const auto known = itemsCache_.find(item); known != itemsCache_.end()) co_return known->second;
    const int player = players_;
    const InventoryEntries entries = co_await findEntries_->SendAsync(item);
    if (player == players_) itemsCache_[item] = entries;
    co_return entries;
}

void InventoryItemsSupplier::RegisterItems(const InventoryEntries& entries) {
    for (const auto& entry : entries)
        if (entry.Item) itemsCache_[entry.Item].push_back(entry);
}

void InventoryItemsSupplier::Clear() {
    itemsCache_.clear();
    ++players_;
}

void InventoryCollectionsSupplier::Describe(engine::ClassBuilder<InventoryCollectionsSupplier>& type) {
    type.Inject(&InventoryCollectionsSupplier::request_).Inject(&InventoryCollectionsSupplier::entries_);
}

engine::Task<std::shared_ptr<const Models::InventoryCollections>> InventoryCollectionsSupplier::Load() {
    const auto collections = std::make_shared<Models::InventoryCollections>();
    *collections = co_await request_->SendAsync();
    for (const auto& [id, entries] : collections->InventoryByEquipmentTypeOrder) entries_->RegisterItems(entries);
    co_return collections;
}

}  // namespace Kestrow::SDK::Services::Feature::Items

namespace Kestrow::SDK::Services::Feature::Items::Store {

void ItemSupplier::Describe(engine::ClassBuilder<ItemSupplier>& type) { type.Inject(&ItemSupplier::findItem_); }

void StoreCollectionsSupplier::Describe(engine::ClassBuilder<StoreCollectionsSupplier>& type) {
    type.Inject(&StoreCollectionsSupplier::request_).Inject(&StoreCollectionsSupplier::items_);
}

}  // namespace Kestrow::SDK::Services::Feature::Items::Store

#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "client/base/core/ioc/service_bridge.h"
#include "client/features/goods/inventory/item_requests.h"

// The catalogue and the player's inventory, asked for once and then kept. What failed is asked for again.

namespace Kestrow::SDK::Services::Feature::Items {

/// All groups of one sort:
///   const auto collections = co_await storeCollections_->GetCollections();
template <class T>
class ICollectionsSupplier : public KestrowLib::IOC::IService {
public:
    virtual engine::Task<std::shared_ptr<const T>> GetCollections() = 0;
    /// The collections aren't true any more: the next one to ask gets new ones.
    virtual void Forget() = 0;
};

/// Everybody who asks while they are on their way waits for the same answer.
template <class Interface, class T>
class CollectionsSupplier : public Interface {
public:
    engine::Task<std::shared_ptr<const T>> GetCollections() override {
        const bool isNeeded = !load_ || (load_->IsDone() && load_->Status() != engine::TaskStatus::Succeeded);
        if (isNeeded) {
            load_ = Load();
            load_->Error();  // it matters to those who wait alone
        }
        return *load_;
    }
    void Forget() override { load_.reset(); }

protected:
    virtual engine::Task<std::shared_ptr<const T>> Load() = 0;

private:
    std::optional<engine::Task<std::shared_ptr<const T>>> load_;
};

}  // namespace Kestrow::SDK::Services::Feature::Items

namespace Kestrow::SDK::Services::Feature::Items::Store {

using KestrowLib::IOC::ServiceBridge;

/// Whole items, with their pictures and texts, for whoever only has the name of one. Items are kept for the object that
/// they were asked for by.
class IItemSupplier : public KestrowLib::IOC::IService {
public:
    using ItemPtr = std::shared_ptr<const Models::Item>;

    virtual engine::Task<ItemPtr> GetItemById(ItemReference item) = 0;
    /// Items that are found by their references from now on.
    virtual void RegisterItems(const std::vector<ItemPtr>& items) = 0;
    /// A new catalogue has come, with references of its own.
    virtual void Clear() = 0;
};

class ItemSupplier : public IItemSupplier {
public:
    static void Describe(engine::ClassBuilder<ItemSupplier>& type);

    engine::Task<ItemPtr> GetItemById(ItemReference item) override;
    void RegisterItems(const std::vector<ItemPtr>& items) override;
    void Clear() override { itemsCache_.clear(); }

private:
    ServiceBridge<IFindItemByIdRequest> findItem_;
    std::map<ItemReference, ItemPtr> itemsCache_;
};

class IStoreCollectionsSupplier : public ICollectionsSupplier<Models::StoreCollections> {};

class StoreCollectionsSupplier : public CollectionsSupplier<IStoreCollectionsSupplier, Models::StoreCollections> {
public:
    static void Describe(engine::ClassBuilder<StoreCollectionsSupplier>& type);

protected:
    engine::Task<std::shared_ptr<const Models::StoreCollections>> Load() override;

private:
    ServiceBridge<IGetStoreCollectionsRequest> request_;
    ServiceBridge<IItemSupplier> items_;
};

}  // namespace Kestrow::SDK::Services::Feature::Items::Store

namespace Kestrow::SDK::Services::Feature::Items {

using KestrowLib::IOC::ServiceBridge;

/// The player's entries of single items, kept in the same way.
class IInventoryItemsSupplier : public KestrowLib::IOC::IService {
public:
    virtual engine::Task<InventoryEntries> GetItemsById(ItemReference item) = 0;
    /// Each is added to those of its item.
    virtual void RegisterItems(const InventoryEntries& entries) = 0;
    /// The player has got or lost some.
    virtual void ClearItem(ItemReference item) = 0;
    /// Somebody else plays.
    virtual void Clear() = 0;
};

class InventoryItemsSupplier : public IInventoryItemsSupplier {
public:
    static void Describe(engine::ClassBuilder<InventoryItemsSupplier>& type);

    engine::Task<InventoryEntries> GetItemsById(ItemReference item) override;
    void RegisterItems(const InventoryEntries& entries) override;
    void ClearItem(ItemReference item) override { itemsCache_.erase(item); }
    void Clear() override;

private:
    ServiceBridge<Inventory::IFindItemsInInventoryByIdRequest> findEntries_;
    std::map<ItemReference, InventoryEntries> itemsCache_;
    int players_ = 0;  ///< answers for an earlier one are not kept
};

class IInventoryCollectionsSupplier : public ICollectionsSupplier<Models::InventoryCollections> {};

class InventoryCollectionsSupplier
    : public CollectionsSupplier<IInventoryCollectionsSupplier, Models::InventoryCollections> {
public:
    static void Describe(engine::ClassBuilder<InventoryCollectionsSupplier>& type);

protected:
    engine::Task<std::shared_ptr<const Models::InventoryCollections>> Load() override;

private:
    ServiceBridge<Inventory::IGetInventoryCollectionsRequest> request_;
    ServiceBridge<IInventoryItemsSupplier> entries_;
};

}  // namespace Kestrow::SDK::Services::Feature::Items

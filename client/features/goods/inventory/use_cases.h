#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/features/goods/inventory/item_suppliers.h"

// What turns the catalogue and the player's inventory into what the inventory shows, and acts on it. Some items are
// made of parts: who has enough of them lets the backend make the item, which it then adds to the inventory.

namespace Kestrow::SDK::Services::Feature::Items::Inventory {

using Models::CollectionType;
using Models::ItemViewModel;
using ItemViewModelPtr = std::shared_ptr<ItemViewModel>;
using ItemViewModels = std::map<CollectionType, std::vector<ItemViewModelPtr>>;

/// Which items the player doesn't own, by their ids.
class IMapItemsLockedStatusUseCase : public KestrowLib::IOC::IService {
public:
    virtual std::map<std::int32_t, bool> Execute(const StoreAndInventoryItemsData& data) = 0;
};
class MapItemsLockedStatusUseCase : public IMapItemsLockedStatusUseCase {
public:
    std::map<std::int32_t, bool> Execute(const StoreAndInventoryItemsData& data) override;
};

/// Has the backend make an item of its parts. Nobody asks for that, so the player is shown what they have got, once
/// they are in the lobby.
class IMakeItemUseCase : public KestrowLib::IOC::IService {
public:
    /// False when the item isn't there afterwards. Fails as long as nobody knows.
    virtual engine::Task<bool> Execute(ItemViewModelPtr model) = 0;
    /// The player has it: who couldn't hear so when it was made is shown it now.
    virtual void OnOwned(const ItemViewModel& model) = 0;
};
class MakeItemUseCase : public IMakeItemUseCase {
public:
    static void Describe(engine::ClassBuilder<MakeItemUseCase>& type);

    engine::Task<bool> Execute(ItemViewModelPtr model) override;
    void OnOwned(const ItemViewModel& model) override;

private:
    ServiceBridge<Store::IBuyItemRequest> buyItem_;
    ServiceBridge<IFindItemsInInventoryByIdRequest> findEntries_;
    std::map<std::string, std::weak_ptr<const Models::Benefit>> waiting_;  ///< as long as the queue has them
};

/// An entry for each item of the catalogue. Items whose parts are complete are made on the way.
class IMapItemsToViewsUseCase : public KestrowLib::IOC::IService {
public:
    virtual engine::Task<ItemViewModels> Execute(StoreAndInventoryItemsData data) = 0;
};
class MapItemsToViewsUseCase : public IMapItemsToViewsUseCase {
public:
    static void Describe(engine::ClassBuilder<MapItemsToViewsUseCase>& type);

    engine::Task<ItemViewModels> Execute(StoreAndInventoryItemsData data) override;

private:
    engine::Task<> CompleteItems(std::vector<ItemViewModelPtr> models);

    ServiceBridge<IMapItemsLockedStatusUseCase> lockedStatus_;
    ServiceBridge<ICountItemsInInventoryRequest> countItems_;
    ServiceBridge<IMakeItemUseCase> makeItem_;
};

/// Puts an item of the player's into use. False when there is none, or the backend doesn't do it.
class IEquipInventoryItemUseCase : public KestrowLib::IOC::IService {
public:
    virtual engine::Task<bool> Execute(ItemViewModelPtr model) = 0;
};
class EquipInventoryItemUseCase : public IEquipInventoryItemUseCase {
public:
    static void Describe(engine::ClassBuilder<EquipInventoryItemUseCase>& type);

    engine::Task<bool> Execute(ItemViewModelPtr model) override;

private:
    ServiceBridge<IInventoryItemsSupplier> entries_;
    ServiceBridge<IEquipInventoryItemRequest> equip_;
};

/// After the player has got a part of a locked item: counts them anew, and has the item made when they are complete.
class IRefreshItemUseCase : public KestrowLib::IOC::IService {
public:
    virtual engine::Task<> Execute(ItemViewModelPtr model) = 0;
};
class RefreshItemUseCase : public IRefreshItemUseCase {
public:
    static void Describe(engine::ClassBuilder<RefreshItemUseCase>& type);

    engine::Task<> Execute(ItemViewModelPtr model) override;

private:
    ServiceBridge<ICountItemsInInventoryRequest> countItems_;
    ServiceBridge<IMakeItemUseCase> makeItem_;
};

}  // namespace Kestrow::SDK::Services::Feature::Items::Inventory

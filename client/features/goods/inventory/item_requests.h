#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/ioc/active_container.h"
#include "client/features/goods/records/collections.h"
#include "client/servers/net/rest/i_server_request.h"
#include "client/servers/net/rest/server_request.h"

// What the backend can be asked of items and of the player's inventory, each as a service:
//   const auto entries = co_await equip_->SendAsync(entry);
// A call fails with a RestResponseException, which can tell "not found" and "too little money".

namespace Kestrow::SDK::Services::Feature::Items {

/// Whoever asks for an item by something that names it.
using ItemReference = std::shared_ptr<const Models::IItemReference>;
using InventoryEntries = std::vector<Models::InventoryItem>;

/// Base of the requests of the catalogue and of the inventory.
template <class Interface, class TResponse>
class ItemsRequest : public Interface, public KestrowLib::ServerRequest<TResponse> {
public:
    ItemsRequest()
        : KestrowLib::ServerRequest<TResponse>(
              KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IRestClientService>(),
              KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IServerResponseHandler>()) {}
    void CancelAllPending() override { KestrowLib::ServerRequest<TResponse>::CancelAllPending(); }
};

}  // namespace Kestrow::SDK::Services::Feature::Items

namespace Kestrow::SDK::Services::Feature::Items::Store {

using KestrowLib::IServerRequest;

struct BuyItemQueryParams {
    Items::ItemReference ItemReference;
    std::int32_t Quantity = 1;
    std::int32_t PriceOption = 1;
    bool BuyUsingItemParts = true;
};
class IBuyItemRequest : public IServerRequest<BuyItemQueryParams, InventoryEntries> {};
class BuyItemRequest : public ItemsRequest<IBuyItemRequest, InventoryEntries> {
public:
    engine::Task<InventoryEntries> SendAsync(BuyItemQueryParams query) override;
};

/// What an item is to be told with.
struct ItemDetails {
    bool HasBenefits = false, HasItemCurrencyPrice = false, HasCurrencyPack = false, HasStoreCollection = false,
         HasStoreGraphic = false;
};

struct FindItemByIdQueryParams {
    Items::ItemReference ItemReference;
    ItemDetails Details;
};
class IFindItemByIdRequest : public IServerRequest<FindItemByIdQueryParams, Models::Item> {};
class FindItemByIdRequest : public ItemsRequest<IFindItemByIdRequest, Models::Item> {
public:
    engine::Task<Models::Item> SendAsync(FindItemByIdQueryParams query) override;
};

struct FindMultipleItemsByIdQueryParams {
    std::vector<ItemReference> ItemReferences;
    ItemDetails Details;
};
class IFindMultipleItemsByIdRequest
    : public IServerRequest<FindMultipleItemsByIdQueryParams, std::vector<Models::Item>> {};
class FindMultipleItemsByIdRequest : public ItemsRequest<IFindMultipleItemsByIdRequest, std::vector<Models::Item>> {
public:
    engine::Task<std::vector<Models::Item>> SendAsync(FindMultipleItemsByIdQueryParams query) override;
};

class IGetStoreCollectionsRequest : public IServerRequest<void, Models::StoreCollections> {};
class GetStoreCollectionsRequest : public ItemsRequest<IGetStoreCollectionsRequest, Models::StoreCollections> {
public:
    engine::Task<Models::StoreCollections> SendAsync() override { return GetRequest("collections"); }
};

}  // namespace Kestrow::SDK::Services::Feature::Items::Store

namespace Kestrow::SDK::Services::Feature::Items::Inventory {

using KestrowLib::IServerRequest;

/// How many entries of each item the player has, by the items' ids as texts.
using ItemCounts = std::map<std::string, std::int32_t>;
class ICountItemsInInventoryRequest : public IServerRequest<std::vector<std::int32_t>, ItemCounts> {};
class CountItemsInInventoryRequest : public ItemsRequest<ICountItemsInInventoryRequest, ItemCounts> {
public:
    engine::Task<ItemCounts> SendAsync(std::vector<std::int32_t> idItems) override;
};

/// By the id of an entry, not of its item. Nothing when the backend didn't do it.
class IEquipInventoryItemRequest : public IServerRequest<std::int64_t, std::optional<InventoryEntries>> {};
class EquipInventoryItemRequest : public ItemsRequest<IEquipInventoryItemRequest, std::optional<InventoryEntries>> {
public:
    engine::Task<std::optional<InventoryEntries>> SendAsync(std::int64_t idEntry) override {
        return PostRequest("inventoryItems/inventory/" + std::to_string(idEntry) + "/equip");
    }
};

/// Puts an entry away, by its own id.
class IUnuseInventoryItemRequest : public IServerRequest<std::int64_t, Models::UnUseResult> {};
class UnuseInventoryItemRequest : public ItemsRequest<IUnuseInventoryItemRequest, Models::UnUseResult> {
public:
    engine::Task<Models::UnUseResult> SendAsync(std::int64_t idEntry) override {
        return PostRequest("inventoryItems/inventory/" + std::to_string(idEntry) + "/un-use");
    }
};

struct FindInventoryItemsByEquipmentTypeQueryParams {
    std::vector<std::string> EquipmentTypes;
    std::optional<bool> IgnoreVisibility;
};
class IFindItemsInInventoryByEquipmentTypeRequest
    : public IServerRequest<FindInventoryItemsByEquipmentTypeQueryParams, InventoryEntries> {};
class FindItemsInInventoryByEquipmentTypeRequest
    : public ItemsRequest<IFindItemsInInventoryByEquipmentTypeRequest, InventoryEntries> {
public:
    engine::Task<InventoryEntries> SendAsync(FindInventoryItemsByEquipmentTypeQueryParams query) override;
};

/// The player's entries of an item.
class IFindItemsInInventoryByIdRequest : public IServerRequest<ItemReference, InventoryEntries> {};
class FindItemsInInventoryByIdRequest : public ItemsRequest<IFindItemsInInventoryByIdRequest, InventoryEntries> {
public:
    engine::Task<InventoryEntries> SendAsync(ItemReference item) override {
        return GetRequest("inventoryItems/inventoryItem/" + std::to_string(item->Id));
    }
};

class IGetInventoryCollectionsRequest : public IServerRequest<void, Models::InventoryCollections> {};
class GetInventoryCollectionsRequest
    : public ItemsRequest<IGetInventoryCollectionsRequest, Models::InventoryCollections> {
public:
    engine::Task<Models::InventoryCollections> SendAsync() override { return GetRequest("inventoryItems/inventory"); }
};

}  // namespace Kestrow::SDK::Services::Feature::Items::Inventory

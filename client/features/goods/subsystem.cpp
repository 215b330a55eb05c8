#include "client/base/core/ioc/active_container.h"
#include "client/base/core/ioc/bucket.h"
#include "client/features/goods/inventory/inventory_loader.h"
#include "client/features/goods/views/inventory_item_view.h"
#include "client/features/goods/views/inventory_tabs.h"
#include "client/features/goods/wallet/generic_currencies.h"
#include "client/features/goods/wallet/user_wallet_service.h"
#include "client/subsystems.h"

namespace {

using namespace Kestrow::SDK::Services::Feature;
using KestrowLib::IOC::ActiveContainer;

void AddTypes(engine::TypeRegistry& types) {
    using namespace TandrelRudivirod::Presentation::Inventory;
    types.Add<InventoryItemView, InventoryViewsLoader, TabView, TabsSelection>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace Items;
    services.Add<Wallet::IUserWalletService, Wallet::UserWalletService>()
        .Add<KestrowLib::IGenericCurrencyManager, KestrowLib::GenericCurrencyManager>()
        .Add<Store::IBuyItemRequest, Store::BuyItemRequest>()
        .Add<Store::IFindItemByIdRequest, Store::FindItemByIdRequest>()
        .Add<Store::IFindMultipleItemsByIdRequest, Store::FindMultipleItemsByIdRequest>()
        .Add<Store::IGetStoreCollectionsRequest, Store::GetStoreCollectionsRequest>()
        .Add<Store::IItemSupplier, Store::ItemSupplier>()
        .Add<Store::IStoreCollectionsSupplier, Store::StoreCollectionsSupplier>()
        .Add<IInventoryItemsSupplier, InventoryItemsSupplier>()
        .Add<IInventoryCollectionsSupplier, InventoryCollectionsSupplier>()
        .Add<GameServer::IInventoryEventsSubscriberService, GameServer::InventoryEventsSubscriberService>();
    using namespace Inventory;
    services.Add<ICountItemsInInventoryRequest, CountItemsInInventoryRequest>()
        .Add<IEquipInventoryItemRequest, EquipInventoryItemRequest>()
        .Add<IUnuseInventoryItemRequest, UnuseInventoryItemRequest>()
        .Add<IFindItemsInInventoryByEquipmentTypeRequest, FindItemsInInventoryByEquipmentTypeRequest>()
        .Add<IFindItemsInInventoryByIdRequest, FindItemsInInventoryByIdRequest>()
        .Add<IGetInventoryCollectionsRequest, GetInventoryCollectionsRequest>()
        .Add<IMapItemsLockedStatusUseCase, MapItemsLockedStatusUseCase>()
        .Add<IMakeItemUseCase, MakeItemUseCase>()
        .Add<IMapItemsToViewsUseCase, MapItemsToViewsUseCase>()
        .Add<IEquipInventoryItemUseCase, EquipInventoryItemUseCase>()
        .Add<IRefreshItemUseCase, RefreshItemUseCase>()
        .Add<IInventoryLoader, InventoryLoader>();
}

/// They follow what the player gets, on whatever screen.
void StartServices() {
    ActiveContainer::Resolve<Items::GameServer::IInventoryEventsSubscriberService>({}, false);
    ActiveContainer::Resolve<Items::Inventory::IInventoryLoader>({}, false);
    ActiveContainer::Resolve<KestrowLib::IGenericCurrencyManager>({}, false);
}

}  // namespace

const Subsystem Subsystems::Goods{.addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};

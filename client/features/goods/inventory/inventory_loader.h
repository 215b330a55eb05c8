#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>

#include "client/base/core/events/i_command_service.h"
#include "client/features/goods/inventory/granted_items.h"
#include "client/features/goods/inventory/use_cases.h"
#include "client/servers/settings/server/feature_service.h"

namespace Kestrow::SDK::Services::Feature::Items::Inventory {

/// Everything that the inventory shows, for all who want to know what the player has:
///   const auto items = co_await inventory_->Execute();
class IInventoryLoader : public KestrowLib::IOC::IService {
public:
    /// Loaded once; the same objects for everybody. None when the backend has no groups to show. What failed is tried
    /// again by the next one to ask.
    virtual engine::Task<std::shared_ptr<const ItemViewModels>> Execute() = 0;
    /// Puts one of the player's items into use; false when that fails, and the player has read so. What else is in use
    /// is the screen's matter.
    virtual engine::Task<bool> Equip(ItemViewModelPtr model) = 0;
    /// Something was put into use elsewhere.
    virtual void Outdate() = 0;
    /// What was loaded isn't true any more: whoever shows it asks again.
    Kestrow::SDK::React::Event<> OnOutdated;
};

/// Begins with each login, for it may be another player's, or the server may have given something meanwhile. Then it
/// keeps the items true: it hears what the player gets, on whatever screen that happens.
class InventoryLoader : public IInventoryLoader, public KestrowLib::IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<InventoryLoader>& type);
    void PostInjection() override;

    engine::Task<std::shared_ptr<const ItemViewModels>> Execute() override;
    engine::Task<bool> Equip(ItemViewModelPtr model) override;
    void Outdate() override;

private:
    using Grant = std::vector<Events::AddedItemDto>;

    engine::Task<std::shared_ptr<const ItemViewModels>> Load();
    void Forget();
    void MarkInUse(const ItemViewModel& model);
    engine::Task<std::optional<bool>> IsInUse(std::int32_t item);
    bool IsShown(const ItemViewModelPtr& model) const;

    void OnGranted(const Events::GrantInventoryItemsEvent& event);
    engine::Task<> TakeGrants();
    engine::Task<> Take(Grant grant, ItemViewModelPtr model);

    ServiceBridge<Store::IStoreCollectionsSupplier> storeCollections_;
    ServiceBridge<IInventoryCollectionsSupplier> inventoryCollections_;
    ServiceBridge<IInventoryItemsSupplier> entries_;
    ServiceBridge<IMapItemsToViewsUseCase> mapItems_;
    ServiceBridge<IRefreshItemUseCase> refreshItem_;
    ServiceBridge<IEquipInventoryItemUseCase> equip_;
    ServiceBridge<KestrowLib::Events::ICommandService> commands_;
    ServiceBridge<KestrowLib::Settings::IFeatureService> features_;

    std::optional<engine::Task<std::shared_ptr<const ItemViewModels>>> load_;
    std::string language_;      ///< of what is loaded
    std::deque<Grant> grants_;  ///< one after another: each may complete an item
    bool isTakingGrants_ = false;
};

}  // namespace Kestrow::SDK::Services::Feature::Items::Inventory

#include "client/features/goods/inventory/inventory_loader.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/tasks/scheduler.h"

namespace Kestrow::SDK::Services::Feature::Items::Inventory {
namespace {

const Common::CollectionsFilters::Names storeCollectionFilters{"Pawn Types", "Player Avatars", "Dice"};
const Common::CollectionsFilters::Names inventoryCollectionFilters{"pawntype", "avatar", "zuruvev.dicetype"};

void LogEmpty(const char* which) {
    Diagnostics::CoreLogger::Inventory().Warning()(
        "{0} collections came empty. Make sure they are correctly set in the admin", which);
}

}  // namespace

void InventoryLoader::Describe(engine::ClassBuilder<InventoryLoader>& type) {
    type.Inject(&InventoryLoader::storeCollections_)
        .Inject(&InventoryLoader::inventoryCollections_)
        .Inject(&InventoryLoader::entries_)
        .Inject(&InventoryLoader::mapItems_)
        .Inject(&InventoryLoader::refreshItem_)
        .Inject(&InventoryLoader::equip_)
        .Inject(&InventoryLoader::commands_)
        .Inject(&InventoryLoader::features_);
}

void InventoryLoader::PostInjection() {
    using KestrowLib::ConnectionEvents;
    for (auto* login :
         {&ConnectionEvents::OnLoginComplete, &ConnectionEvents::OnReloginComplete, &ConnectionEvents::OnPostMerge})
        login->AddListener<&InventoryLoader::Outdate>(this);
    commands_->Register<&InventoryLoader::OnGranted>(this);
}

engine::Task<std::shared_ptr<const ItemViewModels>> InventoryLoader::Execute() {
    const std::string language = KestrowLib::ILocales::Current().CI().Name();
    if (std::exchange(language_, language) != language) Forget();
    const bool isOver = load_ && load_->IsDone();
    if (!load_ || (isOver && (load_->Status() != engine::TaskStatus::Succeeded || !load_->Result()))) {
        load_ = Load();
        load_->Error();  // it matters to those who wait alone
    }
    return *load_;
}

engine::Task<std::shared_ptr<const ItemViewModels>> InventoryLoader::Load() {
    const auto storeLoad = storeCollections_->GetCollections();
    const auto inventoryLoad = inventoryCollections_->GetCollections();
    const auto store = co_await storeLoad;
    const auto inventory = co_await inventoryLoad;
    if (!store->IsComplete || !inventory->IsComplete) {
        LogEmpty(store->IsComplete ? "Inventory" : "Store");
        storeCollections_->Forget();
        inventoryCollections_->Forget();
        co_return nullptr;
    }
    using namespace Common::CollectionsFilters;
    const StoreAndInventoryItemsData data{
        FilterInventoryCollectionsByCollectionType(*inventory, inventoryCollectionFilters),
        FilterStoreCollectionsByCollectionType(*store, storeCollectionFilters)};
    ItemViewModels items = co_await mapItems_->Execute(data);
    co_return std::make_shared<const ItemViewModels>(std::move(items));
}

void InventoryLoader::Forget() {
    load_.reset();
    grants_.clear();
    storeCollections_->Forget();
    inventoryCollections_->Forget();
    entries_->Clear();
}

void InventoryLoader::Outdate() {
    Forget();
    if (features_->IsEnabled("inventory.enabled")) Execute();
    OnOutdated.InvokeSafe();
}

/// False for items of an earlier load, and while a new one is under way.
bool InventoryLoader::IsShown(const ItemViewModelPtr& model) const {
    const auto items = load_ && load_->Status() == engine::TaskStatus::Succeeded
                           ? load_->Result()
                           : std::shared_ptr<const ItemViewModels>();
    return items && std::ranges::any_of(*items, [&](const auto& list) {
               return std::ranges::find(list.second, model) != list.second.end();
           });
}

/// The screen may have gone before the answer came.
void InventoryLoader::MarkInUse(const ItemViewModel& model) {
    const bool isLoaded = load_ && load_->Status() == engine::TaskStatus::Succeeded && load_->Result();
    if (!isLoaded) return;
    for (const auto& [type, models] : *load_->Result()) {
        const bool isAmongThem = std::ranges::any_of(models, [&](const auto& each) { return each.get() == &model; });
        for (const auto& each : models)
            if (isAmongThem) each->IsEquipped = each.get() == &model;
    }
}

engine::Task<bool> InventoryLoader::Equip(ItemViewModelPtr model) {
    std::optional<bool> isInUse;
    try {
        isInUse = co_await equip_->Execute(model);
    } catch (const engine::OperationCanceledException&) {
        throw;  // somebody else plays by now
    } catch (const std::exception& error) {
        Diagnostics::CoreLogger::Inventory().Warning()("The item {0} can't be put into use: {1}", model->Id,
                                                       error.what());
    }
    if (isInUse == true) MarkInUse(*model);
    const bool isCertain = isInUse && (!*isInUse || IsShown(model));
    if (!isCertain) Outdate();  // the answer got lost, or what was loaded meanwhile still has the item before
    if (!isInUse) isInUse = co_await IsInUse(model->Id);
    if (isInUse != true) KestrowLib::IToasts::Current().SayWhatBecameOfIt(isInUse);
    co_return isInUse.value_or(false);
}

/// Nothing when nobody says so.
engine::Task<std::optional<bool>> InventoryLoader::IsInUse(std::int32_t item) {
    std::shared_ptr<const ItemViewModels> items;
    try {
        items = co_await Execute();
    } catch (const std::exception&) {  // the screen shows it
    }
    if (!items) co_return std::nullopt;
    co_return std::ranges::any_of(*items, [item](const auto& group) {
        return std::ranges::any_of(group.second,
                                   [item](const auto& model) { return model->Id == item && model->IsEquipped; });
    });
}

void InventoryLoader::OnGranted(const Events::GrantInventoryItemsEvent& event) {
    inventoryCollections_->Forget();
    grants_.push_back(event.Data.AddedItems);
    if (!isTakingGrants_) TakeGrants();
}

engine::Task<> InventoryLoader::TakeGrants() {
    isTakingGrants_ = true;
    while (!grants_.empty()) {
        // What is being loaded may not know of them yet.
        co_await engine::Until([this] { return !load_ || load_->IsDone(); });
        if (grants_.empty()) break;  // somebody else has logged in
        const Grant grant = std::move(grants_.front());
        grants_.pop_front();
        if (!load_ || load_->Status() != engine::TaskStatus::Succeeded) continue;
        const auto items = load_->Result();
        if (!items) continue;
        for (const auto& [type, models] : *items)
            for (const auto& model : models) co_await Take(grant, model);
    }
    isTakingGrants_ = false;
}

engine::Task<> InventoryLoader::Take(Grant grant, ItemViewModelPtr model) {
    const auto whole = std::ranges::find(grant, model->Id, &Events::AddedItemDto::IdItem);
    const bool hasPart = std::ranges::any_of(grant, [&](const auto& item) { return item.IdItem == model->IdItemPart; });
    if (whole != grant.end()) {  // its parts don't matter any more
        model->InventoryId = whole->IdInventoryItem;
        model->IsLocked = false;
    } else if (!hasPart) {
        co_return;
    } else {
        try {
            co_await refreshItem_->Execute(model);
        } catch (const std::exception& error) {
            Diagnostics::CoreLogger::Inventory().Warning()("The parts of item {0} aren't known: {1}", model->Id,
                                                           error.what());
            Forget();  // the next one to look has them counted
        }
    }
    model->OnGranted.InvokeSafe();
}

}  // namespace Kestrow::SDK::Services::Feature::Items::Inventory

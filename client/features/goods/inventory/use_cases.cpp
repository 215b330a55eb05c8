#include "client/features/goods/inventory/use_cases.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/rewards/gifts/show_gift_service.h"
#include "client/screens/views/screen_queue.h"
#include "client/servers/net/rest/rest_exceptions.h"
#include "client/servers/settings/prefs.h"

namespace Kestrow::SDK::Services::Feature::Items::Inventory {
namespace {

using Diagnostics::CoreLogger;
using Entries = decltype(StoreAndInventoryItemsData::FilteredInventoryItems);

/// Of several copies the one in use.
const Models::InventoryItem* FindEntry(const InventoryEntries& entries, std::int32_t item) {
    const Models::InventoryItem* found = nullptr;
    for (const auto& entry : entries)
        if (entry.Item && entry.Item->Id == item && (!found || (entry.BeingUsed && !found->BeingUsed))) found = &entry;
    return found;
}

ItemViewModelPtr MakeModel(const Models::Item& item) {
    const auto model = std::make_shared<ItemViewModel>();
    const Models::Rarity rarity = item.GetRarity();
    model->Id = item.Id;
    if (item.ItemPart) model->IdItemPart = item.ItemPart->Id;
    model->Name = item.Translated.ShortDescription;
    model->Rarity = rarity == Models::Rarity::None ? Models::Rarity::Normal : rarity;
    if (item.StoreGraphic) model->RemoteImagePath = item.StoreGraphic->Path;
    model->RequiredParts = item.RequiredAmountOfParts;
    model->UnlockCondition = item.Translated.Description;
    return model;
}

void MarkOwned(ItemViewModel& model, const Entries& entries) {
    model.IsLocked = false;
    model.OwnedParts = model.RequiredParts;
    for (const auto& [type, list] : entries) {
        const Models::InventoryItem* entry = FindEntry(list, model.Id);
        if (!entry) continue;
        model.IsEquipped = entry->BeingUsed;
        model.InventoryId = entry->Id;
        return;
    }
}

bool HasAllParts(const ItemViewModel& model) {
    return model.RequiredParts > 0 && model.OwnedParts >= model.RequiredParts;
}

std::int32_t CountOf(const ItemCounts& counts, std::int32_t item) {
    const auto count = counts.find(std::to_string(item));
    return count == counts.end() ? 0 : count->second;
}

/// What is made of its parts is kept on the device until the player has seen it: the game may end before.
std::string KeyOf(std::int32_t item) {
    return "inventory.made." + std::to_string(KestrowLib::IGameClient::Current().GetPlayerKestrowId()) + "." +
           std::to_string(item);
}

}  // namespace

std::map<std::int32_t, bool> MapItemsLockedStatusUseCase::Execute(const StoreAndInventoryItemsData& data) {
    std::map<std::int32_t, bool> locked;
    for (const auto& [type, items] : data.FilteredStoreItems) {
        const auto owned = data.FilteredInventoryItems.find(type);
        for (const auto& item : items) {
            const bool isOwned = owned != data.FilteredInventoryItems.end() && FindEntry(owned->second, item->Id);
            if (!locked.emplace(item->Id, !isOwned).second)
                CoreLogger::Inventory().Warning()("The item {0} is there twice", item->Id);
        }
    }
    return locked;
}

void MakeItemUseCase::Describe(engine::ClassBuilder<MakeItemUseCase>& type) {
    type.Inject(&MakeItemUseCase::buyItem_).Inject(&MakeItemUseCase::findEntries_);
}

engine::Task<bool> MakeItemUseCase::Execute(ItemViewModelPtr model) {
    const std::string key = KeyOf(model->Id);
    const Store::BuyItemQueryParams purchase{model};
    InventoryEntries entries;
    bool isInDoubt = false;
    KestrowLib::Prefs::Set(key, true);
    KestrowLib::Prefs::Save(true);
    try {
        entries = co_await buyItem_->SendAsync(purchase);
    } catch (const engine::OperationCanceledException&) {
        throw;  // somebody else plays by now
    } catch (const std::exception& error) {
        CoreLogger::Inventory().Warning()("The item {0} can't be made of its parts: {1}", model->Id, error.what());
        if (Http::Exceptions::IsRefusal(error)) {
            KestrowLib::Prefs::DeleteKey(key);
            co_return false;
        }
        isInDoubt = true;
    }
    if (isInDoubt) {
        const ItemReference item = model;
        entries = co_await findEntries_->SendAsync(item);
        if (entries.empty()) co_return false;
    }
    if (!entries.empty()) model->InventoryId = entries.front().Id;
    model->IsLocked = false;
    OnOwned(*model);
    co_return true;
}

void MakeItemUseCase::OnOwned(const ItemViewModel& model) {
    const std::string key = KeyOf(model.Id);
    if (!KestrowLib::Prefs::HasKey(key) || !waiting_[key].expired()) return;
    const auto item = std::make_shared<Models::Item>();
    item->Id = model.Id;
    const auto made = std::make_shared<Models::Benefit>();
    made->Type = "ITEM";
    made->Item = item;
    waiting_[key] = made;
    const auto show = [key, made] {
        KestrowLib::Prefs::DeleteKey(key);
        KestrowLib::Prefs::Save(true);
        auto& display = KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IShowGiftService>().Service();
        return display.ShowGift(made, std::string(), engine::Delegate<void()>());
    };
    Views::ScreenQueue::Current().Add(*this, show, KestrowLib::ScreenMoment::InLobby);
}

void MapItemsToViewsUseCase::Describe(engine::ClassBuilder<MapItemsToViewsUseCase>& type) {
    using Self = MapItemsToViewsUseCase;
    type.Inject(&Self::lockedStatus_).Inject(&Self::countItems_).Inject(&Self::makeItem_);
}

engine::Task<ItemViewModels> MapItemsToViewsUseCase::Execute(StoreAndInventoryItemsData data) {
    const std::map<std::int32_t, bool> locked = lockedStatus_->Execute(data);
    ItemViewModels models;
    std::vector<ItemViewModelPtr> unfinished;
    std::set<std::int32_t> known;
    for (const auto& [type, items] : data.FilteredStoreItems) {
        auto& list = models[type];
        for (const auto& item : items) {
            if (!known.insert(item->Id).second) continue;
            list.push_back(MakeModel(*item));
            if (!locked.at(item->Id)) {
                MarkOwned(*list.back(), data.FilteredInventoryItems);
                makeItem_->OnOwned(*list.back());
            } else if (item->ItemPart) {
                unfinished.push_back(list.back());
            }
        }
    }
    if (!unfinished.empty()) co_await CompleteItems(unfinished);
    co_return models;
}

/// One after another: several may be made of the same parts, which can be used only once.
engine::Task<> MapItemsToViewsUseCase::CompleteItems(std::vector<ItemViewModelPtr> models) {
    std::vector<std::int32_t> parts;
    for (const auto& model : models) parts.push_back(*model->IdItemPart);
    ItemCounts counts = co_await countItems_->SendAsync(parts);
    for (const auto& model : models) {
        model->OwnedParts = CountOf(counts, *model->IdItemPart);
        if (!HasAllParts(*model)) continue;
        const bool isMade = co_await makeItem_->Execute(model);
        if (isMade) counts[std::to_string(*model->IdItemPart)] -= model->RequiredParts;
    }
    for (const auto& model : models)
        model->OwnedParts = model->IsLocked ? CountOf(counts, *model->IdItemPart) : model->RequiredParts;
}

void EquipInventoryItemUseCase::Describe(engine::ClassBuilder<EquipInventoryItemUseCase>& type) {
    type.Inject(&EquipInventoryItemUseCase::entries_).Inject(&EquipInventoryItemUseCase::equip_);
}

engine::Task<bool> EquipInventoryItemUseCase::Execute(ItemViewModelPtr model) {
    if (!model->InventoryId) {
        const ItemReference item = model;
        const InventoryEntries entries = co_await entries_->GetItemsById(item);
        if (entries.empty()) {
            entries_->ClearItem(item);  // it may still be on its way
            co_return false;
        }
        model->InventoryId = entries.front().Id;
    }
    const auto inUse = co_await equip_->SendAsync(*model->InventoryId);
    co_return inUse.has_value();
}

void RefreshItemUseCase::Describe(engine::ClassBuilder<RefreshItemUseCase>& type) {
    using Self = RefreshItemUseCase;
    type.Inject(&Self::countItems_).Inject(&Self::makeItem_);
}

engine::Task<> RefreshItemUseCase::Execute(ItemViewModelPtr model) {
    if (!model->IsLocked) co_return;
    if (!model->IdItemPart) {
        model->IsLocked = false;
        co_return;
    }
    const std::vector<std::int32_t> parts{*model->IdItemPart};
    const ItemCounts counts = co_await countItems_->SendAsync(parts);
    model->OwnedParts = CountOf(counts, parts.front());
    if (model->OwnedParts < model->RequiredParts) co_return;
    const bool isMade = co_await makeItem_->Execute(model);
    if (!isMade) throw engine::EngineException("It isn't made yet");
}

}  // namespace Kestrow::SDK::Services::Feature::Items::Inventory

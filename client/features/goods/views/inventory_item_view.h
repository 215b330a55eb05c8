#pragma once

#include <memory>
#include <string>

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/extensions/i_localization_service.h"
#include "client/features/goods/inventory/inventory_loader.h"
#include "client/features/goods/inventory/use_cases.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/views/kit/button.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"

namespace TandrelRudivirod::Presentation::Inventory {

/// One item of the inventory: locked, with the way to get it; the player's, then a tap puts it into use; or in use. It
/// follows what the player gets, also while it isn't seen.
class InventoryItemView : public Kestrow::SDK::Behaviour::Actor {
public:
    using ItemViewModelPtr = Kestrow::SDK::Services::Feature::Items::Inventory::ItemViewModelPtr;
    using Rarity = Kestrow::SDK::ApiRest::Common::Models::Rarity;

    static void Describe(engine::ClassBuilder<InventoryItemView>& type);

    Kestrow::SDK::React::Event<std::int32_t> ItemEquipped;  ///< its item is in use from now on, in place of another one
    Kestrow::SDK::React::Event<bool> BlockEquipItem;  ///< while the backend is asked, nothing else can be put into use

    /// Once, after it was made.
    void Bind(ItemViewModelPtr viewModel);
    using Tracked::Bind;  // that of its coroutines
    /// Shows what has changed in the model.
    void RefreshViewModel();

    bool IsEquipped() const { return itemViewModel_->IsEquipped; }
    void SetIsEquipped(bool isEquipped);
    void SetInteractable(bool interactable) { button_->ToggleInteractable(interactable); }

protected:
    void OnAwake() override;

private:
    void SetRarity(Rarity rarity);
    void SetLocked();
    void OnClick() { Equip(); }
    engine::Task<> Equip();
    void ShowWaiting(bool isWaiting);

    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::Core::Localization::ILocalizationService> locales_;
    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::Services::Feature::Items::Inventory::IInventoryLoader> inventory_;

    engine::Ref<engine::TextRenderer> itemName_;
    engine::Ref<Kestrow::SDK::UI::RemoteImage> itemRemoteImage_;
    std::string defaultUnlockConditionKey_;  ///< for items that name none
    engine::Ref<engine::SceneObject> normalLayer_, rareLayer_, epicLayer_, legendaryLayer_;
    engine::Ref<engine::SceneObject> normalBox_, rareBox_, epicBox_, legendaryBox_;
    engine::Ref<engine::SceneObject> equippedLayer_, lockedLayer_;
    engine::Ref<engine::SceneObject> progress_;  ///< of items that are made of parts
    engine::Ref<engine::TextRenderer> unlockAmount_, unlockCondition_;
    engine::Ref<engine::RectTransform> sliderAmount_;
    engine::Ref<engine::SceneObject> equipLabel_, inUseLabel_, waiting_;
    engine::Ref<Kestrow::SDK::UI::Button> button_;
    ItemViewModelPtr itemViewModel_;
};

}  // namespace TandrelRudivirod::Presentation::Inventory

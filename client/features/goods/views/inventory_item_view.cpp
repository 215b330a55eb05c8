#include "client/features/goods/views/inventory_item_view.h"

#include <algorithm>
#include <tuple>

#include "client/base/core/extensions/misc_ext.h"
#include "engine/scene/scene_object.h"

namespace TandrelRudivirod::Presentation::Inventory {

void InventoryItemView::Describe(engine::ClassBuilder<InventoryItemView>& type) {
    using Self = InventoryItemView;
    type.Base<Actor>()
        .Inject(&Self::locales_)
        .Inject(&Self::inventory_)
        .Field("itemName", &Self::itemName_)
        .Field("itemRemoteImage", &Self::itemRemoteImage_)
        .Field("defaultUnlockConditionKey", &Self::defaultUnlockConditionKey_)
        .Field("normalLayer", &Self::normalLayer_)
        .Field("rareLayer", &Self::rareLayer_)
        .Field("epicLayer", &Self::epicLayer_)
        .Field("legendaryLayer", &Self::legendaryLayer_)
        .Field("normalBox", &Self::normalBox_)
        .Field("rareBox", &Self::rareBox_)
        .Field("epicBox", &Self::epicBox_)
        .Field("legendaryBox", &Self::legendaryBox_)
        .Field("equippedLayer", &Self::equippedLayer_)
        .Field("lockedLayer", &Self::lockedLayer_)
        .Field("progress", &Self::progress_)
        .Field("unlockAmount", &Self::unlockAmount_)
        .Field("unlockCondition", &Self::unlockCondition_)
        .Field("sliderAmount", &Self::sliderAmount_)
        .Field("equipLabel", &Self::equipLabel_)
        .Field("inUseLabel", &Self::inUseLabel_)
        .Field("waiting", &Self::waiting_);
}

void InventoryItemView::OnAwake() {
    Actor::OnAwake();
    button_ = Get<Kestrow::SDK::UI::Button>();
    button_->OnClick.AddListener<&InventoryItemView::OnClick>(this);
}

void InventoryItemView::Bind(ItemViewModelPtr viewModel) {
    itemViewModel_ = std::move(viewModel);
    itemViewModel_->OnGranted.AddListener<&InventoryItemView::RefreshViewModel>(this);
    itemName_->SetText(itemViewModel_->Name);
    if (!itemViewModel_->RemoteImagePath.empty()) {
        itemRemoteImage_->Initialize();
        itemRemoteImage_->SetSprite(itemViewModel_->RemoteImagePath);
    }
    SetRarity(itemViewModel_->Rarity);
    RefreshViewModel();
}

void InventoryItemView::RefreshViewModel() {
    SetIsEquipped(itemViewModel_->IsEquipped);
    SetLocked();
}

void InventoryItemView::SetRarity(Rarity rarity) {
    const std::tuple<Rarity, engine::SceneObject*, engine::SceneObject*> looks[] = {
        {Rarity::Normal, normalLayer_.Get(), normalBox_.Get()},
        {Rarity::Rare, rareLayer_.Get(), rareBox_.Get()},
        {Rarity::Epic, epicLayer_.Get(), epicBox_.Get()},
        {Rarity::Legendary, legendaryLayer_.Get(), legendaryBox_.Get()},
    };
    for (const auto& [its, layer, box] : looks) {
        layer->SetActive(its == rarity);
        box->SetActive(its == rarity);
    }
}

void InventoryItemView::SetIsEquipped(bool isEquipped) {
    itemViewModel_->IsEquipped = isEquipped;
    equippedLayer_->SetActive(isEquipped);
    inUseLabel_->SetActive(isEquipped);
    equipLabel_->SetActive(!isEquipped);
}

void InventoryItemView::SetLocked() {
    const auto& model = *itemViewModel_;
    lockedLayer_->SetActive(model.IsLocked);
    if (!model.IsLocked) return;
    equipLabel_->SetActive(false);
    unlockCondition_->SetText(
        locales_->Get(model.UnlockCondition.empty() ? defaultUnlockConditionKey_ : model.UnlockCondition));
    progress_->SetActive(model.RequiredParts > 0);
    if (model.RequiredParts <= 0) return;
    unlockAmount_->SetText(KestrowLib::Extensions::MiscExt::Fmt("{0}/{1}", model.OwnedParts, model.RequiredParts));
    const float part = std::clamp(float(model.OwnedParts) / float(model.RequiredParts), 0.f, 1.f);
    sliderAmount_->Object().SetActive(part > 0);
    sliderAmount_->SetAnchorMax({part, 1});
}

void InventoryItemView::ShowWaiting(bool isWaiting) {
    waiting_->SetActive(isWaiting);
    equipLabel_->SetActive(!isWaiting);
    BlockEquipItem.Invoke(isWaiting);
}

engine::Task<> InventoryItemView::Equip() {
    if (itemViewModel_->IsLocked || itemViewModel_->IsEquipped) co_return;
    ShowWaiting(true);
    const bool isInUse = co_await inventory_->Equip(itemViewModel_);
    ShowWaiting(false);
    if (!isInUse) co_return;
    ItemEquipped.Invoke(itemViewModel_->Id);
    SetIsEquipped(true);
}

}  // namespace TandrelRudivirod::Presentation::Inventory

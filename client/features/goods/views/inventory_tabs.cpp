#include "client/features/goods/views/inventory_tabs.h"

#include <algorithm>
#include <optional>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/scene/scene_object.h"

namespace TandrelRudivirod::Presentation::Inventory {
namespace {

struct FirstCollection {
    std::optional<CollectionType> type;
};

}  // namespace

void TabView::Describe(engine::ClassBuilder<TabView>& type) {
    type.Base<Actor>()
        .Field("collectionType", &TabView::collectionType_)
        .Field("tabImage", &TabView::tabImage_)
        .Field("tabOn", &TabView::tabOn_)
        .Field("tabOff", &TabView::tabOff_)
        .Field("icon", &TabView::icon_)
        .Field("text", &TabView::text_);
}

void TabView::OnAwake() {
    Actor::OnAwake();
    Get<Kestrow::SDK::UI::Button>()->OnClick.AddListener<&TabView::OnClick>(this);
}

void TabView::BindItemsList(std::vector<engine::Ref<InventoryItemView>> itemViews) {
    for (const auto& view : itemViews_)
        if (view) view->Object().DestroyNow();
    itemViews_ = std::move(itemViews);
    for (const auto& view : itemViews_) {
        view->ItemEquipped.AddListener<&TabView::UpdateEquippedItem>(this);
        view->BlockEquipItem.AddListener<&TabView::BlockEquipItem>(this);
    }
}

void TabView::UpdateTabState(bool isOn) {
    tabImage_->SetSprite(isOn ? tabOn_ : tabOff_);
    for (const auto& view : itemViews_) view->Object().SetActive(isOn);
    const float scale = isOn ? 1 : 0.65f, opacity = isOn ? 1 : 0.5f;
    for (const engine::Tracked* target :
         {static_cast<engine::Tracked*>(&icon_->Transform()), static_cast<engine::Tracked*>(icon_.Get()),
          static_cast<engine::Tracked*>(text_.Get())})
        engine::KillTweensOf(*target);
    engine::ScaleTo(icon_->Transform(), {scale, scale, 1}, ANIMATION_TIME).SetEase(engine::Ease::Linear);
    engine::FadeTo(*icon_, opacity, ANIMATION_TIME).SetEase(engine::Ease::Linear);
    engine::FadeTo(*text_, opacity, ANIMATION_TIME).SetEase(engine::Ease::Linear);
}

void TabView::UpdateEquippedItem(std::int32_t) {
    for (const auto& view : itemViews_) view->RefreshViewModel();
}

void TabView::BlockEquipItem(bool block) {
    for (const auto& view : itemViews_) view->SetInteractable(!block);
}

// The row

void TabsSelection::Describe(engine::ClassBuilder<TabsSelection>& type) {
    type.Base<Actor>()
        .Field("tabs", &TabsSelection::tabs_)
        .Field("content", &TabsSelection::content_)
        .Field("scroll", &TabsSelection::scroll_);
}

void TabsSelection::OnAwake() {
    Actor::OnAwake();
    for (std::size_t i = 0; i < tabs_.size(); ++i)
        tabs_[i]->OnTabSelected.AddListener({*this, [this, i] { UpdateSelectedTab(i); }});
}

void TabsSelection::BeginWith(CollectionType collection) {
    engine::Application::Current().Get<FirstCollection>().type = collection;
}

void TabsSelection::LateFrame() {
    const auto wanted = std::exchange(engine::Application::Current().Get<FirstCollection>().type, std::nullopt);
    for (std::size_t i = 0; wanted && i < tabs_.size(); ++i)
        if (tabs_[i]->Type() == *wanted && tabs_[i]->Object().IsActive()) UpdateSelectedTab(i);
}

void TabsSelection::UpdateSelectedTab(std::size_t selectedTab) {
    selectedTab_ = selectedTab;
    for (std::size_t i = 0; i < tabs_.size(); ++i) tabs_[i]->UpdateTabState(i == selectedTab);
    content_->Rebuild();
    scroll_->SetVelocity({});
    scroll_->SetNormalizedPosition({0, 1});
}

// What is in them

void InventoryViewsLoader::Describe(engine::ClassBuilder<InventoryViewsLoader>& type) {
    using Self = InventoryViewsLoader;
    type.Base<Actor>()
        .Inject(&Self::inventory_)
        .Inject(&Self::features_)
        .Field("tabViews", &Self::tabViews_)
        .Field("selection", &Self::selection_)
        .Field("itemTemplate", &Self::itemTemplate_)
        .Field("contentTransform", &Self::contentTransform_)
        .Field("comingSoon", &Self::comingSoon_)
        .Field("waiting", &Self::waiting_)
        .Field("failed", &Self::failed_)
        .Field("items", &Self::items_)
        .Operation("retry", &Self::Retry);
}

void InventoryViewsLoader::OnAwake() {
    Actor::OnAwake();
    inventory_->OnOutdated.AddListener<&InventoryViewsLoader::OnOutdated>(this);
    KestrowLib::ILocales::Current().OnLocalesUpdated.AddListener<&InventoryViewsLoader::OnLocalesUpdated>(this);
}

void InventoryViewsLoader::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    if (active) Retry();
}

void InventoryViewsLoader::OnOutdated() {
    isOutdated_ = true;
    if (IsActive()) Retry();
}

void InventoryViewsLoader::Show(const engine::Ref<engine::SceneObject>& shown) {
    for (const auto* part : {&comingSoon_, &waiting_, &failed_, &items_})
        (*part)->SetActive(part->Get() == shown.Get());
}

engine::Task<> InventoryViewsLoader::Load() {
    if (!features_->IsEnabled("inventory.enabled")) {
        Show(comingSoon_);
        co_return;
    }
    isLoading_ = true;
    if (!shownItems_) Show(waiting_);
    std::shared_ptr<const ItemViewModels> items;
    do {
        isOutdated_ = false;
        items = nullptr;
        try {
            items = co_await inventory_->Execute();
        } catch (const std::exception& error) {
            RudivirodLogger::Rudivirod().Warning()("The inventory can't be reached: {0}", error.what());
        }
    } while (isOutdated_);
    isLoading_ = false;
    if (!items) {
        RudivirodLogger::Rudivirod().Warning()("Inventory was not correctly loaded");
        shownItems_ = nullptr;
        Show(failed_);
        co_return;
    }
    Show(items_);
    if (std::exchange(shownItems_, items) != items) BuildItemViews(*items);
}

void InventoryViewsLoader::BuildItemViews(const ItemViewModels& items) {
    for (std::size_t i = 0; i < tabViews_.size(); ++i) {
        TabView& tab = *tabViews_[i];
        const auto models = items.find(tab.Type());
        const bool hasItems = models != items.end() && !models->second.empty();
        tab.Object().SetActive(hasItems);
        tab.BindItemsList(hasItems ? MakeItemViews(models->second) : std::vector<engine::Ref<InventoryItemView>>());
    }
    selection_->UpdateSelectedTab(selection_->SelectedTab());
}

/// What the player has comes first.
std::vector<engine::Ref<InventoryItemView>> InventoryViewsLoader::MakeItemViews(ItemViewModels::mapped_type models) {
    std::stable_partition(models.begin(), models.end(), [](const auto& model) { return !model->IsLocked; });
    std::vector<engine::Ref<InventoryItemView>> views;
    for (const auto& model : models) {
        auto& object =
            KestrowLib::IOC::ActiveContainer::Instantiate(itemTemplate_, contentTransform_.Get(), {}, true, false);
        auto* view = object.Get<InventoryItemView>();
        if (!view) throw engine::EngineException("Missing InventoryItemView component on " + itemTemplate_->Name());
        object.SetName(itemTemplate_->Name() + " " + std::to_string(model->Id));
        view->Bind(model);
        views.push_back(view);
    }
    return views;
}

}  // namespace TandrelRudivirod::Presentation::Inventory

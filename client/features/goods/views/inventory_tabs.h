#pragma once

#include <memory>
#include <vector>

#include "client/features/goods/inventory/inventory_loader.h"
#include "client/features/goods/views/inventory_item_view.h"
#include "client/screens/views/kit/layout_groups.h"
#include "engine/ui/scroll_area.h"

namespace TandrelRudivirod::Presentation::Inventory {

using Kestrow::SDK::ApiRest::Common::Models::CollectionType;
using Kestrow::SDK::Services::Feature::Items::Inventory::IInventoryLoader;
using Kestrow::SDK::Services::Feature::Items::Inventory::ItemViewModels;
using KestrowLib::IOC::ServiceBridge;

/// One tab of the inventory, and the items that it shows. One of them is in use.
class TabView : public Kestrow::SDK::Behaviour::Actor {
public:
    static constexpr float ANIMATION_TIME = 0.1f;

    static void Describe(engine::ClassBuilder<TabView>& type);

    Kestrow::SDK::React::Event<> OnTabSelected;

    CollectionType Type() const { return collectionType_; }
    /// In place of those that it had, which are destroyed.
    void BindItemsList(std::vector<engine::Ref<InventoryItemView>> itemViews);
    void UpdateTabState(bool isOn);

protected:
    void OnAwake() override;

private:
    /// Whoever is in use now says so itself.
    void UpdateEquippedItem(std::int32_t equippedItem);
    void BlockEquipItem(bool block);
    void OnClick() { OnTabSelected.Invoke(); }

    CollectionType collectionType_ = CollectionType::Pawns;
    engine::Ref<engine::SpriteRenderer> tabImage_;
    std::shared_ptr<const engine::Sprite> tabOn_, tabOff_;
    engine::Ref<engine::SpriteRenderer> icon_;
    engine::Ref<engine::TextRenderer> text_;
    std::vector<engine::Ref<InventoryItemView>> itemViews_;
};

/// The row of tabs.
class TabsSelection : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<TabsSelection>& type);

    /// The player finds these when they see the inventory next.
    static void BeginWith(CollectionType collection);

    void UpdateSelectedTab(std::size_t selectedTab);
    std::size_t SelectedTab() const { return selectedTab_; }

protected:
    void OnAwake() override;
    void LateFrame() override;

private:
    std::vector<engine::Ref<TabView>> tabs_;
    engine::Ref<Kestrow::SDK::UI::Layouts::GridLayoutGroup> content_;
    engine::Ref<engine::ScrollArea> scroll_;
    std::size_t selectedTab_ = 0;
};

/// Fills the tabs when the player opens the inventory, and again after a login, in another language, or when it didn't
/// work the time before. Everything else the items tell themselves.
class InventoryViewsLoader : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<InventoryViewsLoader>& type);

protected:
    void OnAwake() override;
    void OnActiveChanged(bool active) override;

private:
    void OnOutdated();
    void OnLocalesUpdated(const std::string&) { OnOutdated(); }
    void Retry() {
        if (!isLoading_) Load();
    }
    engine::Task<> Load();
    void BuildItemViews(const ItemViewModels& items);
    std::vector<engine::Ref<InventoryItemView>> MakeItemViews(ItemViewModels::mapped_type models);
    /// The one of these that is seen.
    void Show(const engine::Ref<engine::SceneObject>& shown);

    ServiceBridge<IInventoryLoader> inventory_;
    ServiceBridge<KestrowLib::Settings::IFeatureService> features_;
    std::vector<engine::Ref<TabView>> tabViews_;
    engine::Ref<TabsSelection> selection_;
    std::shared_ptr<const engine::SceneObject> itemTemplate_;
    engine::Ref<engine::SceneObject> contentTransform_;  ///< of all items
    engine::Ref<engine::SceneObject> comingSoon_, waiting_, failed_, items_;
    std::shared_ptr<const ItemViewModels> shownItems_;
    bool isLoading_ = false;
    bool isOutdated_ = false;  ///< what is being loaded
};

}  // namespace TandrelRudivirod::Presentation::Inventory

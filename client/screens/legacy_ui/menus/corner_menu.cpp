#include "client/screens/legacy_ui/menus/corner_menu.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "client/base/util/engine/render_utils.h"
#include "client/base/util/text/string_extensions.h"
#include "client/screens/legacy_ui/actions/composite_actions.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/input/input_state.h"
#include "client/screens/legacy_ui/menus/i_menu_destinations.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/render/renderer.h"

namespace KestrowLib {

namespace {

constexpr float MoveTime = 0.6f, DimTime = 0.4f, DimOpacity = 0.6f;

struct NamedItem {
    const char* name;
    const char* field;
    bool CornerMenu::Items::*has;
};
constexpr NamedItem NamedItems[] = {
    {"ButtonExitGame", "hasExitGameButton", &CornerMenu::Items::exitGame},
    {"ButtonChat", "hasChatButton", &CornerMenu::Items::chat},
    {"ButtonInviteFriends", "hasInviteFriendsButton", &CornerMenu::Items::inviteFriends},
    {"ButtonFriends", "hasFriendsButton", &CornerMenu::Items::friends},
    {"ButtonManualAbsent", "hasManualAbsentButton", &CornerMenu::Items::manualAbsent},
    {"ButtonAutoMark", "hasAutoMarkButton", &CornerMenu::Items::autoMark},
    {"ButtonInbox", "hasInboxButton", &CornerMenu::Items::inbox},
    {"ButtonTutorial", "hasTutorialButton", &CornerMenu::Items::tutorial},
    {"ButtonBooster", "hasBoosterButton", &CornerMenu::Items::booster},
    {"ButtonSettings", "hasSettingsButton", &CornerMenu::Items::settings},
    {"ButtonGetSocial", "hasGetSocialButton", &CornerMenu::Items::getSocial},
    {"ButtonSorting", "hasSortingButton", &CornerMenu::Items::sorting},
    {"ReorderButton", "hasReorderButton", &CornerMenu::Items::reorder}};

}  // namespace

/// Gives the items their touches while the menu is open, and the back key to the menu.
class CornerMenu::BackContainer : public WidgetContainer {
public:
    static void Describe(engine::ClassBuilder<BackContainer>& type) { type.Base<WidgetContainer>(); }
    bool OnBackButtonPressed() override {
        auto* const menu = Get<CornerMenu>();
        if (!menu || !menu->IsOpened()) return false;
        menu->Close();  // while it still opens the key is lost, but leaves nothing else
        return true;
    }
};

void CornerMenuButton::Describe(engine::ClassBuilder<CornerMenuButton>& type) { type.Base<Button>(); }

void CornerMenuButton::InitForMenu(CornerMenu& owner) { ownerMenu_ = &owner; }
void CornerMenuCheckbox::Describe(engine::ClassBuilder<CornerMenuCheckbox>& type) { type.Base<CheckBox>(); }

void CornerMenuCheckbox::InitForMenu(CornerMenu& owner) { ownerMenu_ = &owner; }

void CornerMenu::Describe(engine::ClassBuilder<CornerMenu>& type) {
    type.Base<Button>()
        .Field("buttonsRadius", &CornerMenu::buttonsRadius_)
        .Field("minRadius", &CornerMenu::minRadius_)
        .Field("maxButtonsInARow", &CornerMenu::maxButtonsInARow_)
        .Field("isLeft", &CornerMenu::isLeft_);
    for (const NamedItem& item : NamedItems)
        type.Property(
            item.field, [has = item.has](const CornerMenu& menu) { return menu.has_.*has; },
            [has = item.has](CornerMenu& menu, bool isThere) { menu.has_.*has = isThere; });
}

void CornerMenu::OnAwake() {
    Button::OnAwake();
    for (auto* item : Children::GetAll<ICornerMenuButton>(Object(), true)) item->InitForMenu(*this);
    if (auto* scene = CurrentScene::Get())
        scene->BaseScene().OnNotificationsUpdated.AddListener({*this, [this](int) { UpdateNotificationIcon(); }});
}

void CornerMenu::OnStart() {
    Button::OnStart();
    OnTouched = Callback(*this, [this](Button&) { isOpened_ ? Close() : Open(); });
    container_ = &Object().Add<BackContainer>();
    badge_.Attach(*this, Badge::Corner::UpperRight, 13);
    if (const auto* place = GetChildTransform("SpriteUnreadVirtualPosition")) badge_.MoveTo(place->LocalPosition());
    for (const auto& child : Object().Children())
        if (child->Get<Button>()) child->Transform().SetLocalScale({0, 0, 1});
    UpdateNotificationIcon();
    if (auto* scene = CurrentScene::Get()) scene->BaseScene().UpdateNotifications();
}

void CornerMenu::OnDie() {
    Button::OnDie();
    if (dim_) dim_->Destroy();
}

bool CornerMenu::ContainsPoint(engine::Vec2 point) const {
    if (transitionSteps_ != 0) return false;
    if (!isOpened_) return Button::ContainsPoint(point);
    return std::ranges::none_of(optionButtons_, [&](const auto& item) { return item && item->ContainsPoint(point); });
}

std::vector<Button*> CornerMenu::ChooseItems() {
    using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;
    has_.inbox = has_.getSocial = false;
    has_.friends = IMenuDestinations::Current().HasFriends();
    std::vector<Button*> items;
    for (Button* item : Children::GetAll<Button>(Object(), true)) {
        const std::string& name = item->Object().Name();
        const auto* named = std::ranges::find_if(
            NamedItems, [&](const NamedItem& candidate) { return EqualsIgnoreCase(candidate.name, name); });
        const bool isWanted = named == std::end(NamedItems) || has_.*(named->has);
        item->Object().SetActive(isWanted);
        if (isWanted) items.push_back(item);
    }
    const Callback close = Callback::Of<&CornerMenu::OnItemTouched>(this);
    optionButtons_.clear();
    for (Button* item : items) {
        item->Transform().SetLocalPosition({0, 0, 0});
        item->OnTouched.Remove(close);
        item->OnTouched += close;
        optionButtons_.emplace_back(item);
    }
    return items;
}

float CornerMenu::RadiusFor(const std::vector<Button*>& items) const {
    if (buttonsRadius_ > 0) return std::max(minRadius_, buttonsRadius_);
    float widest = 0;
    for (const Button* item : items) {
        const engine::Renderer* drawn = item->Get<engine::Renderer>();
        if (drawn) widest = std::max(widest, drawn->LocalBounds().width);
    }
    const auto inRow = float(std::min(int(items.size()), maxButtonsInARow_));
    const float apart = widest * (2 * inRow + 2) / std::numbers::pi_v<float>;
    return std::max({minRadius_, Button::GetBounds().size.x + widest / 2, apart});
}

std::vector<engine::Vec2> CornerMenu::PlacesFor(int count, const Fan& fan) {
    constexpr float RingDistance = 100;
    std::vector<engine::Vec2> places;
    int place = 0, row = std::max(1, fan.buttonsInARow);
    float radius = fan.radius;
    for (int i = 0; i < count; ++i) {
        if (place >= fan.buttonsInARow && i > 0) {
            ++row;
            radius += RingDistance;
            place = 0;
        }
        ++place;
        const float angle = std::numbers::pi_v<float> / 2 * float(place) / float(std::min(count, row) + 1);
        places.push_back({(fan.isLeft ? 1 : -1) * radius * std::cos(angle), radius * std::sin(angle)});
    }
    return places;
}

void CornerMenu::Open() {
    if (isOpened_ || transitionSteps_ > 0) return;
    const auto items = ChooseItems();
    const auto places = PlacesFor(int(items.size()), {RadiusFor(items), maxButtonsInARow_, isLeft_});
    StartTransition(true);
    AddDim();
    for (std::size_t i = 0; i < items.size(); ++i) MoveItem(*items[i], places[i], 1);
    OnMenuExpand(true);
}

void CornerMenu::Close() {
    if (!isOpened_ || transitionSteps_ > 0) return;
    StartTransition(false);
    RemoveDim();
    for (const auto& item : optionButtons_)
        if (item)
            MoveItem(*item, {}, 0);
        else
            FinishStep();
    OnMenuExpand(false);
}

void CornerMenu::StartTransition(bool opens) {
    const auto* scene = CurrentScene::Get();
    const int lift = scene ? scene->ChatBaseSortingLayer() : 0;
    Extensions::MiscExt::IncSortingOrderRecursively(Object(), opens ? lift : -lift);
    transitionSteps_ = int(optionButtons_.size()) + 1;
    isOpened_ = opens;
    container_->EnableInput(opens);
    container_->SetEnabled(false);
    RunAction(
        NodeActionScaleTo::Create(MoveTime, opens ? 1.025f : 1.f, true)->SetInterpolator(Interpolator::BounceOutInst));
    UpdateNotificationIcon();
}

void CornerMenu::MoveItem(Button& item, engine::Vec2 place, float scale) {
    const auto& bounce = Interpolator::BounceOutInst;
    const auto both = NodeActionParallel::Create({NodeActionMoveTo::Create(MoveTime, place, false, bounce),
                                                  NodeActionScaleTo::Create(MoveTime, scale)->SetInterpolator(bounce)});
    RunAction(both->OnEnd({*this, [this](NodeAction&) { FinishStep(); }}), item);
    if (auto* own = dynamic_cast<CornerMenuButton*>(&item)) own->OnCornerMenuExpand(isOpened_);
}

void CornerMenu::FinishStep() {
    if (transitionSteps_ > 0 && --transitionSteps_ == 0 && isOpened_) container_->SetEnabled(true);
}

void CornerMenu::AddDim() {
    const engine::Color color{10 / 255.f, 10 / 255.f, 10 / 255.f, 1};
    engine::SceneObject& dim = RenderUtils::CreateDim(color, Extensions::MiscExt::GetSortingLayer(*this), true);
    dim.SetName("DIM");
    Extensions::MiscExt::SetSortingOrder(dim, Extensions::MiscExt::GetLowestSortingOrderInChildren(*this) - 4);
    dim_ = &dim;
    auto& node = dim.GetOrAdd<Node>();
    node.SetOpacity(0);
    node.RunAction(
        NodeActionAlphaTo::Create(DimTime, DimOpacity)->OnEnd({*this, [this](NodeAction&) { FinishStep(); }}));
}

void CornerMenu::RemoveDim() {
    if (!dim_) return FinishStep();
    dim_->Get<Node>()->RunAction(NodeActionAlphaTo::Create(DimTime, 0)->OnEnd({*this, [this](NodeAction&) {
                                                                                   if (dim_) dim_->Destroy();
                                                                                   FinishStep();
                                                                               }}));
}

void CornerMenu::UpdateNotificationIcon() {
    int unread = 0;
    for (const auto* item : Children::GetAll<IUnreadCount>(Object(), true)) unread += item->GetUnreadCount();
    badge_.SetCount(isOpened_ ? 0 : unread);
}

void BoostersButton::Describe(engine::ClassBuilder<BoostersButton>& type) { type.Base<CornerMenuButton>(); }

}  // namespace KestrowLib

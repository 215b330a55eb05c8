#include "client/screens/legacy_ui/controls/tab_widget.h"

#include <algorithm>

#include "client/base/util/engine/screen_utils.h"
#include "client/screens/legacy_ui/actions/node_actions.h"

namespace KestrowLib {

std::vector<engine::EnumValue> EnumNames(TabAnimationType*) {
    return {{"None", 0}, {"Fade", 1}, {"MoveHorizontal", 2}, {"MoveVertical", 3}};
}

// A tab

void TabButton::Describe(engine::ClassBuilder<TabButton>& type) {
    type.Base<CheckBox>()
        .Field("content", &TabButton::content_)
        .Field("virtualDiamondPosition", &TabButton::virtualDiamondPosition_)
        .Field("overrideInputOrder", &TabButton::overrideInputOrder_)
        .Field("moveAnimation", &TabButton::moveAnimation_)
        .Field("changeOrderInLayer", &TabButton::changeOrderInLayer_)
        .Field("orderIncrementation", &TabButton::orderIncrementation_)
        .Field("selectedOffset", &TabButton::selectedOffset_);
}

void TabButton::OnAwake() {
    CheckBox::OnAwake();
    initialPosition_ = Transform().LocalPosition();
    if (content_) content_->Object().SetActive(false);
}

void TabButton::Init(TabWidget& parentTab, bool isSelected) {
    tabWidget_ = &parentTab;
    SetChecked(isSelected, false);
}

void TabButton::Check(bool animate) {
    CheckBox::Check(animate);
    MoveUp(animate);
    Raise(true);
    if (tabWidget_) tabWidget_->OnTabButtonSelected(*this);
}

void TabButton::Uncheck(bool animate) {
    CheckBox::Uncheck(animate);
    if (animate) MoveUp(true);
    Raise(false);
}

void TabButton::ToggleChecked() {
    if (!IsChecked() && !(tabWidget_ && tabWidget_->InTransition())) CheckBox::ToggleChecked();
}

void TabButton::MoveUp(bool animate) {
    if (!moveAnimation_) return;
    const engine::Vec3 place = IsChecked() ? initialPosition_ + selectedOffset_ : initialPosition_;
    StopAction<NodeActionMoveTo>();
    if (animate && tabWidget_ && IsActiveInHierarchy())
        RunAction(NodeActionMoveTo::Create(2 * tabWidget_->AnimationTime(), place.Xy()));
    else
        Transform().SetLocalPosition(place);
}

void TabButton::Raise(bool raised) {
    if (!changeOrderInLayer_ || raised == isRaised_) return;
    isRaised_ = raised;
    Extensions::MiscExt::IncSortingOrderRecursively(*this, raised ? orderIncrementation_ : -orderIncrementation_);
}

engine::Vec2 TabButton::WayOut(TabAnimationDirection direction) const {
    const engine::OwnSpace space(content_->Transform());
    const engine::Vec2 content = Extensions::MiscExt::GetMaxBounds(*content_).size.Xy();
    const engine::Vec2 way = content + ScreenUtils::GetScreenRect().Size() * 0.5f;
    switch (direction) {
        case TabAnimationDirection::Left:
            return {-way.x, 0};
        case TabAnimationDirection::Right:
            return {way.x, 0};
        case TabAnimationDirection::Top:
            return {0, way.y};
        default:
            return {0, -way.y};
    }
}

void TabButton::MoveContent(engine::Vec2 from, engine::Vec2 to, const Finished& onFinished) {
    content_->Transform().SetLocalPosition({from, 0});
    Animate(NodeActionMoveTo::Create(tabWidget_->AnimationTime(), to), onFinished);
}

void TabButton::Animate(const NodeActionPtr& action, const Finished& onEnd) {
    const auto end = [tabs = tabWidget_, onEnd](NodeAction&) {
        if (tabs->IsAlive()) onEnd();
    };
    tabWidget_->RunAction(action->OnEnd({*tabWidget_, end}), *content_);
}

void TabButton::ShowTabContent(const Finished& onFinished, TabAnimationDirection direction) {
    if (!tabWidget_ || !content_) return onFinished();
    content_->Object().SetActive(true);
    const engine::Vec2 place = content_->Initial().InitialPosition.Xy();
    switch (tabWidget_->AnimationType()) {
        case TabAnimationType::None:
            return onFinished();
        case TabAnimationType::Fade:
            content_->Transform().SetLocalPosition({place, 0});
            content_->SetOpacity(0);
            return Animate(NodeActionFadeIn::Create(tabWidget_->AnimationTime()), onFinished);
        // It comes from the other side than the old one has left to; from above or below it is the same side.
        case TabAnimationType::MoveHorizontal:
            return MoveContent(place - WayOut(direction), place, onFinished);
        case TabAnimationType::MoveVertical:
            return MoveContent(place + WayOut(direction), place, onFinished);
    }
}

void TabButton::HideTabContent(const Finished& onFinished, TabAnimationDirection direction) {
    if (!tabWidget_ || !content_) return onFinished();
    const Finished onHidden{*tabWidget_, [content = content_, onFinished] {
                                Extensions::MiscExt::SetActive(content, false);
                                onFinished();
                            }};
    const engine::Vec2 place = content_->Initial().InitialPosition.Xy();
    switch (tabWidget_->AnimationType()) {
        case TabAnimationType::None:
            return onHidden();
        case TabAnimationType::Fade:
            return Animate(NodeActionFadeOut::Create(tabWidget_->AnimationTime()), onHidden);
        default:
            return MoveContent(place, place + WayOut(direction), onHidden);
    }
}

// All of them

void TabWidget::Describe(engine::ClassBuilder<TabWidget>& type) {
    type.Base<Node>()
        .Field("defaultTab", &TabWidget::defaultTab_)
        .Field("diamond", &TabWidget::diamond_)
        .Field("animationType", &TabWidget::animationType_)
        .Field("animationTime", &TabWidget::animationTime_);
}

void TabWidget::OnAwake() {
    Node::OnAwake();
    animationTime_ = std::max(0.f, animationTime_);
}

void TabWidget::OnStart() {
    Node::OnStart();
    for (TabButton* tab : Children::GetAll<TabButton>(*this, true)) tab->Init(*this, tab == defaultTab_.Get());
    currentTab_ = defaultTab_;
}

void TabWidget::OnTabButtonSelected(TabButton& tab) {
    if (inTransition_ || &tab == currentTab_.Get()) return;
    inTransition_ = true;
    for (TabButton* other : Children::GetAll<TabButton>(*this, true))
        if (other != &tab) other->SetChecked(false);
    const TabAnimationDirection direction = GetDirection(currentTab_.Get(), tab);
    const TabButton::Finished complete{*this, [this, next = engine::Ref(&tab)] { OnTabChangeCompleted(next.Get()); }};
    const TabButton::Finished show{*this, [next = engine::Ref(&tab), complete, direction] {
                                       next ? next->ShowTabContent(complete, direction) : complete();
                                   }};
    currentTab_ ? currentTab_->HideTabContent(show, direction) : show();
    TryMoveDiamond(tab);
}

TabAnimationDirection TabWidget::GetDirection(const TabButton* from, const TabButton& to) const {
    using enum TabAnimationDirection;
    const bool isHorizontal = animationType_ == TabAnimationType::MoveHorizontal;
    if (animationType_ == TabAnimationType::Fade) return Left;
    if (!from) return isHorizontal ? Left : Top;
    const engine::OwnSpace space(Transform());
    const engine::Vec3 old = from->GetMaxBounds().center, next = to.GetMaxBounds().center;
    if (isHorizontal) return old.x < next.x ? Left : Right;
    return old.y > next.y ? Top : Bottom;
}

/// None when it has gone meanwhile.
void TabWidget::OnTabChangeCompleted(TabButton* tab) {
    TabButton* old = currentTab_ ? currentTab_.Get() : defaultTab_.Get();
    TabButton* before = currentTab_.Get();
    currentTab_ = tab;
    inTransition_ = false;
    if (!tab) return;
    OnTabChanged(before, tab);
    if (old && old->Content()) old->Content()->OnTabChangedCompleted(false);
    if (tab->Content()) tab->Content()->OnTabChangedCompleted(true);
}

void TabWidget::TryMoveDiamond(const TabButton& tab) {
    constexpr float Seconds = 0.125f;
    if (!diamond_ || !tab.VirtualDiamondPosition()) return;
    const engine::Transform* around = diamond_->Transform().Parent();
    const engine::Transform& target = *tab.VirtualDiamondPosition();
    const engine::Vec2 place = (around ? target.To(*around).Translation() : target.Position()).Xy();
    auto* marker = diamond_->Get<Node>();
    if (!marker) marker = &diamond_->Add<Node>();
    marker->StopAction<NodeActionMoveTo>();
    marker->RunAction(NodeActionMoveTo::Create(Seconds, place, false, Interpolator::FadeInst));
}

void TabContent::Describe(engine::ClassBuilder<TabContent>& type) { type.Base<Node>(); }

}  // namespace KestrowLib

#include "client/features/lobby/item_selection_scroll.h"

#include <algorithm>
#include <cmath>

#include "engine/app/application.h"
#include "engine/render/canvas.h"
#include "engine/render/screen.h"

namespace TandrelRudivirod::Presentation {

void ItemSelectionScroll::Describe(ClassBuilder<ItemSelectionScroll>& type) {
    type.Base<Actor>()
        .Field("scrollView", &ItemSelectionScroll::scrollView_)
        .Field("sideScale", &ItemSelectionScroll::sideScale_)
        .Field("showsAll", &ItemSelectionScroll::showsAll_)
        .Field("hasLyingNeighbour", &ItemSelectionScroll::hasLyingNeighbour_);
}

void ItemSelectionScroll::OnAwake() {
    Actor::OnAwake();
    if (!scrollView_) throw engine::EngineException("A row of panels needs its list: " + Object().Path());
    scrollView_->Controller = this;
    scrollView_->OnScrolled.AddListener<&ItemSelectionScroll::OnScrolled>(this);
}

void ItemSelectionScroll::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    // Whatever it was doing: it rests while nobody looks.
    if (!active && scrollView_ && panel_ >= 0) StandOn(panel_);
}

// The data

void ItemSelectionScroll::Reload() {
    ClearData();
    Instantiate();
    Load();
}

engine::Task<> ItemSelectionScroll::Load() {
    const int load = ++loads_;
    isLoading_ = true;
    co_await LoadData(load);
    if (IsNewest(load)) isLoading_ = false;
}

void ItemSelectionScroll::Instantiate() {
    panel_ = -1;
    scrollView_->Clear();
    scrollView_->RefreshData(0);
    Fit();
}

// The row

void ItemSelectionScroll::Frame() {
    const auto* const own = Transform().AsRect();
    if (!own || own->Size() == fittedInto_) return;
    fittedInto_ = own->Size();
    Fit();
}

void ItemSelectionScroll::Fit() {
    constexpr float Gap = 16, NarrowestColumn = 290, WidestColumn = 400, NarrowestLine = 840, HighestLine = 190;
    const auto count = float(scrollView_->VisibleViewItems().size());
    const auto share = [count](float room) { return (room - Gap * (count - 1)) / count; };
    cell_ = step_ = {};
    if (showsAll_ && count > 0 && engine::Application::Current().Get<engine::Screen>().Aspect() > 1) {
        if (share(fittedInto_.x) >= NarrowestColumn)
            cell_ = {std::min(WidestColumn, share(fittedInto_.x)), fittedInto_.y};
        step_ = {cell_.x + Gap, 0};
    } else if (showsAll_ && count > 0 && fittedInto_.x >= NarrowestLine) {
        cell_ = {fittedInto_.x, std::min(HighestLine, share(fittedInto_.y))};
        step_ = {0, -cell_.y - Gap};
    }
    FitRow();
    if (auto* area = scrollView_->Get<engine::ScrollArea>()) area->SetEnabled(!AreAllSeen());
    scrollView_->SwipeConfig.Enabled = !AreAllSeen();
    panel_ = -1;
    Arrange(scrollView_->ScrollPosition());
}

/// As large as the screen allows: the neighbours can still be seen.
void ItemSelectionScroll::FitRow() {
    constexpr float Margin = 48, Width = 0.68f, Largest = 1.3f, Smallest = 0.7f;
    auto& row = scrollView_->Object().MakeTransform<engine::RectTransform>();
    const float fitting = std::min((fittedInto_.y - Margin) / row.Size().y, fittedInto_.x * Width / row.Size().x);
    const float scale = AreAllSeen() ? 1 : std::clamp(fitting, Smallest, Largest);
    row.SetLocalScale({scale, scale, 1});
    if (auto* touched = scrollView_->Get<engine::TouchArea>()) touched->SetSize(fittedInto_ / scale);
}

void ItemSelectionScroll::Arrange(float position) {
    AreAllSeen() ? ArrangeAll(position) : ArrangeInRow(position);
    const int last = int(scrollView_->VisibleViewItems().size()) - 1;
    Focus(last < 0 ? -1 : std::clamp(int(std::lround(position / Step())), 0, last));
}

/// Wherever the list is.
void ItemSelectionScroll::ArrangeAll(float position) {
    const auto& row = static_cast<const engine::RectTransform&>(scrollView_->Transform());
    const auto& panels = scrollView_->VisibleViewItems();
    for (const auto& panel : panels) {
        if (!panel) continue;
        const engine::Vec2 place = step_ * (float(panel->ViewIndex) - float(panels.size() - 1) / 2);
        auto& rectangle = panel->Object().MakeTransform<engine::RectTransform>();
        rectangle.SetPivot({0.5f, 0.5f});
        rectangle.SetSizeDelta({cell_.x, cell_.y - row.Size().y});
        rectangle.SetAnchoredPosition({position + row.Size().x / 2 + place.x, place.y});
        rectangle.SetLocalScale({1, 1, 1});
        if (auto* group = panel->Get<engine::CanvasGroup>()) group->SetAlpha(1);
    }
}

bool ItemSelectionScroll::HasNeighbour() const {
    return hasLyingNeighbour_ && engine::Application::Current().Get<engine::Screen>().Aspect() > 1;
}

/// Nothing is seen on the left of a panel that rests beside a neighbour: it moves there, and leaves its room to the
/// next one. The last stays in the middle.
float ItemSelectionScroll::Shift(float position) const {
    const float free = fittedInto_.x / scrollView_->Transform().LocalScale().x - scrollView_->ViewportSize();
    const float panelsAfter = float(scrollView_->VisibleViewItems().size()) - 1 - position / Step();
    return HasNeighbour() ? -std::max(0.f, free / 2) * std::clamp(panelsAfter, 0.f, 1.f) : 0;
}

/// The further a panel is from the middle, the smaller. The gaps between them stay the same. What stands on the
/// left is never covered: panels fade before they come there.
void ItemSelectionScroll::ArrangeInRow(float position) {
    constexpr float FadeWidth = 24;
    const float width = scrollView_->ViewportSize(), rowScale = scrollView_->Transform().LocalScale().x;
    const float shift = Shift(position);
    const auto& panels = scrollView_->VisibleViewItems();
    for (const auto& panel : panels) {
        if (!panel) continue;
        const float place = Step() * float(panel->ViewIndex);
        const float distance = (place - position) / Step();
        const float scale = std::lerp(1.f, sideScale_, std::min(1.f, std::abs(distance)));
        const float closer = (1 - sideScale_) * width * (distance - std::clamp(distance, -0.5f, 0.5f));
        auto& rectangle = panel->Object().MakeTransform<engine::RectTransform>();
        rectangle.SetPivot({0.5f, 0.5f});
        rectangle.SetSizeDelta({width, 0});
        rectangle.SetAnchoredPosition({place + width / 2 - closer + shift, 0});
        rectangle.SetLocalScale({scale, scale, 1});
        const float left = (place - closer + shift - position - width * scale / 2) * rowScale + fittedInto_.x / 2;
        auto* const group = panel->Get<engine::CanvasGroup>();
        if (group) group->SetAlpha(HasNeighbour() ? std::clamp(1 + left / FadeWidth, 0.f, 1.f) : 1);
    }
}

/// In a row only what is in the middle can be touched.
void ItemSelectionScroll::Focus(int panel) {
    if (panel == std::exchange(panel_, panel)) return;
    const auto panels = scrollView_->VisibleViewItems();  // whoever hears of it may make others
    for (const auto& each : panels) {
        if (!each) continue;
        const bool isInMiddle = each->ViewIndex == panel;
        if (auto* group = each->Get<engine::CanvasGroup>()) group->SetTakesTouches(isInMiddle || AreAllSeen());
        auto* const part = dynamic_cast<IFocusPanel*>(each.Get());
        if (part) isInMiddle ? part->OnFocus() : AreAllSeen() ? part->OnBeside() : part->OnUnfocus();
    }
    if (panel >= 0) OnPanelChanged.InvokeSafe(panel);
}

void ItemSelectionScroll::StandOn(int panel) {
    using Easing = Kestrow::SDK::UI::BaseScrollView::EasingFunction;
    scrollView_->MoveToByTime(panel, 0, 0, false, Easing::None, 0);  // ends one that is under way
    Arrange(scrollView_->ScrollPosition());  // it may be out of sight, and hears of nothing then
}

void ItemSelectionScroll::GoTo(int panel) {
    if (panel_ < 0 || !IsActive()) return;
    scrollView_->Snap();  // it may be on its way: from here on it counts from the nearest one
    if (panel != panel_) scrollView_->Snap(panel - panel_);
}

void ItemSelectionScroll::Tapped(const engine::TouchEvent& event) {
    const float place =
        scrollView_->Transform().InverseTransformPoint(event.world).x - Shift(scrollView_->ScrollPosition());
    if (!AreAllSeen() && std::abs(place) > Step() / 2) GoTo(panel_ + (place > 0 ? 1 : -1));
}

}  // namespace TandrelRudivirod::Presentation

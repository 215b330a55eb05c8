#include "engine/ui/scroll_snap.h"

#include <algorithm>
#include <cmath>

#include "engine/app/application.h"
#include "engine/render/canvas.h"

namespace engine {
namespace {

/// Canvas units a second from which on a finger throws the row.
constexpr float FlickSpeed = 250;
/// How quickly it comes to rest: most of the way in this many seconds.
constexpr float SettleSeconds = 0.07f;
constexpr float AtRest = 0.5f;

void SetPosition(ScrollArea& area, float position) { area.SetPosition({position, area.Position().y}); }

}  // namespace

void ScrollSnap::Describe(ClassBuilder<ScrollSnap>& type) {
    type.Base<Component>().Field("spacing", &ScrollSnap::spacing_).Field("sideScale", &ScrollSnap::sideScale_);
}

void ScrollSnap::Refresh() {
    const auto* area = Get<ScrollArea>();
    panels_.clear();
    if (area && area->Content())
        for (const auto& child : area->Content()->Object().Children())
            if (child->IsActive() && !child->IsDestroyed()) panels_.push_back(child.get());
    panel_ = target_ = dragStart_ = -1;
    Arrange();
    if (panels_.empty()) return;
    SetPosition(*Get<ScrollArea>(), 0);
    Follow(0);
}

void ScrollSnap::Arrange() {
    auto* const area = Get<ScrollArea>();
    const auto* view = dynamic_cast<const RectTransform*>(&Transform());
    arrangedFor_ = view ? view->Size().x : 0;
    seen_ = -1;
    if (!area || !area->Content() || panels_.empty()) return;
    const auto* first = dynamic_cast<const RectTransform*>(&panels_.front()->Transform());
    step_ = (first ? first->Size().x : 0) + spacing_;
    RectTransform& content = *area->Content();
    content.SetSizeDelta({arrangedFor_ + step_ * float(panels_.size() - 1), content.SizeDelta().y});
    for (std::size_t i = 0; i < panels_.size(); ++i)
        if (panels_[i]) panels_[i]->Transform().SetLocalPosition({arrangedFor_ / 2 + step_ * float(i), 0, 0});
}

int ScrollSnap::Nearest(float position) const {
    if (panels_.empty() || step_ <= 0) return -1;
    return std::clamp(int(std::lround(position / step_)), 0, Count() - 1);
}

void ScrollSnap::GoTo(int panel) {
    if (!panels_.empty()) target_ = std::clamp(panel, 0, Count() - 1);
}

/// Where the finger has left it, or the next one the way that it was thrown.
void ScrollSnap::ChooseTarget(const ScrollArea& area) {
    const float speed = area.Velocity().x;
    const int nearest = Nearest(area.Position().x);
    const int thrown = speed > FlickSpeed ? dragStart_ + 1 : speed < -FlickSpeed ? dragStart_ - 1 : nearest;
    GoTo(speed > 0 ? std::max(thrown, nearest) : std::min(thrown, nearest));
    dragStart_ = -1;
}

void ScrollSnap::Frame() {
    auto* const area = Get<ScrollArea>();
    if (!area || panels_.empty()) return;
    const auto* view = dynamic_cast<const RectTransform*>(&Transform());
    if (view && view->Size().x != arrangedFor_) {
        Arrange();
        SetPosition(*area, step_ * float(panel_));
    }
    if (area->IsDragged()) {
        if (dragStart_ < 0) dragStart_ = panel_;
        target_ = -1;
    } else if (dragStart_ >= 0) {
        ChooseTarget(*area);
    }
    float position = area->Position().x;
    if (target_ >= 0) {
        const float way = step_ * float(target_) - position;
        const float seconds = Application::Current().Clock().UnscaledDelta();
        const bool isThere = std::abs(way) < AtRest;
        position += isThere ? way : way * (1 - std::exp(-seconds / SettleSeconds));
        if (isThere) target_ = -1;
        area->SetVelocity({});
        SetPosition(*area, position);
    }
    Follow(position);
}

void ScrollSnap::Follow(float position) {
    if (position == seen_) return;
    seen_ = position;
    for (std::size_t i = 0; i < panels_.size(); ++i) {
        if (!panels_[i]) continue;
        const float distance = std::min(1.f, std::abs(step_ * float(i) - position) / step_);
        const float scale = Lerp(1.f, sideScale_, distance);
        panels_[i]->Transform().SetLocalScale({scale, scale, 1});
    }
    Tell(Nearest(position));
}

void ScrollSnap::Tell(int panel) {
    if (panel == panel_) return;
    panel_ = panel;
    const auto panels = panels_;  // whoever hears of it may make others
    for (std::size_t i = 0; i < panels.size(); ++i) {
        if (!panels[i]) continue;
        const bool isInMiddle = int(i) == panel;
        if (auto* group = panels[i]->Get<CanvasGroup>()) group->SetTakesTouches(isInMiddle);
        for (ISnapPanel* part : panels[i]->GetAll<ISnapPanel>()) part->SnapChanged(isInMiddle);
    }
    const auto listeners = listeners_;
    for (const auto& listener : listeners) listener(panel);
}

void ScrollSnap::Tapped(const TouchEvent& event) {
    const float place = Transform().InverseTransformPoint(event.world).x;
    if (std::abs(place) > step_ / 2) GoTo(panel_ + (place > 0 ? 1 : -1));
}

}  // namespace engine

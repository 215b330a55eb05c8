/*
 * Couples scroll areas that move together or lie within one another. ScrollLinker subscribes to
 * another area and copies each normalized position to the area on its own object.
 * ScrollConflictResolver compares the axes of a drag when it begins; if it is handed over, the
 * handlers beside the parent area get its events until it ends, and the own area is disabled
 * meanwhile.
 */
#include "client/screens/views/kit/scroll_coordination.h"

#include <algorithm>
#include <cmath>

namespace Kestrow::SDK::UI {

using engine::ScrollArea;

void ScrollLinker::Describe(engine::ClassBuilder<ScrollLinker>& type) {
    type.Base<UIActor>().Field("clamp", &ScrollLinker::Clamp).Field("controlScrollRect", &ScrollLinker::control_);
}

void ScrollLinker::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    if (!control_) return;
    const auto follow = engine::Delegate<void(const engine::Vec2&)>::Of<&ScrollLinker::Follow>(this);
    // Removed first in either case, so that being activated twice doesn't subscribe twice.
    control_->RemoveChanged(follow);
    if (active) control_->OnChanged(follow);
}

// Unsubscribes while control_ is still the old area, then subscribes to the new one if this is
// running. Null ends the following.
void ScrollLinker::SetControlScrollRect(ScrollArea* scroll) {
    OnActiveChanged(false);
    control_ = scroll;
    OnActiveChanged(IsRunning());
}

void ScrollLinker::Follow(const engine::Vec2& position) {
    ScrollArea* const own = Get<ScrollArea>();
    if (!own) return;
    const auto clamped = [this](float value) { return Clamp ? std::clamp(value, 0.f, 1.f) : value; };
    own->SetNormalizedPosition({clamped(position.x), clamped(position.y)});
}

void ScrollConflictResolver::Describe(engine::ClassBuilder<ScrollConflictResolver>& type) {
    type.Base<UIActor>()
        .Field("parentScrollRect", &ScrollConflictResolver::parent_)
        .Field("scrollRect", &ScrollConflictResolver::own_);
}

void ScrollConflictResolver::DragBegan(const engine::TouchEvent& event) {
    ScrollArea* const own = Own();
    const engine::Vec2 way = event.pointer.position - event.pointer.pressPosition;
    const float x = std::abs(way.x), y = std::abs(way.y);
    // On a vertical list a drag of 30 across and 10 along is handed over; a tie stays here.
    isHandedOver_ = parent_ && own && (own->Vertical ? x > y : y > x);
    if (own) own->SetEnabled(!isHandedOver_);
    TellParent(&engine::IDragHandler::DragBegan, event);
}

void ScrollConflictResolver::Dragged(const engine::TouchEvent& event) {
    TellParent(&engine::IDragHandler::Dragged, event);
}

void ScrollConflictResolver::DragEnded(const engine::TouchEvent& event) {
    // Comes before the flag is cleared, since TellParent does nothing without it.
    TellParent(&engine::IDragHandler::DragEnded, event);
    if (!std::exchange(isHandedOver_, false)) return;
    if (ScrollArea* const own = Own()) own->SetEnabled(true);
}

void ScrollConflictResolver::TellParent(void (engine::IDragHandler::*step)(const engine::TouchEvent&),
                                        const engine::TouchEvent& event) {
    if (!isHandedOver_ || !parent_) return;
    for (engine::IDragHandler* handler : parent_->Object().GetAll<engine::IDragHandler>()) (handler->*step)(event);
}

}  // namespace Kestrow::SDK::UI

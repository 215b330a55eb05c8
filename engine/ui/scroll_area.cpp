#include "engine/ui/scroll_area.h"

#include <algorithm>
#include <cmath>

#include "engine/app/application.h"

namespace engine {
namespace {

/// What is left of the speed after a second.
constexpr float SpeedKept = 0.135f;
/// Canvas units a second below which it rests.
constexpr float Rest = 1;
/// How quickly it springs back: most of the way in this many seconds.
constexpr float SpringSeconds = 0.1f;
constexpr float Near = 0.5f;

/// Pulled over an end it follows more slowly, and never further than a screen.
float Stretch(float excess, float size) {
    if (excess == 0 || size <= 0) return 0;
    return (1 - 1 / (std::abs(excess) * 0.55f / size + 1)) * size * (excess < 0 ? -1.f : 1.f);
}

}  // namespace

void ScrollArea::Describe(ClassBuilder<ScrollArea>& type) {
    type.Base<Component>()
        .Field("content", &ScrollArea::content_)
        .Field("horizontal", &ScrollArea::Horizontal)
        .Field("vertical", &ScrollArea::Vertical)
        .Field("inertia", &ScrollArea::Inertia);
}

void ScrollArea::EnabledChanged(bool enabled) {
    if (enabled) return;
    pointer_ = -1;
    velocity_ = {};
}

const Rect& ScrollArea::View() const {
    static const Rect Nothing;
    const auto* rectangle = Transform().AsRect();
    return rectangle ? rectangle->LocalRect() : Nothing;
}

Vec2 ScrollArea::Position() const {
    if (!content_) return {};
    const Rect& view = View();
    const Rect& all = content_->LocalRect();
    const Vec2 place = content_->LocalPosition().Xy();
    return {view.x - (place.x + all.x), place.y + all.Max().y - view.Max().y};
}

void ScrollArea::SetPosition(const Vec2& position) {
    const Vec2 way = position - Position();
    MoveBy(way);
    dragPosition_ += way;
    last_ += way;  // it has no speed from that
}

void ScrollArea::MoveBy(const Vec2& way) {
    if (content_ && !(way == Vec2{})) content_->SetAnchoredPosition(content_->AnchoredPosition() + Vec2{-way.x, way.y});
}

Vec2 ScrollArea::Range() const {
    if (!content_) return {};
    const Vec2 hidden = content_->Size() - View().Size();
    return {std::max(hidden.x, 0.f), std::max(hidden.y, 0.f)};
}

Vec2 ScrollArea::NormalizedPosition() const {
    const Vec2 range = Range(), position = Position();
    return {range.x > 0 ? position.x / range.x : 0, range.y > 0 ? 1 - position.y / range.y : 1};
}

void ScrollArea::SetNormalizedPosition(const Vec2& position) {
    const Vec2 range = Range(), now = Position();
    SetPosition({Horizontal ? range.x * position.x : now.x, Vertical ? range.y * (1 - position.y) : now.y});
}

Vec2 ScrollArea::Excess(const Vec2& position) const {
    const Vec2 range = Range();
    return {position.x - std::clamp(position.x, 0.f, range.x), position.y - std::clamp(position.y, 0.f, range.y)};
}

// The finger

bool ScrollArea::StopsUnder(const TouchEvent&) {
    const bool wasTooFast = velocity_.Length() > SlowEnoughToAim;
    velocity_ = {};
    return wasTooFast;
}

void ScrollArea::DragBegan(const TouchEvent& event) {
    pointer_ = event.pointer.id;
    dragStart_ = Transform().InverseTransformPoint(event.world).Xy();
    dragPosition_ = Position();
    velocity_ = {};
}

void ScrollArea::Dragged(const TouchEvent& event) {
    if (event.pointer.id != pointer_) return;
    const Vec2 way = Transform().InverseTransformPoint(event.world).Xy() - dragStart_;
    Vec2 wanted = dragPosition_ + Vec2{Horizontal ? -way.x : 0, Vertical ? way.y : 0};
    const Vec2 excess = Excess(wanted);
    const Vec2 size = View().Size();
    wanted = wanted - excess + Vec2{Stretch(excess.x, size.x), Stretch(excess.y, size.y)};
    MoveBy(wanted - Position());
}

void ScrollArea::DragEnded(const TouchEvent&) { pointer_ = -1; }

// On its own

void ScrollArea::MoveAlong(float Vec2::*axis, float seconds) {
    Vec2 position = Position();
    const float excess = Excess(position).*axis;
    if (std::abs(excess) > 0) {
        const float back = std::abs(excess) < Near ? excess : excess * (1 - std::exp(-seconds / SpringSeconds * 2));
        position.*axis -= back;
        velocity_.*axis = 0;
        return SetPosition(position);
    }
    if (velocity_.*axis == 0) return;
    velocity_.*axis = Inertia ? velocity_.*axis * std::pow(SpeedKept, seconds) : 0;
    if (std::abs(velocity_.*axis) < Rest) velocity_.*axis = 0;
    position.*axis += velocity_.*axis * seconds;
    SetPosition(position);
}

void ScrollArea::Frame() {
    const float seconds = Application::Current().Clock().UnscaledDelta();
    if (!content_ || seconds <= 0) return;
    const Vec2 now = Position();
    if (IsDragged()) {
        // A finger that rests before it leaves throws nothing.
        const float share = std::min(seconds * 10, 1.f);
        velocity_ = velocity_ + ((now - last_) / seconds - velocity_) * share;
        if (!Horizontal) velocity_.x = 0;
        if (!Vertical) velocity_.y = 0;
    } else {
        if (Horizontal) MoveAlong(&Vec2::x, seconds);
        if (Vertical) MoveAlong(&Vec2::y, seconds);
    }
    last_ = Position();
}

void ScrollArea::LateFrame() {
    const Vec2 position = Position();
    if (wasTold_ && position == told_) return;
    told_ = position;
    wasTold_ = true;
    const Vec2 normalized = NormalizedPosition();
    for (std::size_t i = 0; i < listeners_.size(); ++i) {
        const auto listener = listeners_[i];  // it may take others away
        listener(normalized);
    }
}

}  // namespace engine

/*
 * Turns finger moves into scroll steps, and lets the content fly on and spring back once the
 * finger lifts. A touch move sets displacement_, UpdateScroll applies it to ScrollPosition and
 * derives speed_ from the step, and OnUpdate feeds that speed back through the drag until it dies
 * away. Delegates, where bound, take the place of the built-in rules. The button holds a press
 * back for a moment, so that a drag begun on it can still become a scroll.
 */
#include "client/screens/legacy_ui/lists/scroll_zone.h"

#include <algorithm>

#include "client/base/core/behaviour/update_handlers.h"
#include "engine/app/application.h"
#include "engine/render/screen.h"

namespace KestrowLib {
namespace {

using engine::Vec2;

constexpr float GreatestSpeed = 1800;
/// Units a second from which a finger drags.
constexpr float LeastSpeed = 30;
constexpr float PressDelay = 0.05f;

// Never zero, because UpdateScroll divides by it.
float FrameSeconds() { return std::max(engine::Application::Current().Clock().Delta(), 1e-4f); }
// The signed way back to the limits, zero within them: 120 with limits 0 and 100 gives -20. The
// lower limit must not exceed the upper one, or std::clamp is undefined.
float Beyond(float position, Vec2 limits) { return std::clamp(position, limits.x, limits.y) - position; }

}  // namespace

void ScrollZone::Describe(engine::ClassBuilder<ScrollZone>& type) {
    type.Base<Widget>()
        .Field("dragSlowdown", &ScrollZone::DragSlowdown)
        .Field("movementMultiplier", &ScrollZone::MovementMultiplier)
        .Field("stopIfOutOfBounds", &ScrollZone::StopIfOutOfBounds)
        .Field("shouldLimitScroll", &ScrollZone::ShouldLimitScroll)
        .Field("scrollLimitsX", &ScrollZone::ScrollLimitsX)
        .Field("scrollLimitsY", &ScrollZone::ScrollLimitsY)
        .Field("scrollLimitsSpringDistance", &ScrollZone::ScrollLimitsSpringDistance)
        .Field("scrollLimitsSpringForce", &ScrollZone::ScrollLimitsSpringForce);
}

void ScrollZone::OnAwake() {
    Widget::OnAwake();
    AlwaysCaptureInput = true;
    UpdateHandlers::RegisterUpdateCallback(*this);
}

void ScrollZone::OnTouchBegan(const UITypes::InputData& data) {
    Widget::OnTouchBegan(data);
    MoveEventInside = true;
    lastTouch_ = data.TouchPos;
    displacement_ = {};  // a finger stops what flies
}

void ScrollZone::OnTouchMoved(const UITypes::InputData& data) {
    Widget::OnTouchMoved(data);
    if (StopIfOutOfBounds && !ContainsPoint(data.TouchPos)) return OnTouchEnded(data);
    const Vec2 movement = data.TouchPos - lastTouch_;
    // lastTouch_ stays put until the drag starts, so slow movement adds up from where the finger
    // came down.
    if (!isDragging_ && !CanStartMovement(movement)) return;
    isDragging_ = true;
    displacement_ = HandleMovement(movement);
    if (!IsMoving()) return;
    lastTouch_ = data.TouchPos;
    UpdateScroll();
}

void ScrollZone::OnTouchEnded(const UITypes::InputData& data) {
    Widget::OnTouchEnded(data);
    LetGo();
}

void ScrollZone::UnTouch() {
    Widget::UnTouch();
    LetGo();
}

void ScrollZone::LetGo() {
    MoveEventInside = isDragging_ = false;
    // displacement_ still holds the last step of the finger; if that is too short to count as a
    // drag, no fling follows.
    if (!CanStartMovement(displacement_)) speed_ = {};
}

Vec2 ScrollZone::HandleMovement(Vec2 movement) const {
    return OnHandleMovemenet ? OnHandleMovemenet(movement) : movement * MovementMultiplier;
}

Vec2 ScrollZone::HandleDrag(Vec2 speed) const {
    if (OnHandleDrag) return OnHandleDrag(speed);
    // The speed is capped, then cut: with the default slowdown 3000 becomes 1800 and then 900.
    // OnUpdate calls this only above 0.7, so the length it divides by is not zero.
    const float slower = 1 - std::clamp(DragSlowdown, 0.f, 0.99f);
    return speed * (std::min(speed.Length(), GreatestSpeed) / speed.Length() * slower);
}

bool ScrollZone::CanStartMovement(Vec2 movement) const {
    return OnCanStartMovemenet ? OnCanStartMovemenet(movement) : movement.Length() > LeastSpeed * FrameSeconds();
}

Vec2 ScrollZone::Overshoot() const {
    if (!ShouldLimitScroll) return {};
    return {Beyond(ScrollPosition.x, ScrollLimitsX), Beyond(ScrollPosition.y, ScrollLimitsY)};
}

void ScrollZone::OnUpdate() {
    Widget::OnUpdate();
    if (isDragging_ || IsTouching()) return;
    const Vec2 overshoot = Overshoot();
    // Outside the limits the spring replaces what is left of the fling. With a force of zero the
    // speed is zero too, and the code below goes back in a single step.
    if (overshoot.Length() > 0.7f) speed_ = overshoot * ScrollLimitsSpringForce;
    if (speed_.Length() > 0.7f) {
        speed_ = HandleDrag(speed_);
        displacement_ = speed_ * FrameSeconds();
        return UpdateScroll();
    }
    displacement_ = overshoot;
    if (IsMoving()) UpdateScroll();
    // UpdateScroll has just derived a speed from that last step; left in place, it could start a
    // new fling in the next frame.
    speed_ = displacement_ = {};
}

void ScrollZone::UpdateScroll() {
    const Vec2 before = ScrollPosition;
    ScrollPosition += displacement_;
    if (ShouldLimitScroll) {
        const Vec2 spring = ScrollLimitsSpringDistance;
        ScrollPosition = {std::clamp(ScrollPosition.x, ScrollLimitsX.x - spring.x, ScrollLimitsX.y + spring.x),
                          std::clamp(ScrollPosition.y, ScrollLimitsY.x - spring.y, ScrollLimitsY.y + spring.y)};
        // Only the part really moved counts: at 110, with a limit of 100 and a spring of 20, a
        // step of 30 becomes 10. At the very stop it becomes zero, which takes the speed away and
        // keeps OnScrolled quiet.
        displacement_ = ScrollPosition - before;
    }
    speed_ = displacement_ / FrameSeconds();
    if (!OnScrolled || !IsMoving()) return;
    for (Button* button : Children::GetAllRecursive<Button>(Object(), true)) button->UnTouch();
    OnScrolled(*this);
}

void ScrollZone::ForceDisplacemet(Vec2 displacement) {
    displacement_ = displacement;
    UpdateScroll();
    speed_ = displacement_ = {};
}

// The button

void ButtonScrollBar::Describe(engine::ClassBuilder<ButtonScrollBar>& type) { type.Base<Button>(); }

void ButtonScrollBar::OnAwake() {
    Button::OnAwake();
    MoveEventInside = true;
    UpdateHandlers::RegisterUpdateCallback(*this);
}

void ButtonScrollBar::OnTouchBegan(const UITypes::InputData& data) {
    if (began_ || Selected() || Disabled() || TouchPending()) return;
    Widget::OnTouchBegan(data);
    // Only the Widget part has run so far; the Button part waits here for OnUpdate or
    // OnTouchEnded.
    began_ = data;
    timePressed_ = 0;
}

/// By a hundredth of the screen, or off the button.
bool ButtonScrollBar::HasMoved(Vec2 finger) const {
    // Needs began_ to be set. The division below is a whole one: a width of 1080 allows 10 units.
    const int width = engine::Application::Current().Get<engine::Screen>().Width();
    return !ContainsPoint(finger) || (finger - began_->TouchPos).Length() > float(width / 100);
}

void ButtonScrollBar::OnUpdate() {
    Button::OnUpdate();
    if (!began_ || Selected()) return;
    timePressed_ += FrameSeconds();
    // At 0.02 s a frame the press comes in the third one. began_ stays set, so a later move can
    // still cancel it.
    if (timePressed_ >= PressDelay) Button::OnTouchBegan(*began_);
}

void ButtonScrollBar::OnTouchMoved(const UITypes::InputData& data) {
    if (began_ && HasMoved(data.TouchPos)) UnTouch();
}

void ButtonScrollBar::OnTouchEnded(const UITypes::InputData& data) {
    if (began_ && !Selected()) Button::OnTouchBegan(*began_);  // a quick tap is one too
    began_.reset();
    Button::OnTouchEnded(data);
}

void ButtonScrollBar::UnTouch() {
    began_.reset();
    Button::UnTouch();
}

}  // namespace KestrowLib

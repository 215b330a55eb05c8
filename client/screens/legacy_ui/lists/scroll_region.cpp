/*
 * Moves a content rectangle behind a view by writing its local position, driven by a finger, by
 * leftover speed or a spring, or by a timed move. The touch handlers turn points into the space in
 * which the content moves, and Drag places the content from where it and the finger started.
 * OnLateUpdate measures again, lets MoveOn do the rest while nothing drags, and reports a changed
 * place or size. All of them work from the bounds that UpdateBounds stored last, so it has to run
 * after the content changes and before a position is worked out. An application-wide slot holds
 * the region being dragged and keeps others out that ask for uniqueness.
 */
#include "client/screens/legacy_ui/lists/scroll_region.h"

#include <cmath>

#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "engine/anim/ease.h"
#include "engine/app/application.h"
#include "engine/scene/rect_transform.h"
#include "engine/ui/scroll_area.h"

namespace KestrowLib::UI {

using engine::Bounds;
using engine::Vec2;
using UITypes::InputData;

namespace {

/// A finger that trembles doesn't scroll.
constexpr float DragDistance = 5;

/// The region that is being dragged: there is one at most.
struct CurrentScrolling {
    engine::Ref<ScrollRegion> region;
    // It lives with the application, so code that may run while that is going away asks
    // Application::Exists() first, as LeaveUniqueScroll does.
    static engine::Ref<ScrollRegion>& Region() { return engine::Application::Current().Get<CurrentScrolling>().region; }
};

// The reference lets loops over both axes write into a position or a speed.
float& Part(Vec2& vector, int axis) { return axis == 0 ? vector.x : vector.y; }
float Part(const Vec2& vector, int axis) { return axis == 0 ? vector.x : vector.y; }

/// As a spring without a swing comes to rest within about that time.
float SmoothDamp(float value, float target, float& speed, float smoothTime, float seconds) {
    // The lower bound keeps a time of 0 from dividing by zero; the spring then snaps back almost
    // at once.
    const float omega = 2 / std::max(smoothTime, 0.0001f);
    const float x = omega * seconds;
    // Stands in for exp(-x) and stays between 0 and 1 however long the frame is: x = 1 gives 1 /
    // 2.715 = 0.368.
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const float change = value - target;
    const float drift = (speed + omega * change) * seconds;
    speed = (speed - omega * drift) * decay;
    const float reached = target + (change + drift) * decay;
    // True as long as the target hasn't been passed. From 0 towards 10, a step that reaches 10.5
    // ends at 10 with no speed, so the spring can't swing.
    if ((target - value > 0) != (reached > target)) return reached;
    speed = 0;
    return target;
}

}  // namespace

void ScrollRegion::Describe(engine::ClassBuilder<ScrollRegion>& type) {
    type.Base<UIWidget>()
        .Field("mode", &ScrollRegion::Mode)
        .Field("limit", &ScrollRegion::Limit)
        .Field("dragSlowdown", &ScrollRegion::DragSlowdown)
        .Field("elasticity", &ScrollRegion::Elasticity)
        .Field("elasticCoeficient", &ScrollRegion::ElasticCoeficient)
        .Field("autoMoveDuration", &ScrollRegion::AutoMoveDuration)
        .Field("autoMoveFunction", &ScrollRegion::AutoMoveFunction)
        .Field("useHackUntouch", &ScrollRegion::UseHackUntouch)
        .Field("useWidgetBounds", &ScrollRegion::UseWidgetBounds)
        .Field("useWidgetBoundsOnElements", &ScrollRegion::UseWidgetBoundsOnElements)
        .Field("stopIfOutOfBounds", &ScrollRegion::StopIfOutOfBounds)
        .Field("uniqueScroll", &ScrollRegion::UniqueScroll)
        .Field("dragEnabled", &ScrollRegion::DragEnabled)
        .Field("view", &ScrollRegion::view_)
        .Field("scrollView", &ScrollRegion::scrollView_)
        .Field("content", &ScrollRegion::content_)
        .Field("useProjectSettingsConfig", &ScrollRegion::useProjectSettingsConfig_)
        .Field("decelerationSpeedToEndMove", &ScrollRegion::decelerationSpeedToEndMove_);
}

// Its life

void ScrollRegion::OnAwake() {
    UIWidget::OnAwake();
    PropagateTouch = AlwaysCaptureInput = true;
    viewRect_ = FindRect(view_, "View");
    scrollViewRect_ = FindRect(scrollView_, "ScrollView");
    // Without an area of its own for touches, the view takes them.
    if (!scrollViewRect_) scrollViewRect_ = viewRect_;
    contentRect_ = FindRect(content_, "Content");
    // These two replace whatever the template has set.
    if (useProjectSettingsConfig_) {
        AutoMoveDuration = Settings::BaseGameSettings::Current().AutoMoveDuration;
        AutoMoveFunction = Settings::BaseGameSettings::Current().AutoMoveFunction;
    }
    // Positions are worked out from the stored bounds, so they are filled before the first frame.
    UpdateBounds();
    UpdateHandlers::RegisterUpdateCallback(*this, true);
}

// A transform chosen in the template goes before the child of that name. Null when there is
// neither, which the users of these pointers test for.
AnchorTransform* ScrollRegion::FindRect(const engine::Ref<engine::Transform>& chosen, const char* name) const {
    engine::SceneObject* object = chosen ? &chosen->Object() : GetChildSceneObject(name);
    return object ? &object->GetOrAdd<AnchorTransform>() : nullptr;
}

void ScrollRegion::OnActiveChanged(bool enabled) {
    UIWidget::OnActiveChanged(enabled);
    // Switched off in the middle of a drag it would keep the slot, and other unique regions
    // couldn't be touched.
    if (!enabled) LeaveUniqueScroll();
}

void ScrollRegion::OnDie() {
    LeaveUniqueScroll();
    UIWidget::OnDie();
}

// Its measures

const engine::Transform& ScrollRegion::Space() const {
    // The content's local position is given in its parent's space, so lengths measured there can
    // be added to it without any scaling.
    const engine::Transform* const around = contentRect_ ? contentRect_->Transform().Parent() : nullptr;
    return around ? *around : Transform();
}

/// What is drawn of it, or can be touched.
Bounds ScrollRegion::Measure(const AnchorTransform& object) const {
    // The OwnSpace object lives only within the lambda, so the conversion into Space() beside it
    // is computed outside its lifetime.
    const auto measure = [&] {
        const engine::OwnSpace space(object.Transform());
        return UseWidgetBounds ? object.AnchoredWidgetBounds() : object.AnchoredBounds();
    };
    return object.Transform().To(Space()).TransformBounds(measure());
}

/// A rectangle of a canvas is as large as it says.
Bounds ScrollRegion::MeasureWindow(const AnchorTransform& window) const {
    const auto* rectangle = window.Transform().AsRect();
    if (!rectangle) return Measure(window);
    const engine::Rect& area = rectangle->LocalRect();
    return rectangle->To(Space()).TransformBounds({area.Center(), area.Size()});
}

Bounds ScrollRegion::MeasureContent() const { return contentRect_ ? Measure(*contentRect_) : Bounds(); }

Bounds ScrollRegion::GetViewRectBounds() const {
    return viewRect_ ? Space().LocalToWorld().TransformBounds(MeasureWindow(*viewRect_)) : Bounds();
}

Bounds ScrollRegion::GetScrollViewRectBounds() const {
    return scrollViewRect_ ? Space().LocalToWorld().TransformBounds(MeasureWindow(*scrollViewRect_)) : Bounds();
}

// The real size, whereas contentBounds_ may have been widened to that of the view.
Bounds ScrollRegion::GetContentRectBounds() const { return Space().LocalToWorld().TransformBounds(MeasureContent()); }

/// Content that is smaller than the view counts as large as that; its pivot says on which side it lies.
void ScrollRegion::UpdateBounds() {
    viewBounds_ = viewRect_ ? MeasureWindow(*viewRect_) : Bounds();
    contentBounds_ = MeasureContent();
    // A size of zero is the sign for nothing to scroll, which the callers test as well. It also
    // keeps a missing content from being asked for its pivot below.
    if (contentBounds_.size == engine::Vec3()) return;
    // The edge on the pivot's side stays where it is. View 100, content 60 and pivot 1: the center
    // goes down by 40 * 0.5 = 20 while the size grows by 40, so the upper edge doesn't move.
    // Afterwards nothing counts as hidden on that axis.
    const auto widen = [](float view, float& size, float& center, float pivot) {
        if (view <= size) return;
        center -= (view - size) * (pivot - 0.5f);
        size = view;
    };
    const Vec2 pivot = contentRect_->Pivot;
    widen(viewBounds_.size.x, contentBounds_.size.x, contentBounds_.center.x, pivot.x);
    widen(viewBounds_.size.y, contentBounds_.size.y, contentBounds_.center.y, pivot.y);
}

float ScrollRegion::GetScrollPosition(Axis2D axis) const {
    const int i = int(axis);
    const Vec2 viewMin = viewBounds_.Min().Xy(), contentMin = contentBounds_.Min().Xy();
    const float hidden = Part(contentBounds_.size.Xy(), i) - Part(viewBounds_.size.Xy(), i);
    const float distance = Part(viewMin, i) - Part(contentMin, i);
    // A view from 0 to 100 over content from -150 to 150 hides 200, and gives 150 / 200 = 0.75.
    // Content pulled beyond its end gives less than 0 or more than 1. With nothing hidden the
    // division is avoided, and the answer is one end or the other.
    return hidden > 0 ? distance / hidden : distance > 0 ? 1.f : 0.f;
}

float ScrollRegion::NormalizeLocalPosition(float position, Axis2D axis) const {
    const int i = int(axis);
    const float hidden = Part(contentBounds_.size.Xy(), i) - Part(viewBounds_.size.Xy(), i);
    // With 200 hidden and a pivot of 1, a place 50 below the pivot gives -50 / 200 + 1 = 0.75.
    // This isn't clamped.
    return hidden > 0 && contentRect_ ? position / hidden + Part(contentRect_->Pivot, i) : 0;
}

Vec2 ScrollRegion::NormalizeLocalPosition(Vec2 position) const {
    return {NormalizeLocalPosition(position.x, Axis2D::X), NormalizeLocalPosition(position.y, Axis2D::Y)};
}

Vec2 ScrollRegion::PositionOf(const engine::Transform& part, const engine::Transform& first) const {
    const Vec2 hidden = (contentBounds_.size - viewBounds_.size).Xy();
    // Both parts move with the content, so the way between them is the same wherever it has been
    // scrolled to.
    const Vec2 start = first.To(Space()).Translation().Xy(), way = part.To(Space()).Translation().Xy() - start;
    const Vec2 middle = contentBounds_.center.Xy();
    const auto position = [&](int i) {
        if (Part(hidden, i) <= 0) return 0.f;
        const float begin = Part(start, i) > Part(middle, i) ? 1.f : 0.f;  // a column begins at its upper end
        // In a column that hides 400, a part 100 below the first gives 1 - 100 / 400 = 0.75; one
        // 600 below would give -0.5 and is held at 0.
        return std::clamp(begin + Part(way, i) / Part(hidden, i), 0.f, 1.f);
    };
    return ClearAxis({position(0), position(1)});
}

Vec2 ScrollRegion::ClearAxis(Vec2 vector) const {
    if (Mode == ScrollDirection::Vertical) return {0, vector.y};
    if (Mode == ScrollDirection::Horizontal) return {vector.x, 0};
    return vector;
}

Vec2 ScrollRegion::GetScrollingDirection() const {
    const Vec2 speed = ClearAxis(speed_);
    const float length = speed.Length();
    return length > 0 ? speed / length : Vec2();
}

bool ScrollRegion::ContainsPoint(Vec2 point) const {
    if (UseColliderIfExists()) return UIWidget::ContainsPoint(point);
    return Extensions::MiscExt::Contains2D(GetScrollViewRectBounds(), point);
}

// Positions

void ScrollRegion::SetScrollPosition(float value, Axis2D axis) {
    // The content may have changed since the last frame, and the way is worked out from its
    // present box.
    UpdateBounds();
    if (!contentRect_ || contentBounds_.size == engine::Vec3()) return;
    ReleaseButtons();
    const int i = int(axis);
    const float hidden = Part(contentBounds_.size.Xy(), i) - Part(viewBounds_.size.Xy(), i);
    // At value 0.25 with 200 hidden and the view's edge at 0, the content's lower edge belongs at
    // -50; if it is at -80, the way is 30.
    const float way = Part(viewBounds_.Min().Xy(), i) - hidden * value - Part(contentBounds_.Min().Xy(), i);
    if (!(std::abs(way) > 0.01f)) return;  // nor for a value that is no number
    Vec2 position = contentRect_->LocalPosition();
    Part(position, i) += way;
    // Written directly and not through SetContentPosition, so Mode doesn't hold back an axis here.
    contentRect_->SetLocalPosition(position);
    // A fling's remaining speed would carry the content away from the place just set.
    StopDrag(axis);
    UpdateBounds();
}

void ScrollRegion::SetScrollPosition(Vec2 value) {
    SetScrollPosition(value.x, Axis2D::X);
    SetScrollPosition(value.y, Axis2D::Y);
}

void ScrollRegion::MoveTo(float value, Axis2D axis) {
    // This just notes the move; MoveOn carries it out frame by frame. It replaces one under way on
    // this axis. During a drag it waits, and the next movement of the finger makes Drag let go.
    moves_[std::size_t(axis)] = {GetScrollPosition(axis), value, 0};
    ReleaseButtons();
}

void ScrollRegion::MoveTo(Vec2 value) {
    if (Mode != ScrollDirection::Vertical) MoveTo(value.x, Axis2D::X);
    if (Mode != ScrollDirection::Horizontal) MoveTo(value.y, Axis2D::Y);
}

bool ScrollRegion::IsAutoMoving() const {
    return (Mode != ScrollDirection::Vertical && moves_[0].IsRunning()) ||
           (Mode != ScrollDirection::Horizontal && moves_[1].IsRunning());
}

void ScrollRegion::SetContentPosition(Vec2 position) {
    const Vec2 present = contentRect_->LocalPosition();
    if (Mode == ScrollDirection::Vertical) position.x = present.x;
    if (Mode == ScrollDirection::Horizontal) position.y = present.y;
    // Tiny differences are dropped, which saves measuring again when nothing really moved.
    if ((position - present).Length() < 0.00001f) return;
    contentRect_->SetLocalPosition(position);
    UpdateBounds();
}

/// What would bring the content, moved by `delta`, back to where it covers the view.
Vec2 ScrollRegion::CalculateOffset(Vec2 delta) const {
    if (Limit == ScrollLimitType::Unrestricted) return {};
    // View 0 to 100, content -50 to 150 and a delta of 70: the content would begin at 20, so the
    // offset is -20.
    const Vec2 low = contentBounds_.Min().Xy() + delta, high = contentBounds_.Max().Xy() + delta;
    const Vec2 viewLow = viewBounds_.Min().Xy(), viewHigh = viewBounds_.Max().Xy();
    Vec2 offset;
    if (viewLow.x < low.x)
        offset.x = viewLow.x - low.x;
    else if (viewHigh.x > high.x)
        offset.x = viewHigh.x - high.x;
    if (viewHigh.y > high.y)
        offset.y = viewHigh.y - high.y;
    else if (viewLow.y < low.y)
        offset.y = viewLow.y - low.y;
    return ClearAxis(offset);
}

// The finger

bool ScrollRegion::CheckUnique() const {
    const auto& current = CurrentScrolling::Region();
    // A region with UniqueScroll off may scroll beside another one, and the one in the slot isn't
    // kept out by itself.
    return !UniqueScroll || !current || current == this;
}

void ScrollRegion::LeaveUniqueScroll() {
    isDragging_ = false;
    // The slot is cleared by its holder alone; another region's drag goes on.
    if (engine::Application::Exists() && CurrentScrolling::Region() == this) CurrentScrolling::Region() = nullptr;
}

bool ScrollRegion::CanDrag(Vec2 movement) const {
    return !Sleep && DragEnabled && CheckUnique() && movement.Length() > ScreenUtils::GetDragThreshold(DragDistance);
}

Vec2 ScrollRegion::FingerIn(const InputData& data) const { return Space().InverseTransformPoint(data.TouchPos).Xy(); }

void ScrollRegion::OnTouchBegan(const InputData& data) {
    UIWidget::OnTouchBegan(data);
    if (!IsEnabled() || !CheckUnique()) return;
    // What has just come below the finger isn't meant.
    if (speed_.Length() > engine::ScrollArea::SlowEnoughToAim) ReleaseButtons();
    // This stops a fling under the finger. It has to follow the test above, which still needs the
    // old speed.
    speed_ = displacement_ = {};
    MoveEventInside = true;
    lastTouch_ = touchStart_ = FingerIn(data);
}

void ScrollRegion::OnTouchMoved(const InputData& data) {
    UIWidget::OnTouchMoved(data);
    if (!IsEnabled() || !CheckUnique() || !contentRect_ || !viewRect_) return;
    if (StopIfOutOfBounds && !ContainsPoint(data.TouchPos)) return UnTouch();
    const Vec2 touch = FingerIn(data);
    // The step of this one event; EndDrag judges by it whether the finger was still moving.
    displacement_ = ClearAxis(touch - lastTouch_);
    lastTouch_ = touch;
    // The threshold is compared in world directions, so the region's scale doesn't change it, and
    // movement across the scrolled axis doesn't count.
    const Vec2 onScreen = Space().TransformDirection(ClearAxis(touch - touchStart_)).Xy();
    if (!isDragging_ && CanDrag(onScreen)) {
        // The content's start is taken now but the finger's when it came down, so the first Drag
        // catches up with the way that was needed to pass the threshold.
        contentStart_ = contentRect_->LocalPosition();
        isDragging_ = true;
        isMoveEndTold_ = false;
        // A move still running would make Drag let go of the finger at once.
        StopMoveTo(Axis2D::X);
        StopMoveTo(Axis2D::Y);
        // A region that doesn't mind others mustn't take the slot from the one that holds it.
        if (!CurrentScrolling::Region()) CurrentScrolling::Region() = this;
    }
    if (isDragging_) Drag(data);
}

void ScrollRegion::Drag(const InputData& data) {
    OnDrag(*this, data.TouchPos);
    // A listener of OnDrag may have started a move, which then wins over the finger.
    if (IsAutoMoving()) return UnTouch();
    UpdateBounds();
    if (contentBounds_.size == engine::Vec3()) return;
    // Counted from the start of the drag rather than summed up by events, so what the limits held
    // back doesn't add up.
    const Vec2 target = contentStart_ + (lastTouch_ - touchStart_);
    const Vec2 offset = CalculateOffset(target - contentRect_->LocalPosition());
    Vec2 position = target + offset;
    if (Limit == ScrollLimitType::Elastic) {
        const auto give = [this](float beyond, float view) {
            if (beyond == 0 || view <= 0) return 0.f;
            // Grows ever more slowly and stays below the view's size. 100 beyond a view of 400 at
            // 0.55: 1 - 1 / 1.1375 = 0.121, so it gives about 48.
            const float given = (1 - 1 / (std::abs(beyond) * ElasticCoeficient / view + 1)) * view;
            return beyond > 0 ? given : -given;
        };
        position -= {give(offset.x, viewBounds_.size.x), give(offset.y, viewBounds_.size.y)};
    }
    SetContentPosition(position);
    ReleaseButtons();
}

void ScrollRegion::OnTouchEnded(const InputData& data) {
    UIWidget::OnTouchEnded(data);
    if (!IsEnabled() || !CheckUnique()) return;
    // Comes before OnEndDrag, whose listeners thus find IsDragging() false. They are told here
    // even if the touch never became a drag.
    EndDrag();
    OnEndDrag(*this, data.TouchPos);
}

void ScrollRegion::UnTouch() {
    UIWidget::UnTouch();
    // EndDrag clears the flag, so it is kept for the question below.
    const bool wasDragging = isDragging_;
    if (CheckUnique()) EndDrag();
    if (wasDragging) OnEndDrag(*this, Space().TransformPoint(lastTouch_).Xy());
}

/// A finger that rested before it was lifted throws nothing.
void ScrollRegion::EndDrag() {
    MoveEventInside = false;
    LeaveUniqueScroll();
    // After a last step of 1 or more the speed stays, and MoveOn lets the content fly on.
    if (!DragEnabled || displacement_.Length() >= 1) return;
    const bool wasMoving = IsMoving();
    speed_ = {};
    // Set before the listeners are called, so OnLateUpdate doesn't tell them a second time.
    isMoveEndTold_ = true;
    if (wasMoving) OnEndMove(*this);
}

void ScrollRegion::ReleaseButtons() {
    if (!UseHackUntouch || !contentRect_) return;
    Children::ForEach<Button>(contentRect_->Object(), [](Button& button) {
        if (button.Selected()) button.UnTouch();
    });
}

// Each frame

void ScrollRegion::OnLateUpdate() {
    if (Sleep) return;
    UIWidget::OnLateUpdate();
    // Unscaled time lets a fling come to rest also while the game's time is slowed or stopped.
    const float seconds = engine::Application::Current().Clock().UnscaledDelta();
    UpdateBounds();
    if (!contentRect_ || seconds <= 0) return;
    if (!isDragging_) {
        MoveOn(seconds);
    } else if (DragSlowdown > 0) {
        // Taken from how far the content really went since the last frame, with limits and
        // elasticity included.
        const Vec2 speed = (contentRect_->LocalPosition() - knownPosition_) / seconds;
        // Smooths out uneven events: a frame of 0.02 s takes over a fifth of the difference, so
        // from 0 towards 1000 it goes 200, 360 and so on. From 0.1 s on it takes all of it.
        speed_ += (speed - speed_) * std::min(1.f, seconds * 10);
    }
    if (!isMoveEndTold_ && !isDragging_ && ClearAxis(speed_).Length() <= decelerationSpeedToEndMove_) {
        isMoveEndTold_ = true;
        OnEndMove(*this);
    }
    const Vec2 position = contentRect_->LocalPosition();
    // A changed size counts too, so subclasses hear of it through NotifyPositionChanged even if
    // the content stands still.
    if (viewBounds_ == knownView_ && contentBounds_ == knownContent_ && position == knownPosition_) return;
    // Stored before the call, so if a listener moves the content, the next frame notices that and
    // tells it again.
    knownView_ = viewBounds_;
    knownContent_ = contentBounds_;
    knownPosition_ = position;
    NotifyPositionChanged();
}

void ScrollRegion::MoveOn(float seconds) {
    if (contentBounds_.size == engine::Vec3()) return;
    const Vec2 offset = CalculateOffset({});
    Vec2 position = contentRect_->LocalPosition();
    for (int i = 0; i < 2; ++i) {
        Move& move = moves_[std::size_t(i)];
        if (move.IsRunning()) {
            StepMove(move, Axis2D(i));
            // StepMove has already moved the content; without this copy the final
            // SetContentPosition would put it back.
            Part(position, i) = Part(contentRect_->LocalPosition(), i);
            continue;
        }
        move.alpha = -1;
        float& speed = Part(speed_, i);
        float& place = Part(position, i);
        // The speed goes into the spring, so a fling that runs over the end is slowed down there
        // and brought back.
        if (Limit == ScrollLimitType::Elastic && std::abs(Part(offset, i)) > 0.001f) {
            place = SmoothDamp(place, place + Part(offset, i), speed, Elasticity, seconds);
        } else if (DragSlowdown > 0) {
            // The power makes it independent of the frame rate: at 0.1, a speed of 1000 is about
            // 316 after half a second and 100 after a whole one.
            speed *= std::pow(DragSlowdown, seconds);
            // The power alone would never reach 0, and IsMoving() would stay true.
            if (std::abs(speed) < 1) speed = 0;
            place += seconds * speed;
        } else {
            speed = 0;
        }
    }
    if (Limit == ScrollLimitType::Clamped) {
        // Also brings back content that has shrunk or that a move took beyond the end.
        const Vec2 back = CalculateOffset(position - contentRect_->LocalPosition());
        position += back;
        if (back.x != 0) speed_.x = 0;  // it stands at its end
        if (back.y != 0) speed_.y = 0;
    }
    SetContentPosition(position);
}

void ScrollRegion::StepMove(Move& move, Axis2D axis) {
    const float way = std::abs(move.start - move.target);
    // Without a way to go the division below would fail, so it goes straight to the target, as it
    // does without a duration.
    if (!(way > 0) || AutoMoveDuration <= 0) {
        SetScrollPosition(move.target, axis);
        move.alpha = -1;
        return;
    }
    // The duration is for the whole length, so a shorter way takes less: 0.25 at a duration of 1 s
    // is done in 0.25 s, and a frame of 0.05 s adds 0.2.
    move.alpha += engine::Application::Current().Clock().Delta() / AutoMoveDuration / way;
    // The null pointer just picks the overload by its type. The enum's values serve as indices, so
    // they have to match the order of the names.
    const auto curves = EnumNames(static_cast<Tweener::EasingFunction*>(nullptr));
    const engine::Ease ease = engine::EaseByName("Out" + curves[std::size_t(AutoMoveFunction)].name);
    // Held at 1, so the last step lands on the target; from then on IsRunning() is false and
    // MoveOn resets the move.
    SetScrollPosition(engine::Lerp(move.start, move.target, engine::Apply(ease, std::min(move.alpha, 1.f))), axis);
}

// The plain one

void ScrollPanel::Describe(engine::ClassBuilder<ScrollPanel>& type) {
    type.Base<ScrollRegion>()
        .Field("scrollToFirstPositionOnEnabled", &ScrollPanel::scrollToFirstPositionOnEnabled_)
        .Field("firstPositionVector", &ScrollPanel::firstPosition_);
}

void ScrollPanel::OnActiveChanged(bool enabled) {
    ScrollRegion::OnActiveChanged(enabled);
    // It glides back from where it was left rather than jumping, and just along the axes that Mode
    // scrolls.
    if (enabled && scrollToFirstPositionOnEnabled_) MoveTo(firstPosition_);
}

}  // namespace KestrowLib::UI

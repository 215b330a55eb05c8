#include <algorithm>
#include <cmath>

#include "client/base/util/engine/pointer_extensions.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/screens/views/kit/scroll_view.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

// How a list moves by itself: to an item, on and on in a loop, and to where it comes to rest.

namespace Kestrow::SDK::UI {
namespace {

constexpr float SwipeDpi = 240;
/// A finger that has rested for longer before it leaves doesn't flick.
constexpr double FlickSeconds = 0.05;
/// For 160 pixels an inch: some 4 mm. On a shorter way a tap has slipped.
constexpr float LeastFlick = 26;

}  // namespace

/// Where the same rows are seen, but with others on both sides.
float BaseScrollView::WithinLoop(float position) const {
    const float group = line_.GroupLength(), margin = group / 4;
    if (!Loop() || group <= 0) return position;
    const float first = Max(loopFirstPosition_ - ViewportSize(), margin);
    const float last = std::min(loopLastPosition_ + ViewportSize(), ScrollSize() - margin);
    if (position < first) return position + std::ceil((first - position) / group) * group;
    if (position > last) return position - std::ceil((position - last) / group) * group;
    return position;
}

float BaseScrollView::ClampScrollPosition(float position, ScrollViewItemPosition pivot) const {
    return std::clamp(position, 0.f, Max(0, GetScrollPositionForViewIndex(line_.Last(), pivot)));
}

bool BaseScrollView::PrepareMove(int dataIndex, float scrollOffset, float itemOffset, bool withSpacing,
                                 ScrollViewLoopDirection direction, float& target) {
    lastMoveToDataIndex_ = dataIndex;
    scrollOffset = std::clamp(scrollOffset, 0.f, 1.f);
    itemOffset = std::clamp(itemOffset, 0.f, 1.f);
    const int count = Count();
    float offset = 0;
    if (itemOffset != 0 && dataIndex >= 0 && dataIndex < count) {
        offset = Controller->Size(*this, dataIndex);
        if (withSpacing) offset += Spacing * (dataIndex > 0 && dataIndex < count - 1 ? 2 : 1);
        offset *= itemOffset;
    }
    if (IsNear(scrollOffset, 1)) offset += paddingBottom_;
    offset -= ViewportSize() * scrollOffset;
    if (Loop() && count > 0) {
        target = LoopTarget(dataIndex, scrollOffset, offset, direction) - (withSpacing ? Spacing : 0);
    } else {
        using Position = ScrollViewItemPosition;
        target = GetScrollPositionForViewIndex(dataIndex, Position::Previous) + offset - (withSpacing ? Spacing : 0);
        target = std::min(ClampScrollPosition(target, Position::Previous), ScrollSize());
    }
    if (IsNear(target, scrollPosition_)) return false;
    move_.Stop();
    if (!isSnapStarting_) EndSnap();  // it was interrupted
    return true;
}

/// The copy of the item that is nearest, or the next one in the direction. It may lie beyond what is laid out: the way
/// there goes round.
float BaseScrollView::LoopTarget(int dataIndex, float scrollOffset, float offset,
                                 ScrollViewLoopDirection direction) const {
    const int count = Count(), copies = line_.First() / count + 1;
    const int now = GetViewIndexAtPosition(scrollPosition_ + ViewportSize() * scrollOffset + Near);
    const int home = line_.First() + dataIndex;
    const float homePosition = GetScrollPositionForViewIndex(home, ScrollViewItemPosition::Previous) + offset;
    float best = scrollPosition_;
    float bestWay = -1;
    for (int copy = -copies; copy <= copies; ++copy) {
        const int index = home + copy * count;
        const bool isBehind = direction == ScrollViewLoopDirection::Previous && index >= now;
        const bool isAhead = direction == ScrollViewLoopDirection::Next && index <= now;
        if (isBehind || isAhead) continue;
        const float position = homePosition + float(copy) * line_.GroupLength();
        const float way = std::abs(position - scrollPosition_);
        if (bestWay >= 0 && way > bestWay) continue;
        best = position;
        bestWay = way;
    }
    return best;
}

engine::Routine BaseScrollView::Ease(float target, EasingFunction easing, std::function<float(float)> progress,
                                     Completion onComplete) {
    SetLinearVelocity(0);
    isEasing_ = true;
    OnStateChangedEasing.InvokeSafe(*this, true);
    const float start = scrollPosition_;
    float now = 0;
    while ((now = progress(now)) < 1) {
        SetScrollPosition(WithinLoop(Tweening::Easing::Ease(easing, start, target, now)));
        co_await engine::NextFrame();
    }
    CompleteMove(target, onComplete);
}

void BaseScrollView::CompleteMove(float target, const Completion& onComplete) {
    SetScrollPosition(WithinLoop(target));
    isEasing_ = false;
    if (onComplete) onComplete();
    if (!isEasing_) OnStateChangedEasing.InvokeSafe(*this, false);  // else it has begun another one
}

void BaseScrollView::MoveToByTime(int dataIndex, float scrollOffset, float itemOffset, bool withSpacing,
                                  EasingFunction easing, float easeTime, ScrollViewLoopDirection direction,
                                  Completion onComplete) {
    float target = 0;
    if (!PrepareMove(dataIndex, scrollOffset, itemOffset, withSpacing, direction, target)) {
        if (onComplete) onComplete();
        return;
    }
    if (easing == EasingFunction::None || easeTime <= 0) return CompleteMove(target, onComplete);
    const auto progress = [easeTime](float now) {
        return now + engine::Application::Current().Clock().UnscaledDelta() / easeTime;
    };
    move_ = StartRoutine(Ease(target, easing, progress, std::move(onComplete)));
}

void BaseScrollView::MoveToBySpeed(int dataIndex, float scrollOffset, float itemOffset, bool withSpacing,
                                   EasingFunction easing, float easeSpeed, ScrollViewLoopDirection direction,
                                   float threshold, Completion onComplete) {
    float target = 0;
    if (!PrepareMove(dataIndex, scrollOffset, itemOffset, withSpacing, direction, target)) {
        if (onComplete) onComplete();
        return;
    }
    if (easing == EasingFunction::None || easeSpeed <= 0) return CompleteMove(target, onComplete);
    const auto progress = [easing, start = scrollPosition_, target, easeSpeed, threshold](float now) {
        if (std::abs(Tweening::Easing::Ease(easing, start, target, now) - target) <= threshold) return 1.f;
        return now + engine::Application::Current().Clock().Delta() * easeSpeed;
    };
    move_ = StartRoutine(Ease(target, easing, progress, std::move(onComplete)));
}

// Looping and snapping

void BaseScrollView::SetLoop(bool loop) {
    if (loop == Loop()) return;
    const float position = scrollPosition_ - (loop ? 0 : loopFirstPosition_);
    LoopingConfig.Enabled = loop;
    if (!isAwake_) return;
    RecycleAll();
    CalculateSizes(false);
    SetScrollPosition(position + (loop ? loopFirstPosition_ : 0));
}

void BaseScrollView::CacheSnapIndex() {
    const int count = Count();
    const float watched = scrollPosition_ + ViewportSize() * std::clamp(SnappingConfig.WatchOffset, 0.f, 1.f);
    snapViewIndex_ = count < 2 ? 0 : GetViewIndexAtPosition(watched);
    snapDataIndex_ = count < 2 ? 0 : snapViewIndex_ % count;
}

void BaseScrollView::Snap(int offset) {
    const int count = Count();
    if (count == 0 || !area_) return;
    if (!std::exchange(isSnapping_, true)) hadInertia_ = std::exchange(area_->Inertia, false);
    SetLinearVelocity(0);
    if (offset != 0 && count >= 2) {
        const int wanted = snapDataIndex_ + offset;
        snapDataIndex_ = snapViewIndex_ = Loop() ? (wanted % count + count) % count : std::clamp(wanted, 0, count - 1);
    } else {
        CacheSnapIndex();
    }
    const auto onComplete = [this] {
        EndSnap();
        OnSnapped.InvokeSafe(*this, GetViewItemAtDataIndex(snapDataIndex_), snapViewIndex_, snapDataIndex_);
    };
    isSnapStarting_ = true;
    MoveToByTime(snapDataIndex_, SnappingConfig.JumpToOffset, SnappingConfig.ViewCenterOffset,
                 SnappingConfig.UseCellSpacing, SnappingConfig.EasingFunction, SnappingConfig.EasingTime,
                 ScrollViewLoopDirection::Nearest, onComplete);
    isSnapStarting_ = false;
}

void BaseScrollView::EndSnap() {
    if (std::exchange(isSnapping_, false) && area_) area_->Inertia = hadInertia_;
}

void BaseScrollView::SnapWhenSlow(const engine::Vec2& normalized) {
    const float velocity = LinearVelocity(), position = vertical_ ? normalized.y : normalized.x;
    if (!SnappingConfig.Enabled || isSnapping_ || area_->IsDragged() || velocity == 0) return;
    if (std::abs(velocity) > SnappingConfig.VelocityThreshold) return;
    if (Loop() || (position > 0 && position < 1)) Snap();
}

void BaseScrollView::DragBegan(const engine::TouchEvent&) {
    if (isSnapping_) {
        move_.Stop();
        isEasing_ = false;
        EndSnap();
    }
    if (!beforeDrag_) beforeDrag_ = {SnappingConfig.Enabled, Loop()};
    if (!SnappingConfig.SnapWhileDragging) SnappingConfig.Enabled = false;
    if (!LoopingConfig.LoopWhileDragging) SetLoop(false);
}

void BaseScrollView::Dragged(const engine::TouchEvent& event) {
    const float way = Extensions::EventSystemExtensions::AdjustDelta(event.pointer, vertical_ ? 1 : 0, SwipeDpi);
    if (way >= float(SwipeConfig.SwipeThresholdByDPI)) flickTime_ = engine::Application::Current().Clock().RealTime();
}

void BaseScrollView::DragEnded(const engine::TouchEvent& event) {
    if (const auto before = std::exchange(beforeDrag_, std::nullopt)) {
        SnappingConfig.Enabled = before->first;
        SetLoop(before->second);
    }
    // A quick flick at the end goes to the neighbour in its direction.
    using Extensions::Direction;
    const bool isQuick = engine::Application::Current().Clock().RealTime() - flickTime_ <= FlickSeconds;
    const float length = (event.pointer.position - event.pointer.pressPosition).Length();
    if (SwipeConfig.Enabled && isQuick && length >= KestrowLib::ScreenUtils::GetDragThreshold(LeastFlick)) {
        const Direction way = Extensions::EventSystemExtensions::GetSwipeDirection(event.pointer, vertical_ ? 1 : 0);
        return Snap(way == Direction::Left || way == Direction::Up ? 1 : -1);
    }
    if (SnappingConfig.SnapOnEndDrag) Snap();
}

}  // namespace Kestrow::SDK::UI

#include "client/screens/views/kit/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/ioc/active_container.h"
#include "client/base/util/engine/pointer_extensions.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace Kestrow::SDK::UI {
namespace {

constexpr float Near = 1e-4f;
constexpr float TrailingBias = 1.00001f;
constexpr float SwipeDpi = 240;
/// A finger that has rested for longer before it leaves doesn't flick.
constexpr double FlickSeconds = 0.05;

bool IsNear(float a, float b) { return std::abs(a - b) <= Near; }

}  // namespace

std::vector<engine::EnumValue> EnumNames(ScrollbarVisibility*) {
    return {{"Never", 0}, {"Always", 1}, {"IfNeeded", 2}};
}

void ScrollViewLoopingConfig::Describe(engine::ClassBuilder<ScrollViewLoopingConfig>& type) {
    type.Field("enabled", &ScrollViewLoopingConfig::Enabled)
        .Field("loopWhileDragging", &ScrollViewLoopingConfig::LoopWhileDragging)
        .Field("maxVelocity", &ScrollViewLoopingConfig::MaxVelocity);
}

void ScrollViewSnappingConfig::Describe(engine::ClassBuilder<ScrollViewSnappingConfig>& type) {
    using Self = ScrollViewSnappingConfig;
    type.Field("enabled", &Self::Enabled)
        .Field("velocityThreshold", &Self::VelocityThreshold)
        .Field("watchOffset", &Self::WatchOffset)
        .Field("jumpToOffset", &Self::JumpToOffset)
        .Field("viewCenterOffset", &Self::ViewCenterOffset)
        .Field("useCellSpacing", &Self::UseCellSpacing)
        .Field("easingFunction", &Self::EasingFunction)
        .Field("easingTime", &Self::EasingTime)
        .Field("snapWhileDragging", &Self::SnapWhileDragging)
        .Field("snapOnEndDrag", &Self::SnapOnEndDrag);
}

void ScrollViewSwipeConfig::Describe(engine::ClassBuilder<ScrollViewSwipeConfig>& type) {
    type.Field("enabled", &ScrollViewSwipeConfig::Enabled)
        .Field("swipeThresholdByDPI", &ScrollViewSwipeConfig::SwipeThresholdByDPI);
}

void BaseScrollView::Describe(engine::ClassBuilder<BaseScrollView>& type) {
    using Self = BaseScrollView;
    type.Base<UIActor>()
        .Field("vertical", &Self::vertical_)
        .Field("spacing", &Self::Spacing)
        .Field("paddingLeft", &Self::paddingLeft_)
        .Field("paddingRight", &Self::paddingRight_)
        .Field("paddingTop", &Self::paddingTop_)
        .Field("paddingBottom", &Self::paddingBottom_)
        .Field("previousRegionOvershoot", &Self::previousRegionOvershoot_)
        .Field("nextRegionOvershoot", &Self::nextRegionOvershoot_)
        .Field("scrollbarVisibility", &Self::scrollbarVisibility_)
        .Field("scrollbar", &Self::scrollbar_)
        .Field("looping", &Self::LoopingConfig)
        .Field("snapping", &Self::SnappingConfig)
        .Field("swipe", &Self::SwipeConfig);
}

// Its life

void BaseScrollView::OnAwake() {
    UIActor::OnAwake();
    area_ = Get<engine::ScrollArea>();
    if (!area_) throw engine::EngineException("A list needs a ScrollArea on its own object: " + Object().Path());
    if (area_->Content()) area_->Content()->Object().DestroyNow();
    content_ = &engine::SceneObject::Create("Content", Object()).MakeTransform<engine::RectTransform>();
    content_->SetAnchorMin({0, vertical_ ? 1.f : 0.f});
    content_->SetAnchorMax({vertical_ ? 1.f : 0.f, 1});
    content_->SetPivot(vertical_ ? engine::Vec2{0.5f, 1} : engine::Vec2{0, 0.5f});
    content_->SetSizeDelta({});
    content_->SetAnchoredPosition({});
    area_->SetContent(*content_);
    area_->Horizontal = !vertical_;
    area_->Vertical = vertical_;
    pool_ = &engine::SceneObject::Create("ViewItem Pool", Object());
    pool_->SetActive(false);
    SetRegionOvershoot(previousRegionOvershoot_, nextRegionOvershoot_);
    lastViewportSize_ = ViewportSize();
    lastLoop_ = Loop();
    isAwake_ = true;
}

void BaseScrollView::OnActiveChanged(bool active) {
    UIActor::OnActiveChanged(active);
    if (!area_) return;
    const auto listener = engine::Delegate<void(const engine::Vec2&)>::Of<&BaseScrollView::OnAreaChanged>(this);
    area_->RemoveChanged(listener);
    if (active) return area_->OnChanged(listener);
    // Nothing of a drag or a move goes on while it can't be seen.
    isEasing_ = false;
    EndSnap();
    if (const auto before = std::exchange(beforeDrag_, std::nullopt)) {
        SnappingConfig.Enabled = before->first;
        LoopingConfig.Enabled = before->second;
    }
}

void BaseScrollView::Frame() {
    if (isRefreshDue_) RefreshData(0);
    const bool isResized = std::abs(std::exchange(lastViewportSize_, ViewportSize()) - lastViewportSize_) > 1e-3f;
    if (std::exchange(lastLoop_, Loop()) != Loop() || (Loop() && isResized))
        CalculateSizes(true);
    else if (isResized)
        RefreshVisibleList(false);
    const float limit = LoopingConfig.MaxVelocity, velocity = LinearVelocity();
    if (limit > 0 && std::abs(velocity) > limit) SetLinearVelocity(std::copysign(limit, velocity));
    const bool isScrolling = velocity != 0;
    if (isScrolling == isScrolling_) return;
    isScrolling_ = isScrolling;
    OnStateChangedScrolling.InvokeSafe(*this, isScrolling);
}

// Sizes. The places of a looping list hold the data several times, and the list stays in the copy in the middle.

float BaseScrollView::ViewportSize() const {
    const auto* rectangle = dynamic_cast<const engine::RectTransform*>(&Transform());
    return !rectangle ? 0 : vertical_ ? rectangle->Size().y : rectangle->Size().x;
}

float BaseScrollView::ContentSize() const {
    return (offsets_.empty() ? 0 : offsets_.back()) + LeadingPadding() + TrailingPadding();
}

void BaseScrollView::CalculateSizes(bool maintainPosition) {
    const float position = scrollPosition_;
    const int count = Count();
    sizes_.clear();
    for (int i = 0; i < count; ++i) sizes_.push_back(Controller->Size(*this, i) + (i > 0 ? Spacing : 0));
    groupSize_ = 0;
    for (const float size : sizes_) groupSize_ += size;
    if (Loop() && count > 0) LayOutCopies(groupSize_);
    offsets_.resize(sizes_.size());
    float end = 0;
    for (std::size_t i = 0; i < sizes_.size(); ++i) offsets_[i] = end += sizes_[i];
    ResizeContent();
    if (Loop() && count > 0) {
        using Position = ScrollViewItemPosition;
        loopFirstPosition_ = GetScrollPositionForViewIndex(loopFirst_, Position::Previous) + Spacing / 2;
        loopLastPosition_ =
            GetScrollPositionForViewIndex(loopFirst_ + count - 1, Position::Next) - ViewportSize() + Spacing / 2;
    }
    RefreshVisibleList(true);
    SetScrollPosition(maintainPosition ? position : Loop() && count > 0 ? loopFirstPosition_ : 0);
}

/// So many copies that the viewport never sees an end, whatever little data there is.
void BaseScrollView::LayOutCopies(float groupSize) {
    const std::size_t count = sizes_.size();
    const int more = groupSize > 0 && groupSize <= ViewportSize() ? int(std::ceil(ViewportSize() / groupSize)) : 0;
    loopFirst_ = int(count) * (more + 1);
    sizes_.reserve(count * std::size_t(2 * more + 3));
    for (int copy = 1; copy < 2 * more + 3; ++copy)
        for (std::size_t i = 0; i < count; ++i) sizes_.push_back(sizes_[i] + (i == 0 ? Spacing : 0));
}

void BaseScrollView::ResizeContent() {
    if (!content_) return;
    content_->SetSizeDelta(vertical_ ? engine::Vec2{0, ContentSize()} : engine::Vec2{ContentSize(), 0});
    SyncScrollBars();
}

void BaseScrollView::SetScrollbarVisibility(UI::ScrollbarVisibility visibility) {
    scrollbarVisibility_ = visibility;
    SyncScrollBars();
}

void BaseScrollView::SetRegionOvershoot(float previous, float next) {
    previousRegionOvershoot_ = std::abs(previous);
    nextRegionOvershoot_ = std::abs(next);
}

void BaseScrollView::SyncScrollBars() {
    if (!scrollbar_) return;
    const bool isNeeded = !Loop() && !offsets_.empty() && offsets_.back() >= ViewportSize();
    scrollbar_->SetActive(scrollbarVisibility_ == UI::ScrollbarVisibility::Always ||
                          (isNeeded && scrollbarVisibility_ == UI::ScrollbarVisibility::IfNeeded));
}

int BaseScrollView::GetViewIndexAtPosition(float position) const {
    const float leading = LeadingPadding(), bias = leading != 0 ? TrailingBias : 0;
    const auto found = std::partition_point(offsets_.begin(), offsets_.end(),
                                            [&](float offset) { return offset + leading < position + bias; });
    return std::min(int(found - offsets_.begin()), std::max(int(offsets_.size()) - 1, 0));
}

float BaseScrollView::GetScrollPositionForViewIndex(int viewIndex, ScrollViewItemPosition pivot) const {
    if (offsets_.empty()) return 0;
    const int index = std::max(viewIndex, 0);
    if (index == 0 && pivot == ScrollViewItemPosition::Previous) return 0;
    if (index >= int(offsets_.size())) return offsets_.size() < 2 ? 0 : offsets_[offsets_.size() - 2];
    if (pivot == ScrollViewItemPosition::Next) return offsets_[std::size_t(index)] + LeadingPadding();
    return offsets_[std::size_t(index - 1)] + Spacing + LeadingPadding();
}

float BaseScrollView::GetScrollPositionForDataIndex(int dataIndex, ScrollViewItemPosition pivot) const {
    return GetScrollPositionForViewIndex(dataIndex + (Loop() ? loopFirst_ : 0), pivot);
}

float BaseScrollView::ClampScrollPosition(float position, ScrollViewItemPosition pivot) const {
    return std::clamp(position, 0.f,
                      Max(0, GetScrollPositionForViewIndex(std::max(int(offsets_.size()) - 1, 0), pivot)));
}

// Where it is

float BaseScrollView::NormalizedScrollPosition() const {
    return scrollPosition_ <= 0 || ScrollSize() <= 0 ? 0 : scrollPosition_ / ScrollSize();
}

void BaseScrollView::SetScrollPosition(float position) {
    position = std::clamp(position, 0.f, ScrollSize());
    if (IsNear(position, scrollPosition_)) return;
    scrollPosition_ = position;
    PlaceArea(position);
    RefreshVisibleList(false);
}

void BaseScrollView::PlaceArea(float position) {
    if (!area_) return;
    engine::Vec2 place = area_->Position();
    (vertical_ ? place.y : place.x) = position;
    area_->SetPosition(place);
}

float BaseScrollView::LinearVelocity() const {
    if (!area_) return 0;
    return vertical_ ? area_->Velocity().y : area_->Velocity().x;
}

void BaseScrollView::SetVelocity(const engine::Vec2& velocity) {
    if (area_) area_->SetVelocity(velocity);
}

void BaseScrollView::SetLinearVelocity(float velocity) {
    SetVelocity(vertical_ ? engine::Vec2{0, velocity} : engine::Vec2{velocity, 0});
}

void BaseScrollView::OnAreaChanged(const engine::Vec2& normalized) {
    const engine::Vec2 place = area_->Position();
    scrollPosition_ = std::clamp(vertical_ ? place.y : place.x, 0.f, ScrollSize());
    OnScrolled.InvokeSafe(*this, normalized, scrollPosition_);
    SnapWhenSlow(normalized);
    if (Loop() && !offsets_.empty()) JumpWithinLoop();
    RefreshVisibleList(false);
}

/// By a whole copy of the data, so that nobody sees it.
void BaseScrollView::JumpWithinLoop() {
    const float first = loopFirstPosition_ - ViewportSize(), last = loopLastPosition_ + ViewportSize();
    float target = scrollPosition_;
    if (scrollPosition_ < first) target = loopLastPosition_ - (first - scrollPosition_) + Spacing;
    if (scrollPosition_ > last) target = loopFirstPosition_ + (scrollPosition_ - last) - Spacing;
    if (target != scrollPosition_) JumpUnseen(target);
}

/// The speed stays.
void BaseScrollView::JumpUnseen(float position) {
    const engine::Vec2 velocity = area_->Velocity();
    scrollPosition_ = std::clamp(position, 0.f, ScrollSize());
    PlaceArea(scrollPosition_);
    area_->SetVelocity(velocity);
}

/// Where every item has others of its kind on both sides.
void BaseScrollView::JumpToMiddleCopy(float scrollOffset) {
    const int count = Count(), now = GetViewIndexAtPosition(scrollPosition_ + ViewportSize() * scrollOffset + Near);
    const int copies = now / count - loopFirst_ / count;
    if (copies == 0) return;
    JumpUnseen(scrollPosition_ - float(copies) * (groupSize_ + Spacing));
    RefreshVisibleList(false);
}

// The rows

void BaseScrollView::RefreshData(float normalizedScrollPosition) {
    isRefreshDue_ = !isAwake_;
    if (isRefreshDue_) return;
    RecycleAll();
    CalculateSizes(false);
    if (!Loop()) SetScrollPosition(ScrollSize() * normalizedScrollPosition);
    if (SnappingConfig.SnapOnEndDrag)
        Snap();
    else
        CacheSnapIndex();
}

void BaseScrollView::RefreshVisibleViewItems() {
    for (const auto& item : std::vector(visible_))
        if (item) item->Refresh();
}

BaseScrollView::Range BaseScrollView::VisibleRange() const {
    if (offsets_.empty()) return {};
    return {GetViewIndexAtPosition(scrollPosition_ - previousRegionOvershoot_),
            GetViewIndexAtPosition(scrollPosition_ + ViewportSize() + nextRegionOvershoot_)};
}

void BaseScrollView::RefreshVisibleList(bool force) {
    const Range range = VisibleRange();
    if (!force && range == range_) return;
    range_ = range;
    const auto isOutside = [&](const engine::Ref<IScrollViewItem>& item) {
        return !item || item->ViewIndex < range.start || item->ViewIndex > range.end;
    };
    for (std::size_t i = 0; i < visible_.size();) {
        if (!isOutside(visible_[i])) {
            Place(*visible_[i++]);
            continue;
        }
        const auto item = visible_[i];
        visible_.erase(visible_.begin() + std::ptrdiff_t(i));
        if (item) Recycle(*item);
    }
    const int first = visible_.empty() ? range.start : visible_.front()->ViewIndex;
    const int last = visible_.empty() ? range.start - 1 : visible_.back()->ViewIndex;
    for (int i = first - 1; i >= range.start; --i) AddItem(i, true);
    for (int i = last + 1; i <= range.end; ++i) AddItem(i, false);
}

void BaseScrollView::AddItem(int viewIndex, bool atFront) {
    const int count = Count();
    if (count <= 0) return;
    IScrollViewItem& item = Controller->GetViewItem(*this, viewIndex % count, viewIndex);
    item.ViewIndex = viewIndex;
    item.DataIndex = viewIndex % count;
    item.Visible = true;
    item.Object().SetParent(&content_->Object(), false);
    item.Transform().SetLocalScale({1, 1, 1});
    Place(item);
    visible_.insert(atFront ? visible_.begin() : visible_.end(), &item);
    item.OnSpawned();
    OnViewVisibilityChanged.InvokeSafe(item);
}

void BaseScrollView::Place(IScrollViewItem& item) {
    const auto index = std::size_t(item.ViewIndex);
    const float size = sizes_[index] - (index > 0 ? Spacing : 0);
    const float start = LeadingPadding() + offsets_[index] - size;
    auto& rectangle = item.Object().MakeTransform<engine::RectTransform>();
    rectangle.SetAnchorMin({0, vertical_ ? 1.f : 0.f});
    rectangle.SetAnchorMax({vertical_ ? 1.f : 0.f, 1});
    rectangle.SetPivot(vertical_ ? engine::Vec2{0.5f, 1} : engine::Vec2{0, 0.5f});
    if (vertical_) {
        rectangle.SetSizeDelta({-paddingLeft_ - paddingRight_, size});
        rectangle.SetAnchoredPosition({(paddingLeft_ - paddingRight_) / 2, -start});
    } else {
        rectangle.SetSizeDelta({size, -paddingTop_ - paddingBottom_});
        rectangle.SetAnchoredPosition({start, (paddingBottom_ - paddingTop_) / 2});
    }
}

IScrollViewItem& BaseScrollView::GetViewItem(const IScrollViewItem& original) {
    for (std::size_t i = 0; i < recycled_.size(); ++i) {
        const auto item = recycled_[i];
        if (!item || &item->Type() != &original.Type()) continue;
        recycled_.erase(recycled_.begin() + std::ptrdiff_t(i));
        OnViewReused.InvokeSafe(*this, *item);
        return *item;
    }
    engine::SceneObject& object =
        KestrowLib::IOC::ActiveContainer::Instantiate(&original.Object(), &content_->Object());
    object.SetActive(true);
    auto& item = *object.Get<IScrollViewItem>();
    OnViewCreated.InvokeSafe(*this, item);
    return item;
}

void BaseScrollView::Recycle(IScrollViewItem& item) {
    OnViewWillRecycle.InvokeSafe(item);
    recycled_.push_back(&item);
    item.Object().SetParent(pool_.Get());
    item.DataIndex = item.ViewIndex = 0;
    item.Visible = false;
    item.OnRecycled();
    OnViewVisibilityChanged.InvokeSafe(item);
}

void BaseScrollView::RecycleAll() {
    for (const auto& item : std::exchange(visible_, {}))
        if (item) Recycle(*item);
    range_ = {};
}

IScrollViewItem* BaseScrollView::GetViewItemAtDataIndex(int dataIndex) const {
    for (const auto& item : visible_)
        if (item && item->DataIndex == dataIndex) return item.Get();
    return nullptr;
}

void BaseScrollView::Clear() {
    ClearVisible();
    ClearRecycled();
}

void BaseScrollView::ClearVisible() {
    for (const auto& item : std::exchange(visible_, {}))
        if (item) item->Object().DestroyNow();
    range_ = {};
}

void BaseScrollView::ClearRecycled() {
    for (const auto& item : std::exchange(recycled_, {}))
        if (item) item->Object().DestroyNow();
}

// Moves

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
        JumpToMiddleCopy(scrollOffset);
        target = LoopTarget(dataIndex, scrollOffset, offset, direction) - (withSpacing ? Spacing : 0);
    } else {
        using Position = ScrollViewItemPosition;
        target = GetScrollPositionForViewIndex(dataIndex, Position::Previous) + offset - (withSpacing ? Spacing : 0);
        target = ClampScrollPosition(target, Position::Previous);
    }
    target = std::clamp(target, 0.f, ScrollSize());
    if (IsNear(target, scrollPosition_)) return false;
    move_.Stop();
    if (!isSnapStarting_) EndSnap();  // it was interrupted
    return true;
}

/// The copy of the item that is nearest, or the next one in the direction.
float BaseScrollView::LoopTarget(int dataIndex, float scrollOffset, float offset,
                                 ScrollViewLoopDirection direction) const {
    const int count = Count();
    const int now = GetViewIndexAtPosition(scrollPosition_ + ViewportSize() * scrollOffset + Near);
    float best = scrollPosition_;
    float bestWay = -1;
    for (int copy = -1; copy <= 1; ++copy) {
        const int index = loopFirst_ + dataIndex + copy * count;
        const bool isBehind = direction == ScrollViewLoopDirection::Previous && index >= now;
        const bool isAhead = direction == ScrollViewLoopDirection::Next && index <= now;
        if (isBehind || isAhead) continue;
        const float position = GetScrollPositionForViewIndex(index, ScrollViewItemPosition::Previous) + offset;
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
        SetScrollPosition(Tweening::Easing::Ease(easing, start, target, now));
        co_await engine::NextFrame();
    }
    CompleteMove(target, onComplete);
}

void BaseScrollView::CompleteMove(float target, const Completion& onComplete) {
    SetScrollPosition(target);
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
    const auto progress = [this, easeSpeed, target, threshold](float now) {
        if (std::abs(scrollPosition_ - target) <= threshold) return 1.f;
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
    flick_ = Extensions::EventSystemExtensions::AdjustDelta(event.pointer, vertical_ ? 1 : 0, SwipeDpi);
    flickTime_ = engine::Application::Current().Clock().RealTime();
}

void BaseScrollView::DragEnded(const engine::TouchEvent& event) {
    if (const auto before = std::exchange(beforeDrag_, std::nullopt)) {
        SnappingConfig.Enabled = before->first;
        SetLoop(before->second);
    }
    // A quick flick at the end goes to the neighbour in its direction.
    using Extensions::Direction;
    const bool isFlick = engine::Application::Current().Clock().RealTime() - flickTime_ <= FlickSeconds;
    if (SwipeConfig.Enabled && isFlick && flick_ >= float(SwipeConfig.SwipeThresholdByDPI)) {
        const Direction way = Extensions::EventSystemExtensions::GetSwipeDirection(event.pointer);
        return Snap(way == Direction::Left || way == (vertical_ ? Direction::Up : Direction::Down) ? 1 : -1);
    }
    if (SnappingConfig.SnapOnEndDrag) Snap();
}

void IScrollViewItem::Describe(engine::ClassBuilder<IScrollViewItem>& type) { type.Base<UIActor>(); }

void ScrollView::Describe(engine::ClassBuilder<ScrollView>& type) { type.Base<BaseScrollView>(); }

}  // namespace Kestrow::SDK::UI

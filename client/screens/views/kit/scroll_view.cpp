/*
 * Turns a scroll position into the few rows that have to exist for it. CalculateSizes asks the
 * controller for the size of every data item and lays them out in line_; VisibleRange looks up the
 * first and last row there, and RefreshVisibleList recycles and adds rows until visible_ matches.
 * Movement of the area comes in through OnAreaChanged, a position set by code through
 * SetScrollPosition, and both end in that refresh. Frame catches what nobody reports: a refresh
 * that had to wait, a new viewport size, looping switched in the config.
 */
#include "client/screens/views/kit/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/ioc/active_container.h"

namespace Kestrow::SDK::UI {

void BaseScrollView::Describe(engine::ClassBuilder<BaseScrollView>& type) {
    using Self = BaseScrollView;
    // Settings only: area_, content_ and pool_ are found or made in OnAwake.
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
    // The content is built anew, so whatever the scene placed in it is gone. Its anchors stretch
    // it across the list and hold it at the top, or at the left for a horizontal one.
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
    // Recycled rows are parented to this inactive object, which hides them without switching each
    // one off.
    pool_->SetActive(false);
    // Passes the fields through their own setter to make them positive.
    SetRegionOvershoot(previousRegionOvershoot_, nextRegionOvershoot_);
    lastViewportSize_ = ViewportSize();
    lastLoop_ = Loop();
    // From here on RefreshData works at once; an earlier call only left isRefreshDue_ for Frame.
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
    // A drag that is cut off here still has to give back the snapping and looping settings saved
    // for it.
    if (const auto before = std::exchange(beforeDrag_, std::nullopt)) {
        SnappingConfig.Enabled = before->first;
        LoopingConfig.Enabled = before->second;
    }
}

void BaseScrollView::Frame() {
    if (isRefreshDue_) RefreshData(0);
    const float formerSize = std::exchange(lastViewportSize_, ViewportSize());
    const bool isResized = std::abs(formerSize - lastViewportSize_) > 1e-3f;
    // Comparing with the last value also notices when LoopingConfig.Enabled was set directly. A
    // looping list is laid out again on a resize too, since the number of copies depends on the
    // viewport.
    if (std::exchange(lastLoop_, Loop()) != Loop() || (Loop() && isResized))
        CalculateSizes(true);
    else if (isResized)
        KeepPlace(formerSize);
    const float limit = LoopingConfig.MaxVelocity, velocity = LinearVelocity();
    // Keeps the direction: with a limit of 1000, -1500 becomes -1000. A limit of 0 or less means
    // none.
    if (limit > 0 && std::abs(velocity) > limit) SetLinearVelocity(std::copysign(limit, velocity));
    const bool isScrolling = velocity != 0;
    if (isScrolling == isScrolling_) return;
    isScrolling_ = isScrolling;
    OnStateChangedScrolling.InvokeSafe(*this, isScrolling);
}

// Sizes

float BaseScrollView::ViewportSize() const {
    const auto* rectangle = Transform().AsRect();
    return !rectangle ? 0 : vertical_ ? rectangle->Size().y : rectangle->Size().x;
}

// Needs a call whenever the number or the sizes of the data change, since line_ keeps its own
// copy. Without a controller the count is 0 and the line becomes empty.
void BaseScrollView::CalculateSizes(bool maintainPosition) {
    const float position = scrollPosition_;
    const int count = Count();
    std::vector<float> sizes;
    for (int i = 0; i < count; ++i) sizes.push_back(Controller->Size(*this, i));
    line_.LayOut(std::move(sizes), LeadingPadding(), Spacing, Loop() ? ViewportSize() : -1);
    ResizeContent();
    if (Loop() && count > 0) {
        using Position = ScrollViewItemPosition;
        const int first = line_.First();
        // Both bounds lie in the middle copy, half a gap further on: the first where it starts,
        // the last where its end meets the end of the viewport.
        loopFirstPosition_ = GetScrollPositionForViewIndex(first, Position::Previous) + Spacing / 2;
        loopLastPosition_ =
            GetScrollPositionForViewIndex(first + count - 1, Position::Next) - ViewportSize() + Spacing / 2;
    }
    // Forced, because rows may have new places though the range is the same, and SetScrollPosition
    // returns early when the position doesn't change.
    RefreshVisibleList(true);
    SetScrollPosition(maintainPosition ? position : Loop() && count > 0 ? loopFirstPosition_ : 0);
}

void BaseScrollView::ResizeContent() {
    if (!content_) return;
    // The 0 across the list leaves that side to the stretched anchors.
    content_->SetSizeDelta(vertical_ ? engine::Vec2{0, ContentSize()} : engine::Vec2{ContentSize(), 0});
    SyncScrollBars();
}

void BaseScrollView::SetRegionOvershoot(float previous, float next) {
    previousRegionOvershoot_ = std::abs(previous);
    nextRegionOvershoot_ = std::abs(next);
}

void BaseScrollView::SyncScrollBars() {
    if (!scrollbar_) return;
    // Paddings don't count here: rows of 500 in a viewport of 500 need the bar, rows of 490 with a
    // padding of 20 don't.
    const bool isNeeded = !Loop() && !line_.IsEmpty() && line_.End() >= ViewportSize();
    scrollbar_->SetActive(scrollbarVisibility_ == UI::ScrollbarVisibility::Always ||
                          (isNeeded && scrollbarVisibility_ == UI::ScrollbarVisibility::IfNeeded));
}

float BaseScrollView::GetScrollPositionForDataIndex(int dataIndex, ScrollViewItemPosition pivot) const {
    // In a loop this means the copy in the middle: with First() at 6, data index 1 is view index
    // 7.
    return GetScrollPositionForViewIndex(dataIndex + (Loop() ? line_.First() : 0), pivot);
}

// Where it is

float BaseScrollView::NormalizedScrollPosition() const {
    // The check of ScrollSize() also avoids dividing by zero when everything fits.
    return scrollPosition_ <= 0 || ScrollSize() <= 0 ? 0 : scrollPosition_ / ScrollSize();
}

void BaseScrollView::SetScrollPosition(float position) {
    // When the content is smaller than the viewport, ScrollSize() is 0 and so is every position.
    position = std::clamp(position, 0.f, ScrollSize());
    if (IsNear(position, scrollPosition_)) return;
    scrollPosition_ = position;
    PlaceArea(position);
    RefreshVisibleList(false);
}

void BaseScrollView::PlaceArea(float position) {
    if (!area_) return;
    // The place across the list is read and written back unchanged.
    engine::Vec2 place = area_->Position();
    (vertical_ ? place.y : place.x) = position;
    area_->SetPosition(place);
}

/// Whoever turns the phone goes on looking at the same rows: those in the middle, or those at an end of the list.
void BaseScrollView::KeepPlace(float formerSize) {
    // Only the viewport has changed, so the old end follows from the same content. With content of
    // 2000 and a viewport going from 800 to 400, position 600 becomes 800 and the middle stays at
    // 1000; position 1200 was the end and becomes 1600.
    const float formerEnd = ContentSize() - formerSize;
    const bool wasAtStart = IsNear(scrollPosition_, 0), wasAtEnd = !wasAtStart && scrollPosition_ > formerEnd - Near;
    if (!wasAtStart)
        SetScrollPosition(wasAtEnd ? ScrollSize() : scrollPosition_ + (formerSize - lastViewportSize_) / 2);
    // At the start the position stays as it is, yet a larger viewport shows more rows.
    RefreshVisibleList(false);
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
    // The area may be pulled beyond its ends; the stored position never is.
    scrollPosition_ = std::clamp(vertical_ ? place.y : place.x, 0.f, ScrollSize());
    OnScrolled.InvokeSafe(*this, normalized, scrollPosition_);
    SnapWhenSlow(normalized);
    // After the listeners and the snap, which still see the position before the jump, and before
    // the refresh, so that rows are only made for the final place.
    JumpWithinLoop();
    RefreshVisibleList(false);
}

/// By whole copies of the data, so that nobody sees it. The speed stays.
void BaseScrollView::JumpWithinLoop() {
    const float target = WithinLoop(scrollPosition_);
    if (target == scrollPosition_) return;
    const engine::Vec2 velocity = area_->Velocity();
    scrollPosition_ = target;
    PlaceArea(target);
    area_->SetVelocity(velocity);
}

// The rows

void BaseScrollView::RefreshData(float normalizedScrollPosition) {
    isRefreshDue_ = !isAwake_;
    if (isRefreshDue_) return;
    // Rows go back first, so that each one is fetched from the controller again and filled with
    // the new data.
    RecycleAll();
    CalculateSizes(false);
    // WithinLoop moves the result to the matching place in the loop, so 0 needn't stay at the very
    // start of the line.
    SetScrollPosition(WithinLoop(ScrollSize() * normalizedScrollPosition));
    if (SnappingConfig.SnapOnEndDrag)
        Snap();
    else
        CacheSnapIndex();
}

void BaseScrollView::RefreshVisibleViewItems() {
    // Iterates over a copy, since a row's Refresh may change visible_.
    for (const auto& item : std::vector(visible_))
        if (item) item->Refresh();
}

BaseScrollView::Range BaseScrollView::VisibleRange() const {
    if (line_.IsEmpty()) return {};
    // Both ends are inclusive. An empty line gives 0 to -1 instead, for which no loop runs.
    return {GetViewIndexAtPosition(scrollPosition_ - previousRegionOvershoot_),
            GetViewIndexAtPosition(scrollPosition_ + ViewportSize() + nextRegionOvershoot_)};
}

void BaseScrollView::RefreshVisibleList(bool force) {
    const Range range = VisibleRange();
    if (!force && range == range_) return;
    // Stored before rows change, so that an unforced call from one of their events ends at once if
    // the range is still the same.
    range_ = range;
    const auto isOutside = [&](const engine::Ref<IScrollViewItem>& item) {
        return !item || item->ViewIndex < range.start || item->ViewIndex > range.end;
    };
    // Going from rows 3 to 7 to rows 5 to 9, this recycles 3 and 4 and places 5 to 7 again.
    // Recycling comes before adding, so 8 and 9 can use the freed rows.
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
    // With no row left, last is one before the start, so the first loop does nothing and the
    // second adds the whole range in order.
    const int last = visible_.empty() ? range.start - 1 : visible_.back()->ViewIndex;
    for (int i = first - 1; i >= range.start; --i) AddItem(i, true);
    for (int i = last + 1; i <= range.end; ++i) AddItem(i, false);
}

void BaseScrollView::AddItem(int viewIndex, bool atFront) {
    const int count = Count();
    // Also guards the modulo below against a count of 0.
    if (count <= 0) return;
    IScrollViewItem& item = Controller->GetViewItem(*this, viewIndex % count, viewIndex);
    item.ViewIndex = viewIndex;
    item.DataIndex = viewIndex % count;
    item.Visible = true;
    item.Object().SetParent(&content_->Object(), false);
    item.Transform().SetLocalScale({1, 1, 1});
    // Indices, parent and place are set before OnSpawned and the event, so both find the row
    // complete.
    Place(item);
    visible_.insert(atFront ? visible_.begin() : visible_.end(), &item);
    item.OnSpawned();
    OnViewVisibilityChanged.InvokeSafe(item);
}

void BaseScrollView::Place(IScrollViewItem& item) {
    const auto [start, size] = line_.PlaceOf(item.ViewIndex);
    auto& rectangle = item.Object().MakeTransform<engine::RectTransform>();
    rectangle.SetAnchorMin({0, vertical_ ? 1.f : 0.f});
    rectangle.SetAnchorMax({vertical_ ? 1.f : 0.f, 1});
    rectangle.SetPivot(vertical_ ? engine::Vec2{0.5f, 1} : engine::Vec2{0, 0.5f});
    if (vertical_) {
        // The width is relative to the stretched anchors. With paddings of 30 left and 10 right in
        // a content of 400, the row is 360 wide and shifted by 10, so it reaches from 30 to 390.
        rectangle.SetSizeDelta({-paddingLeft_ - paddingRight_, size});
        rectangle.SetAnchoredPosition({(paddingLeft_ - paddingRight_) / 2, -start});
    } else {
        rectangle.SetSizeDelta({size, -paddingTop_ - paddingBottom_});
        rectangle.SetAnchoredPosition({start, (paddingBottom_ - paddingTop_) / 2});
    }
}

// Takes the row of the same type that has been free longest, otherwise a copy of the original. A
// reused row still shows its old data until the controller fills it.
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

// The caller must have taken the row out of visible_. OnViewWillRecycle still sees its indices;
// OnRecycled and the visibility event find them reset.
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
    // The exchange empties visible_ first, so events raised while recycling don't meet a
    // half-cleared list.
    for (const auto& item : std::exchange(visible_, {}))
        if (item) Recycle(*item);
    range_ = {};
}

IScrollViewItem* BaseScrollView::GetViewItemAtDataIndex(int dataIndex) const {
    // Null when no row shows the data. In a loop several copies may be there; the first one
    // counts.
    for (const auto& item : visible_)
        if (item && item->DataIndex == dataIndex) return item.Get();
    return nullptr;
}

void BaseScrollView::Clear() {
    ClearVisible();
    ClearRecycled();
}

// Destroys the rows without recycling them, so none of their recycling events are raised. The
// reset range makes the next refresh of a list with data create rows again.
void BaseScrollView::ClearVisible() {
    for (const auto& item : std::exchange(visible_, {}))
        if (item) item->Object().DestroyNow();
    range_ = {};
}

void BaseScrollView::ClearRecycled() {
    for (const auto& item : std::exchange(recycled_, {}))
        if (item) item->Object().DestroyNow();
}

void IScrollViewItem::Describe(engine::ClassBuilder<IScrollViewItem>& type) { type.Base<UIActor>(); }

void ScrollView::Describe(engine::ClassBuilder<ScrollView>& type) { type.Base<BaseScrollView>(); }

}  // namespace Kestrow::SDK::UI

/*
 * Shows the items of a data provider as rows copied from one template, set one after another along
 * the scroll axis. New data marks the list, and OnLateUpdate refreshes it once the template is
 * ready; each change of position then measures the rows, grades their distance from the view and
 * lets the ends of the list react. The plain list has a row for each item. The pooled one keeps a
 * window of rows between startDataIdx_ and endDataIdx_ and moves it by adding and dropping rows at
 * either end. Row boxes are stored relative to the row, so they hold while it moves or is switched
 * off.
 */
#include "client/screens/legacy_ui/lists/scroll_list.h"

#include <cmath>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/util/engine/transform_ext.h"
#include "client/screens/legacy_ui/masking/masking_group.h"
#include "engine/render/renderer.h"

namespace KestrowLib::UI {

using engine::Bounds;
using engine::Vec2;
using Range = UITypes::VisibilityRangeType;

// Rows

void ScrollListElementBase::Describe(engine::ClassBuilder<ScrollListElementBase>& type) { type.Base<UIWidget>(); }

// A row is active while Visible or Near, and changing between these two does no more work. When it
// comes back from being off it catches up: with a full update if new data came meanwhile, else by
// setting its present data again.
void ScrollListElementBase::OnVisibilityUpdated(Range visibility) {
    const bool isShown = visibility == Range::Visible || visibility == Range::Near;
    const bool wasShown = visibility_ == Range::Visible || visibility_ == Range::Near;
    visibility_ = visibility;
    Object().SetActive(isShown);
    if (!isShown || wasShown) return;
    if (needsUpdate_)
        UIWidget::Updated();
    else if (GetData())
        SetData(GetData());
}

void ScrollListElementBase::UpdateElements() {
    needsUpdate_ = false;
    UIWidget::UpdateElements();
}

// The mark stays until UpdateElements has run, so a row that can't update now does so when it is
// next shown.
void ScrollListElementBase::UpdateProvider(DataProviderPtr provider) {
    UIWidget::UpdateProvider(std::move(provider));
    needsUpdate_ = true;
}

void ScrollListElementBase::PutOn(const Ground& ground) {
    // DefaultZ remembers the order the row was last raised to, so just the difference is added:
    // from 100 to 300 is 200, and a second call with 300 adds 0. It has to be read before it is
    // overwritten.
    const int rise = ground.Order - DefaultZ();
    SetDefaultZ(ground.Order);
    Extensions::MiscExt::SetSortingLayerRecursively(Object(), ground.LayerName);
    Extensions::MiscExt::IncSortingOrderRecursively(Object(), rise);
}

bool ScrollListElementBase::CanUpdateElements() const {
    return visibility_ != Range::None && visibility_ != Range::Discarded;
}

// A row for each item

void ScrollListBase::Describe(engine::ClassBuilder<ScrollListBase>& type) {
    type.Base<ScrollRegion>().Field("padding", &ScrollListBase::Padding);
}

void ScrollListBase::OnAwake() {
    ScrollRegion::OnAwake();
    InitializeElementTemplate();
}

// OnAwake doesn't wait for this. Until the template is there, OnLateUpdate holds back the refresh
// and keeps it pending.
engine::Task<> ScrollListBase::InitializeElementTemplate() {
    const UIWidgetManager::Loaded loaded = co_await LoadElementTemplate();
    template_ = loaded.original;
    pool_ = loaded.pool;
    if (!IsReady())
        Kestrow::SDK::Diagnostics::CoreLogger::UI().Error()(
            "Failed to initialize element template for ScrollList. Check log for details!");
}

engine::Task<UIWidgetManager::Loaded> ScrollListBase::LoadElementTemplate() {
    return UIWidgetManager::LoadTemplate(ElementType());
}

const UITypes::IListDataProvider* ScrollListBase::Items() const {
    // Null without data and also for data that isn't a list; Count is 0 then.
    return dynamic_cast<const UITypes::IListDataProvider*>(GetData().get());
}

int ScrollListBase::Count() const { return Items() ? Items()->Count() : 0; }

void ScrollListBase::UpdateProvider(DataProviderPtr provider) {
    ScrollRegion::UpdateProvider(std::move(provider));
    MarkDirty();
}

void ScrollListBase::Updated() {
    ScrollRegion::Updated();
    MarkDirty();
}

/// It moves only after it knows which items there are.
void ScrollListBase::OnLateUpdate() {
    // Comparing the counts each frame catches items that were added or removed without a notice
    // from the provider.
    if (Count() != knownCount_) MarkDirty();
    if (pendingRefresh_ && IsReady() && ContentRect()) Refresh();
    ScrollRegion::OnLateUpdate();
}

void ScrollListBase::Refresh() {
    // Cleared before the work, so a request made during it leads to another refresh in a later
    // frame.
    pendingRefresh_ = false;
    knownCount_ = Count();
    std::erase_if(rows_, [](const Row& row) { return !row.element; });
    RefreshList();
    if (!std::exchange(viewsInitialized_, true)) OnViewsInitialized();
}

void ScrollListBase::RefreshList() {
    const int count = Count();
    // Only a list that had no rows jumps to its beginning; otherwise the reader's position is
    // kept.
    const bool wasEmpty = rows_.empty();
    while (int(rows_.size()) > count) RemoveRow(true);
    // Row i shows item i here, so the first index is 0 and the first row is the fixed point for
    // placing.
    ShowItems(0, 0);
    bool hasMore = true;
    while (hasMore && int(rows_.size()) < count) hasMore = SpawnNewItem(int(rows_.size()), true);
    UpdateBounds();
    if (wasEmpty) ShowBeginning();
    NotifyPositionChanged();
}

void ScrollListBase::ShowBeginning() {
    // Vertical positions run from 1 at the top to 0 at the bottom, horizontal ones from 0 at the
    // left.
    SetScrollPosition(IsHorizontal() ? 0 : 1, IsHorizontal() ? Axis2D::X : Axis2D::Y);
}

// Gives row i the item first + i. The row at anchor stays where it is and the others are placed
// outwards from it, also those with unchanged items, since a neighbour may have another size now.
void ScrollListBase::ShowItems(int first, std::size_t anchor) {
    for (std::size_t i = 0; i < rows_.size(); ++i) {
        Row& row = rows_[i];
        const DataProviderPtr item = Items()->Get(first + int(i));
        if (row.element->GetData() == item && !item->IsDirty()) continue;
        // Measure skips inactive rows, so the row has to be switched on before it gets its data.
        row.element->OnVisibilityUpdated(Range::Near);  // it is measured with its contents
        row.element->SetData(item);
        Measure(row);
    }
    for (std::size_t i = anchor + 1; i < rows_.size(); ++i) PlaceBeside(&rows_[i - 1], rows_[i], true);
    for (std::size_t i = anchor; i-- > 0;) PlaceBeside(&rows_[i + 1], rows_[i], false);
}

// Gives 0 also when no row is seen or none exists, so the result needn't be a valid index.
std::size_t ScrollListBase::FirstSeen() const {
    const auto isSeen = [](const Row& row) {
        return row.element && row.element->GetVisibilityRangeType() == Range::Visible;
    };
    const auto found = std::ranges::find_if(rows_, isSeen);
    return found == rows_.end() ? 0 : std::size_t(found - rows_.begin());
}

void ScrollListBase::ForceResetScrollPosition() {
    if (rows_.empty() || !rows_.front().element || !ContentRect()) return;
    const auto& first = rows_.front().element;
    first->Object().SetActive(true);
    UpdateBounds();
    // Moves the content by the way from the first row to the middle of the view, along the scroll
    // axis alone: with the middle at 0 and the row at 300, by -300.
    const Vec2 way = (ViewBounds().center - first->Transform().To(Space()).Translation()).Xy();
    SetContentPosition(ContentRect()->LocalPosition() + (IsHorizontal() ? Vec2{way.x, 0} : Vec2{0, way.y}));
}

void ScrollListBase::ClearList() {
    while (!rows_.empty()) RemoveRow(true);
}

std::vector<ScrollListElementBase*> ScrollListBase::GetListElementViews() const {
    std::vector<ScrollListElementBase*> views;
    for (const Row& row : rows_) views.push_back(row.element.Get());
    return views;
}

// False for an index outside the data, or when no object with a row component could be had; the
// loops that call this stop then.
bool ScrollListBase::SpawnNewItem(int index, bool last) {
    if (index < 0 || index >= Count()) return false;
    engine::SceneObject& content = ContentRect()->Object();
    engine::SceneObject* const object =
        pool_ ? pool_->Request(&content) : &engine::Application::Current().Scenes().Clone(*template_, &content);
    auto* const element = object ? object->Get<ScrollListElementBase>() : nullptr;
    if (!element) return false;
    object->SetName(ElementType().Name() + std::to_string(index));
    // An object from the pool may still be turned or scaled from its last use.
    object->Transform().SetLocalRotation({});
    object->Transform().SetLocalScale({1, 1, 1});
    element->OnVisibilityUpdated(Range::Near);  // it is measured with its contents
    element->SetData(Items()->Get(index));
    Extensions::TransformExt::AppendChild(content, *object, last);
    FindGround(*element);
    Masking::MaskingGroup::Join(*object);
    Row row{element, {}};
    // Placing needs the row's length, so it is measured first. The neighbour is passed as a
    // pointer into rows_, so the insertion, which can move the rows in memory, has to come after.
    Measure(row);
    PlaceBeside(rows_.empty() ? nullptr : last ? &rows_.back() : &rows_.front(), row, last);
    rows_.insert(last ? rows_.end() : rows_.begin(), row);
    PostSpawn(*element);
    return true;
}

/// On a bare scene it is drawn as its template says, also after it was in a popup.
void ScrollListBase::FindGround(ScrollListElementBase& row) const {
    if (const auto ground = Ground::Of(row.Object())) return row.PutOn(*ground);
    const auto drawn = template_->GetAllInTree<engine::Renderer>(true);
    // A DefaultZ of 0 means that the row was not raised, so it is left alone. Otherwise order 0
    // takes off exactly what PutOn had added.
    if (row.DefaultZ() != 0 && !drawn.empty()) row.PutOn({drawn.front()->SortingLayer(), 0});
}

// There must be a row. The reference to its element is copied first, because erasing makes the
// iterator invalid.
void ScrollListBase::RemoveRow(bool last) {
    const auto row = last ? rows_.end() - 1 : rows_.begin();
    const auto element = row->element;
    rows_.erase(row);
    if (!element) return;
    engine::SceneObject& object = element->Object();
    if (pool_ && pool_->Return(&object)) return;
    // It leaves the content here, at whatever moment Destroy takes effect.
    object.SetParent(nullptr);
    object.Destroy();
}

// Where the rows are. Those that are switched off keep their size.

void ScrollListBase::Measure(Row& row) const {
    if (!row.element->Object().IsActiveInHierarchy()) return;
    const engine::Transform& place = row.element->Transform();
    const auto measure = [&] {
        const engine::OwnSpace space(place);
        return UseWidgetBoundsOnElements ? row.element->GetWidgetBounds() : row.element->GetMaxBounds();
    };
    const Bounds box = place.To(ContentRect()->Transform()).TransformBounds(measure());
    // Kept relative to the row's position: a row at -300 whose box is centred on -310 stores -10.
    // An empty measurement doesn't replace the former box.
    if (!(box.size == engine::Vec3())) row.box = {box.center - place.LocalPosition(), box.size};
}

/// After its neighbour, or before it; the first one at the beginning of the content.
void ScrollListBase::PlaceBeside(const Row* neighbour, Row& row, bool last) const {
    // The way between the two middles. With a padding of 10 and rows of 100 and 60 it is 10 + 50 +
    // 30 = 90; a first row has just its own half, so its edge lies at 0.
    const float way = (neighbour ? Along(Padding) + Length(*neighbour) / 2 : 0) + Length(row) / 2;
    Vec2 place = neighbour ? neighbour->element->Transform().LocalPosition().Xy() : Vec2();
    // Later rows go right in a horizontal list and down in a vertical one, so a vertical neighbour
    // centred on -50 with a way of 90 puts the next at -140. The row's own box centre is taken
    // off, as it needn't lie at the row's origin.
    const float middle = neighbour ? Along(place) + Along(neighbour->box.center.Xy()) : 0;
    (IsHorizontal() ? place.x : place.y) = middle + (last == IsHorizontal() ? way : -way) - Along(row.box.center.Xy());
    row.element->Transform().SetLocalPosition(place);
}

Bounds ScrollListBase::BoxInContent(const Row& row) {
    return {row.box.center + row.element->Transform().LocalPosition(), row.box.size};
}

// Uses the stored boxes, so the content doesn't shrink when rows are switched off.
Bounds ScrollListBase::MeasureContent() const {
    std::optional<Bounds> all;
    for (const Row& row : rows_)
        if (row.element) all = all ? all->Union(BoxInContent(row)) : BoxInContent(row);
    return all ? ContentRect()->Transform().To(Space()).TransformBounds(*all) : ScrollRegion::MeasureContent();
}

// How far the row's middle lies past one edge of the view, negative inside it. In a view 400 wide,
// a middle 250 right of the centre is 50 beyond the end and -450 beyond the beginning.
float ScrollListBase::DistanceBeyond(const Row& row, bool end) const {
    const Bounds view = Space().To(ContentRect()->Transform()).TransformBounds(ViewBounds());
    const float way = Along((BoxInContent(row).center - view.center).Xy());
    return (end == IsHorizontal() ? way : -way) - Along(view.size.Xy()) / 2;
}

Range ScrollListBase::CalcVis(const Row& row) const {
    const float distance = std::max(DistanceBeyond(row, false), DistanceBeyond(row, true));
    // Up to half its length past the edge a row still reaches into the view. With a length of 100
    // and a padding of 10 it is Visible up to 50, Near up to 115 and then Invisible.
    if (distance <= Length(row) / 2) return Range::Visible;
    return distance > Length(row) + 1.5f * Along(Padding) ? Range::Invisible : Range::Near;
}

void ScrollListBase::NotifyPositionChanged() {
    ScrollRegion::NotifyPositionChanged();
    // Measuring goes through the element, so rows that have lost theirs are removed first.
    std::erase_if(rows_, [](const Row& row) { return !row.element; });
    for (Row& row : rows_) {
        Measure(row);
        ShowVisibility(row);
    }
    ProcessVisibilityChanges();
}

// A few rows for many items

void ScrollListPooledBase::Describe(engine::ClassBuilder<ScrollListPooledBase>& type) {
    type.Base<ScrollListBase>()
        .Field("maxViews", &ScrollListPooledBase::MaxViews)
        .Field("minViews", &ScrollListPooledBase::MinViews)
        .Field("invisibleDistanceFactor", &ScrollListPooledBase::InvisibleDistanceFactor)
        .Field("discardedDistanceFactor", &ScrollListPooledBase::DiscardedDistanceFactor)
        .Field("scrollToSpawnedItem", &ScrollListPooledBase::ScrollToSpawnedItem);
}

// The two indices name the items just outside the window: 4 and 10 mean that rows show items 5 to
// 9. An index moves only after its row exists, so a failed spawn leaves the window right.
bool ScrollListPooledBase::SpawnNext(bool last) {
    if (!SpawnNewItem(last ? endDataIdx_ : startDataIdx_, last)) return false;
    last ? ++endDataIdx_ : --startDataIdx_;
    return true;
}

void ScrollListPooledBase::SpawnUpTo(int rows) {
    bool hasMore = true;
    while (hasMore && int(Rows().size()) < rows) hasMore = SpawnNext(true);
}

void ScrollListPooledBase::DropRow(bool last) {
    RemoveRow(last);
    last ? --endDataIdx_ : ++startDataIdx_;
}

void ScrollListPooledBase::ClearList() {
    ScrollListBase::ClearList();
    startDataIdx_ = -1;
    endDataIdx_ = 0;
}

/// The first row that is seen, and whose item is still in the data, keeps its place. Where all items are new ones the
/// rows show those at the same places of the list.
void ScrollListPooledBase::RefreshList() {
    if (wanted_) return ShowNow(*std::exchange(wanted_, std::nullopt));
    const bool wasEmpty = Rows().empty();
    std::size_t anchor = FirstSeen();
    for (std::size_t i = anchor; i < Rows().size(); ++i) {
        const int index = Items() ? Items()->IndexOf(Rows()[i].element->GetData().get()) : -1;
        if (index < 0) continue;
        anchor = i;
        // Shifts the window so that row i stands for the item's new index. If row 2 now has item
        // 1, the start becomes -2; the loop below drops one row in front, which leaves the start
        // at -1 and the anchor at row 1.
        startDataIdx_ = index - int(i) - 1;
        break;
    }
    for (; startDataIdx_ < -1 && !Rows().empty(); --anchor) {
        RemoveRow(false);
        ++startDataIdx_;
    }
    while (!Rows().empty() && startDataIdx_ + 1 + int(Rows().size()) > Count()) RemoveRow(true);
    // Counted anew from the rows left, as both loops above call RemoveRow, which doesn't move the
    // indices.
    endDataIdx_ = startDataIdx_ + 1 + int(Rows().size());
    // The data now ends before the window began, so no row is left to keep in place.
    if (Rows().empty() && startDataIdx_ >= 0) return ScrollToEnd();
    // The anchor may have been among the rows removed at the end, hence the limit.
    if (!Rows().empty()) ShowItems(startDataIdx_ + 1, std::min(anchor, Rows().size() - 1));
    const int target = std::min(MinViews >= 1 ? MinViews : MaxViews, Count());
    SpawnUpTo(target);
    UpdateBounds();
    if (wasEmpty) ShowBeginning();
    NotifyPositionChanged();
}

// Before the list can build rows the place is kept for the next refresh; a later call replaces it.
void ScrollListPooledBase::ShowFrom(int index, float part) {
    if (IsReady() && ContentRect() && IsRunning()) return ShowNow({index, part});
    wanted_ = {index, part};
    MarkDirty();
}

void ScrollListPooledBase::ShowNow(Place place) {
    wanted_.reset();  // else the next change would bring the reader there again
    ClearList();
    // Held back so that a full window fits: with 50 items and 20 views, index 45 becomes 30 and
    // the rows show 30 to 49. With fewer items than views it is 0.
    startDataIdx_ = std::clamp(place.index, 0, std::max(Count() - MaxViews, 0)) - 1;
    endDataIdx_ = startDataIdx_ + 1;
    SpawnUpTo(MaxViews);
    UpdateBounds();
    RefreshScrollPosition(IsHorizontal() ? place.part : 1 - place.part);
    NotifyPositionChanged();
}

void ScrollListPooledBase::RefreshScrollPosition(float value) {
    if (ScrollToSpawnedItem && Mode != ScrollDirection::Free)
        SetScrollPosition(value, IsHorizontal() ? Axis2D::X : Axis2D::Y);
}

void ScrollListPooledBase::ForceResetViews() {
    ForceResetScrollPosition();
    ResetList();
}

void ScrollListPooledBase::ShowLastDataInView() {
    // Appending one row is enough only when exactly one item is missing: with 10 items the end
    // index must be 9. Otherwise the window is built anew at the end.
    if (endDataIdx_ != Count() - 1 || Rows().empty() || !IsRunning()) return ScrollToEnd();
    SpawnNext(true);
    UpdateBounds();
    RefreshScrollPosition(IsHorizontal() ? 1 : 0);
    NotifyPositionChanged();
}

void ScrollListPooledBase::UpdateListBackward(int count) {
    const int shown = std::min(MaxViews, Count());
    // The count becomes a part of the window: 5 of 20 rows is 0.25 from the beginning. Without
    // items nothing is done, which also avoids dividing by zero.
    if (shown > 0) ShowFrom(0, float(count) / float(shown));
}

void ScrollListPooledBase::UpdateListForeward(int count) {
    const int shown = std::min(MaxViews, Count());
    // The same part counted from the end: 5 of 20 gives 0.75.
    if (shown > 0) ShowFrom(TheLast, 1 - float(count) / float(shown));
}

bool ScrollListPooledBase::IsBeyond(const Row& row, bool end, float factor) const {
    // Factors count in row lengths with padding: for a row of 100, a padding of 10 and a factor of
    // 2, the middle must be more than 220 past the edge.
    return DistanceBeyond(row, end) > (Length(row) + Along(Padding)) * factor;
}

Range ScrollListPooledBase::CalcVis(const Row& row) const {
    const Range range = ScrollListBase::CalcVis(row);
    if (range == Range::Visible) return range;
    const auto isBeyond = [&](float factor) { return IsBeyond(row, true, factor) || IsBeyond(row, false, factor); };
    // Tested before the Invisible range, which would otherwise also claim rows far enough away to
    // be discarded.
    if (isBeyond(DiscardedDistanceFactor)) return Range::Discarded;
    return isBeyond(InvisibleDistanceFactor) ? Range::Invisible : Range::Near;
}

/// There is always a row that isn't seen yet at either end, unless the data ends. One goes when also its neighbour
/// isn't needed, so that none comes and goes by turns.
void ScrollListPooledBase::ProcessVisibilityChanges() {
    const std::size_t before = Rows().size();
    const int start = startDataIdx_;
    for (const bool last : {true, false}) {
        // Looks the row up on each call, because spawning and dropping change which one is at the
        // edge.
        const auto edge = [&](std::size_t i) -> const Row& { return Rows()[last ? Rows().size() - 1 - i : i]; };
        const auto hasMore = [&] { return last ? endDataIdx_ < Count() : startDataIdx_ >= 0; };
        while (!Rows().empty() && hasMore() && !IsBeyond(edge(0), last, InvisibleDistanceFactor)) {
            if (!SpawnNext(last)) return;  // the items are fewer than they were: they are looked at again
            ShowVisibility(edge(0));
        }
        // One row remains in any case, as the next one is placed beside it.
        while (Rows().size() > 1 && IsBeyond(edge(0), last, DiscardedDistanceFactor) &&
               IsBeyond(edge(1), last, InvisibleDistanceFactor))
            DropRow(last);
    }
    // The number alone isn't enough: one row added at the end and one dropped in front leave it
    // the same, but the start has moved.
    if (Rows().size() != before || startDataIdx_ != start) UpdateBounds();
}

}  // namespace KestrowLib::UI

/*
 * Builds a sideways-scrolling grid from copies of one template object and switches off those far
 * from the screen. BuildGrid spawns the copies, has a disabled GridLayout place them once, hands
 * them to OnCellInit and then turns scrolling on; the template and that delegate must be set
 * before. cells_ holds the current order and places_ the positions by number, so sorting hands out
 * positions again without a new layout. Requests to sort or refresh just set state, which
 * OnLateUpdate acts on. Clear undoes a build and also runs at the start of the next one.
 */
#include "client/screens/legacy_ui/lists/row_container.h"

#include <algorithm>

#include "client/base/core/behaviour/update_handlers.h"
#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/screens/legacy_ui/lists/scroll_zone.h"
#include "client/screens/legacy_ui/node/sorting_layer.h"
#include "client/shell/travel/traveler.h"
#include "engine/app/application.h"
#include "engine/base/random.h"
#include "engine/render/renderer.h"

namespace KestrowLib {
namespace {

constexpr double SortDelay = 2;

}  // namespace

/// What the object's content measured once.
class RowContainer::FixedBounds : public engine::Component, public IProceduralBounds {
public:
    static void Describe(engine::ClassBuilder<FixedBounds>& type) { type.Base<Component>(); }
    // The box is transformed on each call, so it follows the content as it scrolls without being
    // measured again.
    engine::Bounds GetBounds() const override { return Transform().LocalToWorld().TransformBounds(box); }
    engine::Bounds GetMaxBounds(const std::vector<std::string>&) const override { return GetBounds(); }

    engine::Bounds box;  ///< in its own space
};

void RowContainer::Describe(engine::ClassBuilder<RowContainer>& type) {
    type.Base<Node>()
        .Field("margin", &RowContainer::margin_)
        .Field("sortingOrderOffset", &RowContainer::sortingOrderOffset_)
        .Field("rotationMin", &RowContainer::rotationMin_)
        .Field("rotationMax", &RowContainer::rotationMax_)
        .Field("cellContent", &RowContainer::CellContent)
        .Field("initialPoolSize", &RowContainer::initialPoolSize_)
        .Field("rowMajorOrder", &RowContainer::rowMajorOrder_)
        .Field("deactivateOnHidden", &RowContainer::deactivateOnHidden_);
}

// Panel and snapper start switched off: BuildGrid enables the one, EnableSnapScroll the other.
// Methods that use them without a check need this to have run.
void RowContainer::OnAwake() {
    Node::OnAwake();
    if (auto* former = Get<ScrollZone>()) {
        KWLog::W(CommonLogCategories::UI)("Destroying deprecated ScrollZone");
        engine::SceneObject::Destroy(*former);
    }
    panel_ = &Object().GetOrAdd<UI::ScrollPanel>();
    panel_->Mode = UITypes::ScrollDirection::Horizontal;
    panel_->Limit = UITypes::ScrollLimitType::Elastic;
    panel_->PropagateTouch = true;
    EnableScrollPanel(false);
    snapper_ = &Object().GetOrAdd<PageSnapper>();
    snapper_->AutoSnap = snapper_->SnapOnDrag = false;
    snapper_->SetEnabled(false);
    UpdateHandlers::RegisterUpdateCallback(*this, true);
    // Where the template object is set later than this, no pool exists until the caller uses
    // InitPool.
    if (initialPoolSize_ >= 0 && CellContent) InitPool(initialPoolSize_);
}

// An existing pool isn't replaced, since Clear returns the cells to pool_. CellContent must be
// set.
bool RowContainer::InitPool(int poolSize) {
    if (poolSize < 0 || pool_) {
        KWLog::W(CommonLogCategories::UI)(
            "RowContainer {0} can not reinit pool because pool is disabled or alerady initialized", Object().Name());
        return false;
    }
    pool_ = SceneObjectPool::Instance()->InitPool(CellContent.get(), {poolSize, -1, PoolBehaviorType::AutoGrow});
    return pool_ != nullptr;
}

RowContainer::Cell* RowContainer::SpawnCell(float scale) {
    engine::SceneObject& content = panel_->ContentRect()->Object();
    Cell* cell = pool_ ? pool_->Request(&content) : &IOC::ActiveContainer::Instantiate(CellContent, &content);
    if (!cell) return nullptr;
    // Scaled from the template, not from the cell, which may come from the pool with the scale of
    // its last use: 0.5 in the template and a scale of 2 give 1 each time.
    cell->Transform().SetLocalScale(CellContent->Transform().LocalScale() * scale);
    for (Node* node : cell->GetAll<Node>()) node->SetDefaultScale(cell->Transform().LocalScale());
    Ground::Adopt(*cell);
    return cell;
}

// The former cells are gone even when this returns false, as Clear comes before the checks.
bool RowContainer::BuildGrid(int numCells, int rows, float scale) {
    Clear();
    if (numCells <= 0 || rows <= 0 || !CellContent || !OnCellInit || !panel_->ContentRect()) return false;
    rows_ = rows;
    // Rounded up, so that a column filled in part counts: 7 cells in 2 rows give (7 + 1) / 2 = 4
    // columns.
    columns_ = (numCells + rows - 1) / rows;
    panel_->ContentRect()->SetAnchoredPosition(panel_->GetViewRectBounds().center.Xy());
    for (int i = 0; i < numCells; ++i)
        if (Cell* cell = SpawnCell(scale)) {
            cell->SetActive(true);
            cells_.emplace_back(cell);
        }
    if (cells_.empty()) return false;
    PlaceCells();
    // OnCellInit may call Clear, which sets rows_ and columns_ to 0 and so ends both loops.
    for (int column = 0; column < columns_; ++column)
        for (int row = 0; row < rows_; ++row) InitCell(column, row);
    if (cells_.empty()) return false;  // whoever fills them has thought better of it
    cellsInitial_ = cells_;
    ComputeExtents(rows_, columns_);
    EnableScrollPanel(true);
    snapper_->Reload();
    RefreshCells();
    OnInitFinished();
    return true;
}

void RowContainer::InitCell(int column, int row) {
    // In a grid of 2 rows and 4 columns, column 1, row 0 is number 2, or number 1 in row-major
    // order. With 7 cells the last corner would be number 7 and is skipped.
    const int index = rowMajorOrder_ ? row * columns_ + column : column * rows_ + row;
    if (index >= int(cells_.size())) return;
    Cell& cell = *cells_[std::size_t(index)];
    cell.SetName(Extensions::MiscExt::Fmt("Cell_i{0}_c{1}_r{2}", index, column, row));
    OnCellInit(cell, column, row, index);
}

void RowContainer::ComputeExtents(int rows, int columns) {
    rows_ = rows;
    columns_ = columns;
    const auto extent = [](float cell, float margin, int count) {
        // Half a margin counts between neighbours and none after the last: 4 cells of 100 with a
        // margin of 10 give 105 * 4 - 5 = 415.
        return (cell + margin / 2) * float(count) - margin / 2;
    };
    size_ = {extent(cellSize_.x, margin_.x, columns), extent(cellSize_.y, margin_.y, rows)};
}

bool RowContainer::OnContainsPoint(engine::Vec2 point) const {
    return !cells_.empty() && Extensions::MiscExt::Contains2D(Extensions::MiscExt::GetMaxBounds(Object()), point);
}

void RowContainer::PlaceCells() {
    engine::SceneObject& content = panel_->ContentRect()->Object();
    auto& grid = content.GetOrAdd<GridLayout>();
    grid.SetEnabled(false);  // in its first frame it would lay out anew those that aren't hidden
    grid.RowSpacing = margin_.x;
    grid.ColSpacing = margin_.y;
    grid.RowOrientation = GridLayout::Orientation::Vertical;
    grid.MaxCols = rows_;
    grid.Layout();
    // Taken before the cells are tilted, so the random angles don't enter into the size.
    cellSize_ = grid.CalcBounds(*cells_.front()).size.Xy();
    engine::Random& random = engine::Application::Current().Random();
    for (const auto& cell : cells_) {
        places_.push_back(cell->Transform().LocalPosition());
        // The range is widened to include 0: limits of 2 and 5 give angles from 0 to 5.
        const float least = std::min(rotationMin_, 0.f), most = std::max(rotationMax_, 0.f);
        cell->Transform().SetAngle(least + (most - least) * random.Unit());
        // Clear subtracts the same offset, so it must not change while there are cells.
        for (engine::Renderer* drawn : cell->GetAllInTree<engine::Renderer>(true))
            drawn->SetSortingOrder(drawn->SortingOrder() + sortingOrderOffset_);
    }
    MeasureCells();
}

/// Those that are hidden count, too.
void RowContainer::MeasureCells() {
    engine::SceneObject& content = panel_->ContentRect()->Object();
    area_ = &content.GetOrAdd<FixedBounds>();
    // Measured in the content's own space, so how far it is scrolled at the moment doesn't matter.
    const engine::OwnSpace space(content.Transform());
    area_->box = Extensions::MiscExt::GetMaxBounds(content);
}

void RowContainer::Clear() {
    if (area_) area_->box = {};
    // The list is emptied first, so code that runs while a cell goes away finds no half-cleared
    // cells_.
    for (const auto& cell : std::exchange(cells_, {})) {
        if (!cell) continue;
        for (engine::Renderer* drawn : cell->GetAllInTree<engine::Renderer>(true))
            drawn->SetSortingOrder(drawn->SortingOrder() - sortingOrderOffset_);  // it may be used again
        // Cells that no pool takes back are destroyed at once.
        if (!pool_ || !pool_->Return(cell.Get())) cell->DestroyNow();
    }
    cellsInitial_.clear();
    places_.clear();
    rows_ = columns_ = 0;
    nextSort_.reset();
}

void RowContainer::OnActiveChanged(bool enabled) {
    Node::OnActiveChanged(enabled);
    if (enabled) RefreshCells();
}

void RowContainer::OnDie() {
    // Without OnAwake there is no panel to switch off.
    if (panel_) EnableScrollPanel(false);
    Clear();
    Node::OnDie();
}

void RowContainer::OnLateUpdate() {
    Node::OnLateUpdate();
    const bool isAtRest = panel_ && !panel_->IsMoving() && !panel_->IsDragging();
    // Sorting comes before the visibility check below, so the refresh it asks for happens in the
    // same frame.
    if (nextSort_ && isAtRest && engine::GameSeconds() > *nextSort_ && !Traveler::IsTraveling()) Sort();
    // Also by a popup that slides in with them.
    const auto* const content = panel_ ? panel_->ContentRect() : nullptr;
    const std::uint64_t place = content ? content->Transform().Version() : 0;
    // Stored before the test below, which skips its second half when a refresh is due; the same
    // move would otherwise count again in the next frame.
    const bool haveMoved = std::exchange(place_, place) != place;
    if (std::exchange(isRefreshDue_, false) || haveMoved) RefreshVisibility();
}

// What is seen

bool RowContainer::IsCellVisible(int index) const {
    if (index < 0 || index >= int(cells_.size()) || !cells_[std::size_t(index)]) return false;
    const float halfScreen = ScreenUtils::GetScreenRect().width / 2;
    // Distance is taken from x = 0 in the world. With a screen 20 wide and cells 4 wide, a cell
    // stays on up to 14 to either side.
    return std::abs(cells_[std::size_t(index)]->Transform().Position().x) <= halfScreen + cellSize_.x;
}

void RowContainer::RefreshVisibility() {
    for (int i = 0; i < int(cells_.size()); ++i) {
        const auto& cell = cells_[std::size_t(i)];
        if (!cell) continue;
        // A cell without a "MainPanel" is left as it is, unless whole cells are switched.
        engine::SceneObject* const hidden = deactivateOnHidden_ ? cell.Get() : cell->FindChild("MainPanel");
        if (hidden) hidden->SetActive(IsCellVisible(i));
    }
}

// Their order

void RowContainer::SortCells() {
    // Further requests don't put the time off: asked at 10 and again at 11.5, it is still due
    // after 12.
    if (!nextSort_) nextSort_ = engine::GameSeconds() + SortDelay;
}

void RowContainer::Sort() {
    nextSort_.reset();
    // Places aren't erased with the cells, so the later cells move up and close the gap.
    std::erase_if(cells_, [](const auto& cell) { return !cell; });
    if (SortMethod)
        std::stable_sort(cells_.begin(), cells_.end(),
                         [&](const auto& a, const auto& b) { return SortMethod(*a, *b); });
    MoveCells();
}

void RowContainer::MoveCells() {
    for (std::size_t i = 0; i < cells_.size(); ++i)
        if (cells_[i]) cells_[i]->Transform().SetLocalPosition(places_[i]);
    RefreshCells();
}

void RowContainer::ResetOrder() {
    cells_ = cellsInitial_;
    MoveCells();
}

// Scrolling

float RowContainer::PositionOf(int cell) const { return float(cell / rows_) / float(columns_ - 1); }

void RowContainer::ScrollTo(int cell) {
    // The position is the cell's column as a part of the way: cell 5 in 2 rows and 4 columns is in
    // column 2, at 2 / 3. A single column would divide by zero.
    if (columns_ > 1) panel_->MoveTo(PositionOf(cell), UITypes::Axis2D::X);
}

void RowContainer::SnapTo(int cell) {
    if (columns_ < 2) return;
    // A drag or a move still under way would carry the content off the new position.
    panel_->StopDrag(UITypes::Axis2D::X);
    panel_->StopMoveTo(UITypes::Axis2D::X);
    panel_->SetScrollPosition(PositionOf(cell), UITypes::Axis2D::X);
}

void RowContainer::EnableSnapScroll() {
    snapper_->AutoSnap = snapper_->SnapOnDrag = true;
    snapper_->SetEnabled(true);
}

void RowContainer::EnableScrollPanel(bool enable) {
    panel_->SetEnabled(enable);
    panel_->UpdateBounds();
}

}  // namespace KestrowLib

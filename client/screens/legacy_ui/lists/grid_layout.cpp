/*
 * Places an object's children into rows and columns by their measured boxes. Layout works at once
 * or joins a layout that is already due; LayoutLater starts a countdown that Frame runs down
 * before it calls Layout, and waiting_ holds those to be told afterwards. Arrange measures the
 * children first, since the sizes of rows and columns must be known before one can be placed.
 * Nested grids go from the inside out, because an outer grid measures the inner ones:
 * LayoutLaterParents waits for each in turn, LayoutLaterChildren staggers them by frames.
 */
#include "client/screens/legacy_ui/lists/grid_layout.h"

#include <algorithm>
#include <numeric>

#include "client/base/core/behaviour/routine_extensions.h"
#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/util/engine/component_ext.h"
#include "client/base/util/engine/transform_ext.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/node/node.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using engine::SceneObject;
using engine::Vec2;

/// A grid is laid out so many frames after those inside it.
constexpr int FramesToMeasure = 2;

void LayoutIn(GridLayout& grid, int frames, bool includeInactive) {
    Kestrow::SDK::Behaviour::RoutineExtensions::WaitForFramesAndExec(
        grid, frames + FramesToMeasure, [&grid, includeInactive] { grid.Layout({}, includeInactive); });
}

/// Has the grids below the object laid out, the innermost first. Answers how many of them lie within one another.
int LayoutBelow(const SceneObject& object, int depth, bool includeInactive) {
    int nested = 0;
    for (const auto& child : object.Children()) {
        // Depth 0 still visits the direct children. For grid A holding B holding C, a depth of 1
        // at A gives C 0, B 1 and A 2, so with FramesToMeasure they are laid out after 2, 3 and 4
        // frames.
        const int inside = depth > 0 ? LayoutBelow(*child, depth - 1, includeInactive) : 0;
        auto* const grid = child->Get<GridLayout>();
        if (!grid) continue;
        LayoutIn(*grid, inside, includeInactive);
        nested = std::max(nested, inside);
    }
    return object.Get<GridLayout>() ? nested + 1 : nested;
}

}  // namespace

// The numbers are written by hand and have to equal the enumerators' values; whoever reorders the
// enum changes them too.
std::vector<engine::EnumValue> EnumNames(GridLayout::Orientation*) { return {{"Horizontal", 0}, {"Vertical", 1}}; }
std::vector<engine::EnumValue> EnumNames(GridLayout::Anchor*) {
    return {{"TopOrLeft", 0}, {"Center", 1}, {"BottomOrRight", 2}};
}

void GridLayout::Describe(engine::ClassBuilder<GridLayout>& type) {
    type.Base<Component>()
        .Field("rowOrientation", &GridLayout::RowOrientation)
        .Field("maxCols", &GridLayout::MaxCols)
        .Field("mode", &GridLayout::Mode)
        .Field("useWidgetBounds", &GridLayout::UseWidgetBounds)
        .Field("anchorX", &GridLayout::AnchorX)
        .Field("anchorY", &GridLayout::AnchorY)
        .Field("rowSpacing", &GridLayout::RowSpacing)
        .Field("colSpacing", &GridLayout::ColSpacing)
        .Field("animOnLayout", &GridLayout::AnimOnLayout)
        .Field("enableDebug", &GridLayout::EnableDebug)
        .Field("animDuration", &GridLayout::AnimDuration);
}

void GridLayout::Layout(Callback onFinished, bool includeInactive) {
    if (LayoutPending()) return waiting_.push_back(std::move(onFinished));
    Arrange(includeInactive);
    // The list is swapped out before the calls, so a callback that asks for another layout joins
    // the next round instead of changing the list being walked.
    for (const Callback& waiting : std::exchange(waiting_, {})) waiting();
    onFinished();
}

void GridLayout::LayoutLater(Callback onFinished) {
    waiting_.push_back(std::move(onFinished));  // whoever asks is told, also when a layout is due already
    if (LayoutPending()) return Tell("LayoutLater already called");
    Tell("LayoutLater");
    // At least 1, as 0 would mean that nothing is due: Frame would never reach the layout and the
    // callback would go on waiting. With the default of 2, the second Frame lays out.
    pendingFrames_ = std::max(delayFrames_, 1);
}

void GridLayout::Frame() {
    // The count is 0 before Layout is called, or Layout would take itself for pending and only
    // queue up again.
    if (pendingFrames_ > 0 && --pendingFrames_ == 0) Layout();
}

engine::Task<> GridLayout::LayoutLaterParents() {
    // Refs, not pointers: several frames pass between the first grid and the last, and one may be
    // destroyed meanwhile.
    std::vector<engine::Ref<GridLayout>> grids;
    for (SceneObject* object = &Object(); object; object = object->Parent())
        if (auto* grid = object->Get<GridLayout>()) grids.emplace_back(grid);
    for (const auto& grid : grids) {
        if (grid) grid->LayoutLater();
        // A grid that has gone counts as done, or the wait for it would never end.
        const std::function<bool()> isDone = [&grid] { return !grid || !grid->LayoutPending(); };
        co_await engine::Until(isDone);
    }
}

void GridLayout::LayoutLaterChildren(int maxDepth, bool includeInactive) {
    LayoutIn(*this, LayoutBelow(Object(), maxDepth, includeInactive), includeInactive);
}

// The work

void GridLayout::Tell(const char* step) const {
    if (EnableDebug) KWLog::W(CommonLogCategories::UI)("{0}: {1}", Object().Path(), step);
}

float GridLayout::ApplyAnchor(Anchor anchor, float size) {
    if (anchor < Anchor::TopOrLeft || anchor > Anchor::BottomOrRight) throw engine::EngineException("anchor");
    // Relies on the enumerators being 0, 1 and 2: a block of 300 begins at 0, -150 or -300.
    return -size * float(anchor) / 2;
}

/// Not in the world: a popup has no size there while it comes.
engine::Bounds GridLayout::CalcBounds(SceneObject& child) const {
    const auto measure = [&] {
        // Lasts only as long as the measuring; the box is brought into the grid's space after
        // that.
        const engine::OwnSpace space(child.Transform());
        const auto widgets = UseWidgetBounds ? Extensions::ComponentExt::GetMaxWidgetBounds(child) : std::nullopt;
        return widgets ? *widgets : Extensions::MiscExt::GetMaxBounds(child);
    };
    return child.Transform().To(Transform()).TransformBounds(measure());
}

void GridLayout::Arrange(bool includeInactive) {
    namespace TransformExt = Extensions::TransformExt;
    // OnLayoutFinished isn't raised here, but the callbacks given to Layout and LayoutLater still
    // run.
    if (Object().Children().empty()) return Tell("LayoutInternal has no childern to layout");
    Tell("LayoutInternal");
    const auto children =
        includeInactive ? TransformExt::ChildrenWithBounds(Object()) : TransformExt::ActiveChildrenWithBounds(Object());
    // A "row" is a strip of up to MaxCols children whichever way it runs. When rows stand, width
    // and height, and AnchorX and AnchorY, change roles below.
    const bool isFlat = RowOrientation == Orientation::Horizontal;
    // At least 1, since the count is a divisor below.
    const std::size_t columns = std::size_t(std::max(MaxCols, 1));

    std::vector<engine::Bounds> bounds;
    // Rounded up: 7 children in 3 columns make (7 + 2) / 3 = 3 rows. With fewer children than
    // columns, only the columns in use get a size.
    std::vector<float> rowSizes((children.size() + columns - 1) / columns),
        columnSizes(std::min(columns, children.size()));
    for (std::size_t i = 0; i < children.size(); ++i) {
        const Vec2 size = bounds.emplace_back(CalcBounds(*children[i])).size.Xy();
        float& row = rowSizes[i / columns];
        float& column = columnSizes[i % columns];
        row = std::max(row, isFlat ? size.y : size.x);
        column = std::max(column, isFlat ? size.x : size.y);
    }
    // Twice, for both sides of each row, so the outer edges of the block get spacing too: a row of
    // 100 with a spacing of 5 takes 110.
    for (float& size : rowSizes) size += 2 * RowSpacing;
    for (float& size : columnSizes) size += 2 * ColSpacing;

    const auto sum = [](const std::vector<float>& sizes) { return std::accumulate(sizes.begin(), sizes.end(), 0.f); };
    float rowStart = ApplyAnchor(isFlat ? AnchorY : AnchorX, sum(rowSizes));
    const float firstColumn = ApplyAnchor(isFlat ? AnchorX : AnchorY, sum(columnSizes));
    float columnStart = firstColumn;
    for (std::size_t i = 0; i < children.size(); ++i) {
        const std::size_t row = i / columns, column = i % columns;
        // Row 0 is at its start already; each later one begins below the full size of the row
        // before it.
        if (column == 0 && row > 0) {
            columnStart = firstColumn;
            rowStart += rowSizes[row - 1];
        }
        const float alongRow = columnStart + columnSizes[column] / 2, acrossRow = rowStart + rowSizes[row] / 2;
        // The target is the middle of the cell. Down is negative: two rows of 50, centred, start
        // at -50, so their middles across are -25 and 25 and their y becomes 25 and -25.
        Place(i, *children[i], bounds[i], isFlat ? Vec2{alongRow, -acrossRow} : Vec2{acrossRow, -alongRow});
        columnStart += columnSizes[column];
    }
    OnLayoutFinished();
}

void GridLayout::Place(std::size_t index, SceneObject& child, const engine::Bounds& bounds, Vec2 target) const {
    const auto set = [&](const auto& setter) {
        setter(int(index), child.Transform(), target, bounds, Mode, AnimOnLayout, AnimDuration);
    };
    // A setter from outside replaces the standard one entirely, so it also has to heed mode and
    // animation itself.
    TransformPositionSetter ? set(TransformPositionSetter) : set(SetTransformPosition);
}

void GridLayout::SetTransformPosition(int, engine::Transform& child, Vec2 position, const engine::Bounds& bounds,
                                      UITypes::ScrollDirection mode, bool animate, float duration) {
    SceneObject& object = child.Object();
    const Vec2 now = child.LocalPosition().Xy();
    // Shifts the child by the distance from its box's middle to the target: at x 10 with the
    // middle at 14, a target of 50 gives 46. The bounds must therefore be measured at the child's
    // present position.
    Vec2 place = position + now - bounds.center.Xy();
    // The axis that the mode doesn't allow keeps its present value.
    if (mode == UITypes::ScrollDirection::Vertical) place.x = now.x;
    if (mode == UITypes::ScrollDirection::Horizontal) place.y = now.y;
    if (!animate) return child.SetLocalPosition(place);
    Node* node = object.Get<Node>();
    if (!node) node = &object.Add<Node>();
    node->RunAction(NodeActionMoveTo::Create(duration, place));
}

}  // namespace KestrowLib

/*
 * Measures the children of an object, deals them out in rows of at most MaxCols and moves each so
 * that the middle of what it draws lies in the middle of its cell. Layout does this at once, while
 * LayoutLater leaves it to Frame, which counts frames down; a Layout asked for in between only
 * queues its callback. Two coroutines lay out several grids in turn, inner ones before outer ones,
 * because the size of an outer cell depends on what lies in it.
 */
#include "client/legacy_ui/lists/grid_layout.h"

#include <algorithm>
#include <numeric>

#include "client/fx/actions/node_actions.h"
#include "client/legacy_ui/node/node.h"
#include "client/util/engine/component_ext.h"
#include "client/util/engine/transform_ext.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using engine::SceneObject;
using engine::Vec2;

/// Where a block of that size begins.
float StartOf(GridLayout::Anchor anchor, float size) { return -size * float(anchor) / 2; }

/// The grids below an object, the deepest first.
void CollectGrids(SceneObject& object, int depth, std::vector<engine::Ref<GridLayout>>& grids) {
    // Depth 0 still takes the grids of the direct children, 1 those of their children too; a
    // negative depth takes none.
    if (depth < 0) return;
    for (const auto& child : object.Children()) {
        CollectGrids(*child, depth - 1, grids);
        if (auto* grid = child->Get<GridLayout>()) grids.emplace_back(grid);
    }
}

}  // namespace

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
        .Field("animDuration", &GridLayout::AnimDuration);
}

void GridLayout::Layout(Callback onFinished, bool includeInactive) {
    if (LayoutPending()) return waiting_.push_back(std::move(onFinished));
    Arrange(includeInactive);
    // The list is emptied before the callbacks run, so one that asks for another layout can't
    // change the list being walked.
    for (const Callback& waiting : std::exchange(waiting_, {})) waiting();
    onFinished();
}

void GridLayout::LayoutLater(Callback onFinished) {
    if (LayoutPending()) return;
    waiting_ = {std::move(onFinished)};
    // At least one frame, since Frame doesn't count down from 0 and the layout would never come.
    pendingFrames_ = std::max(delayFrames_, 1);
}

void GridLayout::Frame() {
    if (pendingFrames_ > 0 && --pendingFrames_ == 0) Layout();
}

engine::Task<> GridLayout::LayoutLaterParents() {
    std::vector<engine::Ref<GridLayout>> grids;
    for (SceneObject* object = &Object(); object; object = object->Parent())
        if (auto* grid = object->Get<GridLayout>()) grids.emplace_back(grid);
    // Starts with this object's own grid and goes up. Each grid is waited for before its parent's
    // begins, so the parent measures children that are already arranged.
    for (const auto& grid : grids) {
        if (grid) grid->LayoutLater();
        // A grid destroyed during the wait counts as done, or the wait would never end.
        const std::function<bool()> isDone = [&grid] { return !grid || !grid->LayoutPending(); };
        co_await engine::Until(isDone);
    }
}

engine::Task<> GridLayout::LayoutLaterChildren(int maxDepth, bool includeInactive) {
    std::vector<engine::Ref<GridLayout>> grids;
    CollectGrids(Object(), maxDepth, grids);
    // Its own grid comes last, as its cells are measured from the grids below. One grid is done
    // per frame, so three below take four frames in all.
    grids.emplace_back(this);
    for (const auto& grid : grids) {
        co_await engine::NextFrame();
        if (grid) grid->Layout({}, includeInactive);
    }
}

// The work

engine::Bounds GridLayout::CalcBounds(SceneObject& child) const {
    // Falls back to the general bounds both when widget bounds aren't wanted and when the child
    // has none.
    const auto widgets = UseWidgetBounds ? Extensions::ComponentExt::GetMaxWidgetBounds(child) : std::nullopt;
    return widgets ? *widgets : Extensions::MiscExt::GetMaxBounds(child);
}

void GridLayout::Arrange(bool includeInactive) {
    namespace TransformExt = Extensions::TransformExt;
    const auto children =
        includeInactive ? TransformExt::ChildrenWithBounds(Object()) : TransformExt::ActiveChildrenWithBounds(Object());
    // Without children OnLayoutFinished isn't reached, though Layout still runs its callbacks.
    if (children.empty()) return;
    const engine::Rotation rotation = Transform().WorldRotation();
    Transform().SetWorldRotation({});  // boxes are measured along the axes
    const bool isFlat = RowOrientation == Orientation::Horizontal;
    const std::size_t columns = std::size_t(std::max(MaxCols, 1));
    const engine::Vec3 scale = Transform().WorldScale();
    // Turns a world size into one in the grid's own units; an axis scaled to 0 gives 0 instead of
    // a division by zero.
    const auto share = [](float size, float by) { return by == 0 ? 0 : size / std::abs(by); };

    std::vector<engine::Bounds> bounds;
    // The number of rows is rounded up: 7 children in 3 columns give (7 + 2) / 3 = 3. Fewer
    // children than MaxCols make only as many columns as there are children.
    std::vector<float> rowSizes((children.size() + columns - 1) / columns),
        columnSizes(std::min(columns, children.size()));
    for (std::size_t i = 0; i < children.size(); ++i) {
        const engine::Bounds& box = bounds.emplace_back(CalcBounds(*children[i]));
        const Vec2 size{share(box.size.x, scale.x), share(box.size.y, scale.y)};
        float& row = rowSizes[i / columns];
        float& column = columnSizes[i % columns];
        // A row is as thick as its largest child and a column as wide as its own. With vertical
        // orientation a row runs downwards, so x and y change roles.
        row = std::max(row, isFlat ? size.y : size.x);
        column = std::max(column, isFlat ? size.x : size.y);
    }
    for (float& size : rowSizes) size += 2 * RowSpacing;
    // Spacing goes on both sides of a cell, so neighbours that fill their cells lie twice
    // ColSpacing apart.
    for (float& size : columnSizes) size += 2 * ColSpacing;

    const auto sum = [](const std::vector<float>& sizes) { return std::accumulate(sizes.begin(), sizes.end(), 0.f); };
    // The anchor's number shifts the whole block: at a size of 100 it begins at 0, -50 or -100.
    float rowStart = StartOf(isFlat ? AnchorY : AnchorX, sum(rowSizes));
    const float firstColumn = StartOf(isFlat ? AnchorX : AnchorY, sum(columnSizes));
    float columnStart = firstColumn;
    for (std::size_t i = 0; i < children.size(); ++i) {
        const std::size_t row = i / columns, column = i % columns;
        if (column == 0 && row > 0) {
            columnStart = firstColumn;
            rowStart += rowSizes[row - 1];
        }
        const float alongRow = columnStart + columnSizes[column] / 2, acrossRow = rowStart + rowSizes[row] / 2;
        // Offsets grow to the right and downwards, hence the minus on y.
        Place(*children[i], bounds[i], isFlat ? Vec2{alongRow, -acrossRow} : Vec2{acrossRow, -alongRow});
        columnStart += columnSizes[column];
    }
    // Only now may the rotation come back: Place converts world centres that were measured without
    // it.
    Transform().SetWorldRotation(rotation);
    OnLayoutFinished();
}

/// The middle of what is drawn comes to lie there, wherever the child's own place is.
void GridLayout::Place(SceneObject& child, const engine::Bounds& bounds, Vec2 target) const {
    engine::Transform& transform = child.Transform();
    const Vec2 now = transform.LocalPosition().Xy();
    const Vec2 middle = Transform().InverseTransformPoint(bounds.center).Xy();
    // The child's own place is corrected by how far its drawing lies from it. With the place at
    // 10, the drawn middle at 14 and the target at 50 it goes to 46, which brings the middle to
    // 50.
    Vec2 place = target + now - middle;
    // In a scrolling list the axis across the scroll direction keeps its present value.
    if (Mode == UITypes::ScrollDirection::Vertical) place.x = now.x;
    if (Mode == UITypes::ScrollDirection::Horizontal) place.y = now.y;
    if (!AnimOnLayout) return transform.SetLocalPosition(place);
    Node* node = child.Get<Node>();
    if (!node) node = &child.Add<Node>();
    node->RunAction(NodeActionMoveTo::Create(AnimDuration, place));
}

}  // namespace KestrowLib

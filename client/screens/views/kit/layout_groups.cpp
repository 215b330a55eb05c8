/*
 * Arranges child rectangles in a column, a row or a grid and fits the height of the group to them.
 * Rebuild collects the children, lets the derived class place them through Arrange, sets the
 * height from its answer and then goes on to a group on the parent. Arrange measures downwards
 * from the upper edge and sideways from the middle, and Place turns that into anchors and
 * positions. Sizes have to be set before Place, which reads them.
 */
#include "client/screens/views/kit/layout_groups.h"

#include <algorithm>

#include "engine/scene/scene_object.h"

namespace Kestrow::SDK::UI::Layouts {

using engine::RectTransform;
using engine::Vec2;

void LayoutGroup::Describe(engine::ClassBuilder<LayoutGroup>& type) {
    type.Base<Component>()
        .Field("paddingTop", &LayoutGroup::paddingTop_)
        .Field("paddingBottom", &LayoutGroup::paddingBottom_);
}

// The group has to sit on an object with a RectTransform; with any other transform the cast throws
// std::bad_cast.
RectTransform& LayoutGroup::Rect() const { return dynamic_cast<RectTransform&>(Transform()); }

void LayoutGroup::Rebuild() {
    std::vector<RectTransform*> children;
    for (const auto& child : Object().Children())
        if (auto* rect = child->Transform().AsRect(); rect && child->IsActive()) children.push_back(rect);
    // Kept so that LateFrame can tell when someone else has changed the width. The height isn't
    // watched, as this method sets it itself.
    builtWidth_ = Rect().Size().x;
    Rect().SetSize({builtWidth_, Arrange(children) + paddingBottom_});
    engine::SceneObject* const parent = Object().Parent();
    // Comes last, because the group around this one reads the new height. It may also give this
    // one another width, which LateFrame then notices.
    if (auto* around = parent ? parent->Get<LayoutGroup>() : nullptr) around->Rebuild();
}

void LayoutGroup::LateFrame() {
    if (Rect().Size().x != builtWidth_) Rebuild();
}

void LayoutGroup::Place(RectTransform& child, float x, float top) const {
    // Read before the anchors move, since the size of a stretched child depends on them. With both
    // anchors at one point, the size delta below is the whole size.
    const Vec2 size = child.Size();
    child.SetAnchorMin({0.5f, 1});
    child.SetAnchorMax({0.5f, 1});
    child.SetSizeDelta(size);
    // The position is that of the pivot, so it is moved there from the middle of the upper edge. A
    // child 100 wide and 40 high with its pivot in the middle goes to x and -top - 20; with the
    // pivot at its upper left corner, to x - 50 and -top.
    child.SetAnchoredPosition({x + (child.Pivot().x - 0.5f) * size.x, -top - (1 - child.Pivot().y) * size.y});
}

void VerticalLayoutGroup::Describe(engine::ClassBuilder<VerticalLayoutGroup>& type) {
    type.Base<LayoutGroup>()
        .Field("spacing", &VerticalLayoutGroup::spacing_)
        .Field("margin", &VerticalLayoutGroup::margin_);
}

float VerticalLayoutGroup::Arrange(const std::vector<RectTransform*>& children) {
    float top = paddingTop_;
    for (RectTransform* child : children) {
        // A negative margin, as by default, leaves the children their own widths.
        if (margin_ >= 0) child->SetSize({Rect().Size().x - 2 * margin_, child->Size().y});
        Place(*child, 0, top);
        top += child->Size().y + spacing_;
    }
    // Takes off the spacing after the last child. With a top padding of 10, heights of 40 and 60
    // and a spacing of 5, the children start at 10 and 55 and the answer is 115.
    return children.empty() ? top : top - spacing_;
}

void HorizontalLayoutGroup::Describe(engine::ClassBuilder<HorizontalLayoutGroup>& type) {
    type.Base<LayoutGroup>()
        .Field("spacing", &HorizontalLayoutGroup::spacing_)
        .Field("fill", &HorizontalLayoutGroup::fill_)
        .Field("leastFirst", &HorizontalLayoutGroup::leastFirst_);
}

std::vector<engine::EnumValue> EnumNames(HorizontalLayoutGroup::Fill*) {
    return {{"None", 0}, {"First", 1}, {"All", 2}};
}

// The width of the first child itself doesn't count. In a group 600 wide with a spacing of 10, two
// others of 100 and 150 leave 600 - 110 - 160 = 330. The result can be negative.
float HorizontalLayoutGroup::WidthLeft(const std::vector<RectTransform*>& children) const {
    float width = Rect().Size().x;
    for (std::size_t i = 1; i < children.size(); ++i) width -= children[i]->Size().x + spacing_;
    return width;
}

void HorizontalLayoutGroup::FillWidth(const std::vector<RectTransform*>& children) const {
    if (fill_ == Fill::None || children.empty()) return;
    if (fill_ == Fill::First) return children.front()->SetSize({WidthLeft(children), children.front()->Size().y});
    // One spacing is added because n children have only n - 1 gaps. For 620 wide, a spacing of 10
    // and three children, the step is 210 and each child gets 200.
    const float step = (Rect().Size().x + spacing_) / float(children.size());
    for (RectTransform* child : children) child->SetSize({step - spacing_, child->Size().y});
}

float HorizontalLayoutGroup::Arrange(const std::vector<RectTransform*>& children) {
    // A "leastFirst" of 0 turns the second line off, and a single child has nothing to part from.
    const bool isFirstAlone = leastFirst_ > 0 && children.size() > 1 && WidthLeft(children) < leastFirst_;
    const auto second = isFirstAlone ? children.begin() + 1 : children.end();
    const std::vector<RectTransform*> line(children.begin(), second), others(second, children.end());
    // Only this line is filled. A first child standing alone gets the full width with either kind
    // of filling, while those below keep their widths.
    FillWidth(line);
    const float end = ArrangeLine(line, paddingTop_);
    return others.empty() ? end : ArrangeLine(others, end);
}

float HorizontalLayoutGroup::ArrangeLine(const std::vector<RectTransform*>& children, float top) {
    // Starts one spacing short, to make up for the one added with the first child. Widths of 100
    // and 50 with a spacing of 10 make 160, so the children's middles are at -30 and 55.
    float width = -spacing_, height = 0;
    for (const RectTransform* child : children) {
        width += child->Size().x + spacing_;
        height = std::max(height, child->Size().y);
    }
    float left = -width / 2;
    for (RectTransform* child : children) {
        Place(*child, left + child->Size().x / 2, top);
        left += child->Size().x + spacing_;
    }
    return top + height;
}

void GridLayoutGroup::Describe(engine::ClassBuilder<GridLayoutGroup>& type) {
    type.Base<LayoutGroup>()
        .Field("columns", &GridLayoutGroup::columns_)
        .Field("cellSize", &GridLayoutGroup::cellSize_)
        .Field("spacing", &GridLayoutGroup::spacing_)
        .Field("fill", &GridLayoutGroup::fill_)
        .Field("centered", &GridLayoutGroup::centered_);
}

float GridLayoutGroup::Arrange(const std::vector<RectTransform*>& children) {
    // With one spacing added, each column takes a cell and a spacing: 640 + 20 over 200 + 20 gives
    // three columns.
    const float width = Rect().Size().x + spacing_.x;
    const int fitting = int(width / (cellSize_.x + spacing_.x));
    // At least one column, even where no cell fits, so that the divisions below have no zero.
    const int count = int(children.size()), most = std::max(1, std::min(columns_, fitting));
    const int rows = (count + most - 1) / most;
    // Spreads the children evenly without changing the number of rows: five children with room for
    // four in a row stand as 3 and 2, not 4 and 1. A single row keeps its columns, so a few
    // children don't grow to fill it.
    const int columns = fill_ && rows > 1 ? (count + rows - 1) / rows : most;
    const Vec2 cell = fill_ ? Vec2{width / float(columns) - spacing_.x, cellSize_.y} : cellSize_;
    const Vec2 step = cell + spacing_;
    for (int i = 0; i < count; ++i) {
        // i - column is the first child of the row, so this counts those from there on. Of five
        // children in three columns, the last two both get 2 and stand half a step to either side
        // of the middle.
        const int column = i % columns, inRow = centered_ ? std::min(columns, count - i + column) : columns;
        children[std::size_t(i)]->SetSize(cell);
        Place(*children[std::size_t(i)], step.x * (float(column) - float(inRow - 1) / 2),
              paddingTop_ + step.y * float(i / columns));
    }
    return paddingTop_ + (rows == 0 ? 0 : float(rows) * step.y - spacing_.y);
}

}  // namespace Kestrow::SDK::UI::Layouts

#include "client/features/tutorial/guide_place.h"

#include <algorithm>
#include <cmath>

namespace Kestrow::SDK::Tutorial {

using engine::Rect;
using engine::Vec2;

Stand StandOf(std::string_view prefab) {
    return prefab == "right_left" ? Stand::RightLeft : prefab == "bottom_top" ? Stand::BottomTop : Stand::LeftRight;
}

Stand Mirror(Stand stand) {
    return stand == Stand::LeftRight ? Stand::RightLeft : stand == Stand::RightLeft ? Stand::LeftRight : stand;
}

ScreenCells::ScreenCells(Rect screen, int rows, int columns)
    : screen_(screen), rows_(std::max(1, rows)), columns_(std::max(1, columns)) {}

ScreenCells::Cell ScreenCells::GetCellContainingPosition(Vec2 point) const {
    const auto index = [](float way, float length, int count) {
        return length > 0 ? std::clamp(int(std::floor(way / length * float(count))), 0, count - 1) : 0;
    };
    return {index(point.y - screen_.y, screen_.height, rows_), index(point.x - screen_.x, screen_.width, columns_)};
}

Rect ScreenCells::Place(Vec2 size, Anchor anchor) const {
    const AnchorSide side(anchor);
    const auto index = [](float where, int count) { return where < 0 ? 0 : where > 0 ? count - 1 : count / 2; };
    const Vec2 cell{screen_.width / float(columns_), screen_.height / float(rows_)};
    const Vec2 middle{screen_.x + (float(index(side.x, columns_)) + 0.5f) * cell.x,
                      screen_.y + (float(index(side.y, rows_)) + 0.5f) * cell.y};
    return Rect::FromCenter(middle - Vec2{side.x * size.x / 2, side.y * size.y / 2}, size);
}

std::array<ScreenCells::Corner, 3> ScreenCells::FindCorners(Rect target, bool isMirrored) const {
    if (isMirrored) target.x = 2 * screen_.Center().x - target.Max().x;
    const Cell min = GetCellContainingPosition(target.Min()), max = GetCellContainingPosition(target.Max());
    const int middleRow = rows_ / 2, middleColumn = columns_ / 2;

    const Corner below{Stand::RightLeft, Anchor::LowerRight}, above{Stand::LeftRight, Anchor::UpperLeft},
        beside{Stand::BottomTop, Anchor::LowerRight};
    std::array<Corner, 3> corners{below, above, beside};
    const bool isHigh = min.row >= middleRow, isLow = !isHigh && max.row <= middleRow;
    if (!isHigh && !isLow && max.column <= middleColumn)
        corners = {beside, below, above};
    else if (isLow || (!isHigh && min.column >= middleColumn))
        corners = {above, below, beside};
    if (!isMirrored) return corners;
    for (auto& [stand, anchor] : corners) {
        stand = Mirror(stand);
        anchor = anchor == Anchor::UpperLeft ? Anchor::UpperRight : Anchor::LowerLeft;
    }
    return corners;
}

}  // namespace Kestrow::SDK::Tutorial

#pragma once

#include <array>
#include <string_view>

#include "client/features/tutorial/step_records.h"
#include "engine/math/rect.h"

namespace Kestrow::SDK::Tutorial {

/// How the guide and the bubble stand to each other. The names are those of the servers' settings.
enum class Stand { LeftRight, RightLeft, BottomTop };
/// The usual one for an unknown name.
Stand StandOf(std::string_view prefab);
Stand Mirror(Stand stand);

/// The screen in rows and columns of equal cells, from the lower left one. What is spoken of lies in some of them: the
/// guide stands where it is not.
class ScreenCells {
public:
    /// There is one cell at least.
    ScreenCells(engine::Rect screen, int rows, int columns);

    struct Cell {
        int row, column;
        constexpr bool operator==(const Cell&) const = default;
    };
    /// The nearest one for a point outside of the screen.
    Cell GetCellContainingPosition(engine::Vec2 point) const;

    /// Where something of this size lies at an anchor: from the middle of the cell there towards the middle of the
    /// screen.
    engine::Rect Place(engine::Vec2 size, Anchor anchor) const;

    struct Corner {
        Stand stand;
        Anchor anchor;
        constexpr bool operator==(const Corner&) const = default;
    };
    /// For a guide who speaks of what lies there, the best one first. Where people read from the right, all is
    /// mirrored.
    std::array<Corner, 3> FindCorners(engine::Rect target, bool isMirrored) const;

private:
    engine::Rect screen_;
    int rows_, columns_;
};

}  // namespace Kestrow::SDK::Tutorial

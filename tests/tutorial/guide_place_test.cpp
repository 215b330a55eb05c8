#include "client/features/tutorial/guide_place.h"

#include <gtest/gtest.h>

namespace {

using namespace Kestrow::SDK::Tutorial;
using engine::Rect;

TEST(ScreenCellsTest, TheGuideStandsWhereTheTargetIsNot) {
    constexpr Rect Screen{-360, -640, 720, 1280};
    struct Case {
        const char* target;
        Rect area;
        Stand stand;
        Anchor anchor;
    };
    const Case cases[] = {
        {"high", {-300, 300, 100, 100}, Stand::RightLeft, Anchor::LowerRight},
        {"low", {200, -500, 100, 100}, Stand::LeftRight, Anchor::UpperLeft},
        {"from low to high at the left", {-350, -500, 100, 1000}, Stand::BottomTop, Anchor::LowerRight},
        {"from low to high at the right", {200, -500, 100, 1000}, Stand::LeftRight, Anchor::UpperLeft},
        {"half of it above the screen", {-300, 600, 100, 100}, Stand::RightLeft, Anchor::LowerRight},
    };
    const ScreenCells cells(Screen, 5, 3);
    for (const auto& [target, area, stand, anchor] : cases) {
        SCOPED_TRACE(target);
        const auto best = cells.FindCorners(area, false).front();
        EXPECT_EQ(best.stand, stand);
        EXPECT_EQ(best.anchor, anchor);
        const Rect mirrored{-area.Max().x, area.y, area.width, area.height};
        const auto other = cells.FindCorners(mirrored, true).front();
        EXPECT_EQ(other.stand, Mirror(stand));
        EXPECT_EQ(AnchorSide(other.anchor).x, -AnchorSide(anchor).x);
        EXPECT_EQ(AnchorSide(other.anchor).y, AnchorSide(anchor).y);
    }
}

TEST(ScreenCellsTest, WordsBeginInTheMiddleOfTheirCell) {
    const ScreenCells cells({0, 0, 400, 300}, 3, 4);
    EXPECT_EQ(cells.Place({100, 50}, Anchor::LowerLeft), Rect(50, 50, 100, 50));
    EXPECT_EQ(cells.Place({100, 50}, Anchor::UpperRight), Rect(250, 200, 100, 50));
    EXPECT_EQ(cells.Place({100, 50}, Anchor::UpperCenter), Rect(200, 200, 100, 50));
    const ScreenCells none({0, 0, 400, 300}, 0, 0);  // settings may say so
    EXPECT_EQ(none.Place({100, 50}, Anchor::MiddleCenter), Rect(150, 125, 100, 50));
}

}  // namespace

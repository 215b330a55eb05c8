/*
 * Checks the geometry, number, vector and colour helpers with small inputs, mainly at their
 * limits: line ends, ties between axes, reversed ranges and malformed colour texts. The helpers
 * are called directly; only the bounds calculation also depends on shared state, the current
 * project settings.
 */
#include <gtest/gtest.h>

#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/util/engine/color_extensions.h"
#include "client/base/util/engine/math_utils.h"
#include "client/base/util/engine/vector_extensions.h"

namespace Kestrow::SDK {
namespace {

using engine::Color;
using engine::Vec2;
using engine::Vec4;

TEST(MathKw, LinesCross) {
    float alpha = 0;
    // The second line is given as a point and a direction. From (1, -1) upwards it meets the first
    // at x = 1, half of its length, so alpha is 0.5. A hit at the far end counts, one at the start
    // does not, and parallel lines set alpha to -1.
    EXPECT_TRUE(MathKw::LineIntersect({0, 0}, {2, 0}, {1, -1}, {0, 1}, alpha));
    EXPECT_FLOAT_EQ(alpha, 0.5f);
    EXPECT_TRUE(MathKw::LineIntersect({0, 0}, {2, 0}, {2, -1}, {0, 1}, alpha));
    EXPECT_FALSE(MathKw::LineIntersect({0, 0}, {2, 0}, {0, -1}, {0, 1}, alpha));
    EXPECT_FALSE(MathKw::LineIntersect({0, 0}, {2, 0}, {1, -1}, {1, 0}, alpha));
    EXPECT_EQ(alpha, -1);
}

TEST(MathKw, TurnedPointsStayInTheSquare) {
    const Vec2 quarter = MathKw::RotateNormalizedPosition({1, 0.5f}, 90);
    EXPECT_TRUE(MathKw::EqualsWithError(quarter, Vec2{0.5f, 1}, 1e-10f));
    // A plain turn by 45 degrees would carry the corner to about 1.2, outside the square. The
    // small margin allows for float rounding.
    for (float angle = -720; angle <= 720; angle += 15) {
        const Vec2 corner = MathKw::RotateNormalizedPosition({1, 1}, angle);
        EXPECT_TRUE(corner.x > -1e-5f && corner.x < 1.00001f && corner.y > -1e-5f && corner.y < 1.00001f) << angle;
    }
}

TEST(MathKw, RadiiFitTheirEdges) {
    // Two radii of 60 need 120 on an edge of 100, so both shrink to 50; the negative one becomes
    // 0.
    const Vec4 halves = MathKw::ClampToRect({60, 60, 0, -5}, {0, 0, 100, 100});
    EXPECT_FLOAT_EQ(halves.x, 50);
    EXPECT_FLOAT_EQ(halves.y, 50);
    EXPECT_EQ(halves.w, 0);
    EXPECT_FLOAT_EQ(MathKw::PackFloats(1, 0), 65534.f / 65535);
}

struct OlderGame : KestrowLib::IProjectSettings {
    bool UseHackyAABB() const override { return true; }
};

TEST(MathUtils, MeasuresPointsAndNumbers) {
    using namespace KestrowLib::MathUtils;
    const Vec2 points[] = {{1, 2}, {3, -4}};
    EXPECT_EQ(GetAABB(points, {10, 10}), engine::Bounds::FromMinMax({1, -4}, {3, 2}));
    OlderGame game;
    // Set only after the first check, because it changes the result: the position, ignored before,
    // now moves the centre from (2, -1) to (12, 9).
    KestrowLib::IProjectSettings::SetCurrent(&game);
    EXPECT_EQ(GetAABB(points, {10, 10}), (engine::Bounds{{12, 9}, {4, 6}}));
    EXPECT_EQ(GetAABB({}), engine::Bounds());

    // The minus sign counts as a digit. INT32_MIN is included because its negation does not fit an
    // int.
    const std::pair<int, int> digits[] = {{0, 1}, {9, 1}, {10, 2}, {-7, 2}, {1000000000, 10}, {INT32_MIN, 11}};
    for (const auto& [number, count] : digits) EXPECT_EQ(Digits(number), count);
}

TEST(VectorExtensions, KnowWhereTheyPoint) {
    using namespace Extensions;
    // The longer axis decides, a tie goes to the vertical one, and a zero vector points down.
    EXPECT_EQ(VectorExtensions::GetDirection({1, 1}), Direction::Up);
    EXPECT_EQ(VectorExtensions::GetDirection({-2, 1}), Direction::Left);
    EXPECT_EQ(VectorExtensions::GetDirection({}), Direction::Down);
    EXPECT_EQ(VectorExtensions::RandomRange(Vec2{5, 5}), 5);
    // Reversed limits return the first one.
    EXPECT_EQ(VectorExtensions::RandomRange(7, 3), 7);
}

TEST(ColorExtensions, ReadAndWriteHexadecimalTexts) {
    using namespace Extensions::ColorExtensions;
    // 0.5 of 255 is 127.5, which rounds up to 128, or 80 in hexadecimal.
    EXPECT_EQ(ColorToHex({1, 0.5f, 0, 1}), "FF8000");
    EXPECT_EQ(HexToColorHTML("#FF000080", {}), (Color{1, 0, 0, 128 / 255.f}));
    EXPECT_EQ(HexToColorHTML("0x00ff00", {}), (Color{0, 1, 0, 1}));
    EXPECT_EQ(HexToColor("0000FF7", {}), (Color{0, 0, 1, 1}));
    // The signed texts have the right length of six, and a plain number parser would accept them.
    for (const char* broken : {"", "12345", "GG0000", "-10000", "+10000"})
        EXPECT_EQ(HexToColorHTML(broken, Color::White()), Color::White()) << broken;
    EXPECT_EQ(MakeDarker({1, 1, 1, 0.5f}, 0.25f), (Color{0.25f, 0.25f, 0.25f, 0.5f}));
}

}  // namespace
}  // namespace Kestrow::SDK

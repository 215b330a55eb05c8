/*
 * Compares a distance field with distances worked out by hand, positive within the shape and
 * negative outside it, and checks shapes that have no area.
 */
#include "engine/text/distance_field.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(DistanceField, MeasuresFromTheEdgeOfTheWholeShape) {
    // A square of 10 pixels with a hole of 4, the hole drawn the other way round.
    const std::vector<std::vector<Vec2>> ring{{{0, 0}, {1, 0}, {1, 1}, {0, 1}},
                                              {{0.3f, 0.3f}, {0.3f, 0.7f}, {0.7f, 0.7f}, {0.7f, 0.3f}}};
    const DistanceField field(ring, 10, 4);
    // 10 pixels and a margin of 4 on either side make 18.
    ASSERT_EQ(field.Width(), 18);
    ASSERT_EQ(field.Height(), 18);
    EXPECT_EQ(field.Left(), -4);
    std::vector<std::uint8_t> pixels(18 * 18);
    field.Write(pixels.data(), 18);
    // Turns a byte back into pixels: 0 is -4, 255 is 4. Distances count from a pixel's middle, so
    // x = -4 lies 3.5 outside the edge.
    const auto distance = [&](int x, int y) { return (pixels[std::size_t((y + 4) * 18 + x + 4)] / 255.f - 0.5f) * 8; };
    EXPECT_NEAR(distance(-4, 5), -3.5, 0.05);
    EXPECT_NEAR(distance(-1, 1), -0.5, 0.05);
    EXPECT_NEAR(distance(0, 1), 0.5, 0.05);
    EXPECT_NEAR(distance(1, 5), 1.5, 0.05);
    EXPECT_NEAR(distance(4, 4), -1.5, 0.05);  // in the hole
    EXPECT_NEAR(distance(-2, -2), -1.5 * std::sqrt(2), 0.05);
    EXPECT_EQ(DistanceField({}, 10, 4).Width(), 0);
    EXPECT_EQ(DistanceField({{{1, 1}}}, 10, 4).Width(), 0);
}

}  // namespace
}  // namespace engine

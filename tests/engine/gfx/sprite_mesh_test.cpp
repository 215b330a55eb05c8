/*
 * Checks the geometry that is built for sliced, tiled and filled sprites, without drawing it. Each
 * test adds a sprite to an empty mesh and measures the result with two helpers: the visible area,
 * which shows gaps and overlaps, and the place where a given pixel column of the sprite ends up.
 */
#include "engine/gfx/sprite_mesh.h"

#include <gtest/gtest.h>

#include "engine/gfx/sprite.h"

namespace engine {
namespace {

// In units the card is 20 x 10, with borders of 4 at the sides and 2 above and below, because two
// pixels make one unit.
Sprite Card() {
    Sprite sprite;
    sprite.rect = {100, 200, 40, 20};
    sprite.pixelsPerUnit = 2;
    sprite.borders = {8, 4, 8, 4};
    return sprite;
}

/// Size of what is drawn, without edges that fade out.
double OpaqueArea(const Mesh& mesh) {
    double area = 0;
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
        const Vertex& a = mesh.vertices[mesh.indices[i]];
        const Vertex& b = mesh.vertices[mesh.indices[i + 1]];
        const Vertex& c = mesh.vertices[mesh.indices[i + 2]];
        if (a.color.a == 0 || b.color.a == 0 || c.color.a == 0) continue;
        // Half the length of the cross product is the area of the triangle, and abs makes the
        // winding irrelevant. Triangles that overlap count twice, so a wrong sum also reveals
        // doubled parts.
        area += std::abs((b.position - a.position).Cross(c.position - a.position).z) / 2;
    }
    return area;
}

/// Where a pixel column of the sprite is drawn first.
float PlaceOfColumn(const Mesh& mesh, float pixel) {
    for (const Vertex& vertex : mesh.vertices) {
        // Turns the texture coordinate back into a pixel column: times 40, less the 100 where the
        // card's rectangle begins. Column 8 thus has the coordinate 2.7.
        if (std::abs(vertex.uv0.x * 40 - 100 - pixel) < 0.01f) return vertex.position.x;
    }
    // The areas in these tests have no negative positions, so -1 can't be taken for a place.
    return -1;
}

TEST(SpriteMesh, SlicedBordersKeepTheirWidthWhileThereIsRoom) {
    struct Case {
        float width, unit, leftEnd, rightBegin;
    };
    // A border of 4 units ends at 4, or at 12 when a unit counts three times. At a width of 6 the
    // two borders would need 8, so they share the room and meet at 3.
    for (const Case& c : {Case{100, 1, 4, 96}, Case{100, 3, 12, 88}, Case{6, 1, 3, 3}}) {
        Mesh mesh;
        AddSlicedSprite(mesh, Card(), {0, 0, c.width, 50}, Color::White(), c.unit);
        EXPECT_FLOAT_EQ(PlaceOfColumn(mesh, 8), c.leftEnd) << c.width;
        EXPECT_FLOAT_EQ(PlaceOfColumn(mesh, 32), c.rightBegin) << c.width;
        EXPECT_NEAR(OpaqueArea(mesh), c.width * 50, 0.01f);
    }
    Mesh low;
    AddSlicedSprite(low, Card(), {0, 0, 100, 2}, Color::White());
    EXPECT_FLOAT_EQ(PlaceOfColumn(low, 8), 2) << "half as high, half as wide: corners stay round";
    Mesh frame;
    // The last argument leaves out the middle, which is 100 - 2 x 4 = 92 wide and 50 - 2 x 2 = 46
    // high.
    AddSlicedSprite(frame, Card(), {0, 0, 100, 50}, Color::White(), 1, false);
    EXPECT_NEAR(OpaqueArea(frame), 100 * 50 - 92 * 46, 0.01f);
}

TEST(SpriteMesh, TilesAreRepeatedAndCutAtTheEnd) {
    Sprite sprite = Card();
    sprite.borders = {};
    struct Case {
        Vec2 size;
        std::size_t tiles;
    };
    // A tile is 20 x 10 units. A width of 50 needs two and a half, so three; 40 x 25 needs two
    // columns and three rows, so six.
    for (const Case& c : {Case{{20, 10}, 1}, Case{{50, 10}, 3}, Case{{40, 25}, 6}}) {
        Mesh mesh;
        AddTiledSprite(mesh, sprite, Rect::FromMinMax({}, c.size), Color::White());
        EXPECT_EQ(mesh.vertices.size() / 4, c.tiles);
        EXPECT_NEAR(OpaqueArea(mesh), c.size.x * c.size.y, 0.01f);
    }
    Mesh cut;
    AddTiledSprite(cut, sprite, {0, 0, 50, 10}, Color::White());
    // The last tile begins at 40 and is cut at 50. Its right side therefore shows pixel column 20
    // of 40.
    EXPECT_FLOAT_EQ(cut.vertices.back().position.x, 40);
    EXPECT_FLOAT_EQ(cut.vertices[cut.vertices.size() - 2].uv0.x * 40 - 100, 20) << "half a tile at the end";

    // A pixel stretched over a screen must not become millions of tiles.
    sprite.rect = {0, 0, 1, 1};
    Mesh many;
    // At half a unit per tile this would be 6000 x 6000 tiles; the limit checked below is 200 in
    // each direction.
    AddTiledSprite(many, sprite, {0, 0, 3000, 3000}, Color::White());
    EXPECT_NEAR(OpaqueArea(many), 9e6f, 9e2f);
    EXPECT_LE(many.vertices.size(), 200u * 200 * 4);
}

TEST(SpriteMesh, AFillShowsItsPartOfTheSprite) {
    using Method = SpriteFill::Method;
    using Origin = SpriteFill::Origin;
    const Rect area{10, 10, 60, 60};
    // Amounts below 0 and above 1 must act like 0 and 1.
    for (const float amount : {-1.f, 0.f, 0.125f, 0.25f, 0.5f, 0.875f, 1.f, 7.f}) {
        const float shown = std::clamp(amount, 0.f, 1.f);
        // Each origin is tried with each method, also where the two don't belong together, such as
        // Top with Horizontal. The area must be right even then.
        for (const Origin origin : {Origin::Bottom, Origin::Right, Origin::Top, Origin::Left}) {
            for (const Method method : {Method::Horizontal, Method::Vertical, Method::Radial}) {
                for (const bool clockwise : {true, false}) {
                    Mesh mesh;
                    AddFilledSprite(mesh, Card(), area, Color::White(), {method, origin, clockwise, amount});
                    EXPECT_NEAR(OpaqueArea(mesh), shown * 3600, 0.5f) << amount << " " << int(method) << int(origin);
                }
            }
        }
    }
    Mesh bar;
    AddFilledSprite(bar, Card(), area, Color::White(), {Method::Horizontal, Origin::Left, true, 0.5f});
    EXPECT_FLOAT_EQ(PlaceOfColumn(bar, 8), area.x + 4) << "its end stays round, however long it is";
    const auto middleOfQuarter = [&](Origin origin, bool clockwise) {
        Mesh mesh;
        AddFilledSprite(mesh, Card(), area, Color::White(), {Method::Radial, origin, clockwise, 0.25f});
        Vec3 sum;
        // The mean of six corners shows in which quarter around the middle (40, 40) the filled
        // part lies.
        for (int i = 1; i < 7; ++i) sum += mesh.vertices[std::size_t(i)].position / 6;
        return Vec2{sum.x > 40 ? 1.f : -1.f, sum.y > 40 ? 1.f : -1.f};
    };
    // Y points up: clockwise from the top comes the upper right quarter, and counter-clockwise
    // from the bottom the lower right one.
    EXPECT_EQ(middleOfQuarter(Origin::Top, true), (Vec2{1, 1}));
    EXPECT_EQ(middleOfQuarter(Origin::Top, false), (Vec2{-1, 1}));
    EXPECT_EQ(middleOfQuarter(Origin::Left, true), (Vec2{-1, 1}));
    EXPECT_EQ(middleOfQuarter(Origin::Bottom, false), (Vec2{1, -1}));
}

}  // namespace
}  // namespace engine

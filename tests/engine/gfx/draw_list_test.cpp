#include "engine/gfx/draw_list.h"

#include "engine/gfx/material.h"
#include "engine/gfx/mesh.h"
#include "tests/support/graphics.h"

namespace engine {
namespace {

using test_support::PixelAt;

class DrawListTest : public test_support::GraphicsTest {};

Mesh Quad(const Rect& area) {
    Mesh mesh;
    const Vec2 min = area.Min(), max = area.Max();
    mesh.AddQuad({min}, {{max.x, min.y}}, {max}, {{min.x, max.y}});
    return mesh;
}

TEST_F(DrawListTest, DrawsAQuad) {
    const Mesh mesh = Quad({10, 10, 20, 20});
    const Material material(FindShader("sprite"));
    const Image picture = Draw({{.mesh = &mesh, .tint = Color::Hex(0xFF8040), .material = &material}});
    EXPECT_EQ(PixelAt(picture, 9, 10), 0u);
    EXPECT_EQ(PixelAt(picture, 10, 10), 0xFF8040u);
    EXPECT_EQ(PixelAt(picture, 29, 29), 0xFF8040u);
    EXPECT_EQ(PixelAt(picture, 30, 29), 0u);
}

}  // namespace
}  // namespace engine

/*
 * Draws simple quads through a DrawList into a picture of 64 by 64 pixels and checks single
 * pixels, the number of draw calls and what is refused. Items are handed over between Begin, which
 * sets the camera, and End; after that the picture can be captured. The list may join items into
 * one call as long as the picture stays what painting one by one would give. Larger tests use it
 * directly, shorter ones go through the Draw helper of the base fixture.
 */
#include "engine/gfx/draw_list.h"

#include <random>

#include "engine/base/errors.h"
#include "engine/gfx/material.h"
#include "engine/gfx/mesh.h"
#include "engine/gfx/render_texture.h"
#include "engine/gfx/sprite.h"
#include "engine/gfx/sprite_mesh.h"
#include "tests/support/graphics.h"

namespace engine {
namespace {

using test_support::PixelAt;

constexpr std::uint32_t Red = 0xFF0000, Green = 0x00FF00, Blue = 0x0000FF;

Mesh Quad(const Rect& area) {
    Mesh mesh;
    // The corners go round from the lower left: lower right, upper right, upper left.
    const Vec2 min = area.Min(), max = area.Max();
    mesh.AddQuad({min}, {{max.x, min.y}}, {max}, {{min.x, max.y}});
    return mesh;
}

class DrawListTest : public test_support::GraphicsTest {
protected:
    void SetUp() override {
        GraphicsTest::SetUp();
        // The base can leave the device empty, and then no material is made.
        if (device) material = std::make_unique<Material>(FindShader("sprite"));
    }

    std::unique_ptr<Material> material;
    const Mesh all = Quad({0, 0, 64, 64}), left = Quad({0, 0, 32, 64}), lower = Quad({0, 0, 64, 32});
};

// Whatever is taken together, the picture must be as if everything were painted one by one.
TEST_F(DrawListTest, BatchesNeverChangeThePicture) {
    // A fixed seed gives the same scenes on each run, so a failure can be repeated.
    std::mt19937 random(7);
    const auto below = [&](int limit) { return int(random() % unsigned(limit)); };
    // Same shader, but three objects, so that neighbouring items often differ in material and the
    // list has a reason to reorder them.
    const Material materials[] = {Material(material->GetShader()), Material(material->GetShader()),
                                  Material(material->GetShader())};
    DrawList list(*device);
    int items = 0;
    for (int round = 0; round < 40; ++round) {
        struct Painted {
            int layer, order;
            Rect area;
            std::uint32_t color;
        };
        std::vector<Painted> painted;
        list.Begin({.world = {0, 0, 64, 64}, .background = Color::Black()});
        for (int i = below(60); i >= 0; --i) {
            // Odd rounds have sizes up to 10 and little overlap, even ones up to 40 and much of
            // it; overlap is what forbids joining items out of order.
            const int size = 1 + below(round % 2 ? 10 : 40);
            // Inside braces the values are worked out from left to right, which keeps the random
            // sequence the same everywhere.
            painted.push_back({below(3) - 1,
                               below(5) - 2,
                               {float(below(60)), float(below(60)), float(size), float(size)},
                               std::uint32_t(random() & 0xFFFFFF)});
            const auto& [layer, order, area, color] = painted.back();
            // Lives for one turn of the loop, while End comes after it, so Draw must take what it
            // needs from the mesh at once.
            const Mesh mesh = Quad({0, 0, 1, 1});
            EXPECT_TRUE(list.Draw({.mesh = &mesh,
                                   .transform = Matrix::Transform(area.Min(), {}, Vec3(area.Size(), 1)),
                                   .tint = Color::Hex(color),
                                   .material = &materials[below(3)],
                                   .layer = layer,
                                   .order = order}));
        }
        list.End();
        // The expected picture: sorted by layer and then order, with equal items left as they were
        // added. A plain sort could swap those and expect the wrong colour.
        std::stable_sort(painted.begin(), painted.end(), [](const Painted& a, const Painted& b) {
            return std::pair(a.layer, a.order) < std::pair(b.layer, b.order);
        });
        const Image picture = device->Capture();
        for (int y = 0; y < 64; ++y) {
            for (int x = 0; x < 64; ++x) {
                std::uint32_t expected = 0;
                for (const Painted& p : painted) {
                    // Pixels are tested at their centre, which can't fall on an edge since the
                    // areas have whole coordinates. The last item that contains it is on top.
                    if (p.area.Contains({float(x) + 0.5f, float(y) + 0.5f})) expected = p.color;
                }
                ASSERT_EQ(PixelAt(picture, x, y), expected) << "round " << round << " at " << x << ", " << y;
            }
        }
        items += int(painted.size());
    }
    // The counts run on over the rounds, as Begin doesn't reset them.
    EXPECT_EQ(list.Counted().items, items);
    EXPECT_LT(list.Counted().drawCalls, items / 2);
}

TEST_F(DrawListTest, RowsOfDifferentLooksTakeACallForEachLook) {
    const Material other(material->GetShader());
    DrawList list(*device);
    list.Begin({.world = {0, 0, 64, 64}});
    for (int i = 0; i < 8; ++i) {
        const Mesh row = Quad({0, float(i) * 8, 64, 8}), label = Quad({4, float(i) * 8 + 2, 20, 4});
        list.Draw({.mesh = &row, .material = material.get()});
        list.Draw({.mesh = &label, .material = &other});
    }
    list.End();
    // Rows don't overlap one another, and a label lies within its own row. So the 16 items can be
    // painted as eight rows followed by eight labels, in two calls.
    EXPECT_EQ(list.Counted().drawCalls, 2);
}

TEST_F(DrawListTest, MasksShowTheirContentOnlyInside) {
    // A mask counts the stencil up where its picture is at least half opaque.
    Mesh fading = left;
    // Alpha falls from 255 at x = 0 to 0 at x = 32 and reaches one half at 16. The centre of pixel
    // 14 has about 0.55 and counts as mask, that of pixel 18 has about 0.42 and doesn't.
    for (Vertex& vertex : fading.vertices) vertex.color.a = vertex.position.x > 0 ? 0 : 255;
    MaterialParameters outer, inner, inOuter, inInner;
    outer.Set("_StencilOp", 3);
    outer.Set("_AlphaCutoff", 0.5f);
    outer.Set("_ColorMask", 0);
    // Copied after outer is complete, so inner counts up in the same way, but only where the outer
    // mask has already left a 1. Where both apply the count is 2, which inInner asks for.
    inner = outer;
    inner.Set("_StencilComp", 3);
    inner.Set("_Stencil", 1);
    inOuter.Set("_StencilComp", 3);
    inOuter.Set("_Stencil", 1);
    inInner.Set("_StencilComp", 3);
    inInner.Set("_Stencil", 2);

    // The order matters: the red content is painted while the count is still 1 throughout the
    // outer mask, before the inner one raises it in the lower half.
    const Image picture =
        Draw({{.mesh = &fading, .material = material.get(), .parameters = &outer},
              {.mesh = &all, .tint = Color::Hex(Red), .material = material.get(), .parameters = &inOuter},
              {.mesh = &lower, .material = material.get(), .parameters = &inner},
              {.mesh = &all, .tint = Color::Hex(Blue), .material = material.get(), .parameters = &inInner}});
    EXPECT_EQ(PixelAt(picture, 14, 40), Red);
    EXPECT_EQ(PixelAt(picture, 18, 40), 0u) << "too faint a part of the mask";
    EXPECT_EQ(PixelAt(picture, 14, 20), Blue);
    EXPECT_EQ(PixelAt(picture, 40, 20), 0u) << "inside the inner mask, outside the outer one";
}

TEST_F(DrawListTest, ClipsAndReportsWhatIsSeen) {
    DrawList list(*device);
    // The viewport is the right half and the lower half of the picture, 32 pixels for 10 units or
    // 3.2 for one. The clip ends at x = 5, pixel 32 + 16 = 48, and starts at y = 5, pixel 16;
    // hence the checks on both sides of these edges.
    list.Begin({.world = {0, 0, 10, 10}, .viewport = {0.5f, 0, 0.5f, 0.5f}, .background = Color::Hex(Blue)});
    const Mesh square = Quad({0, 0, 10, 10}), outside = Quad({10, 0, 5, 5});
    EXPECT_TRUE(
        list.Draw({.mesh = &square, .tint = Color::Hex(Red), .material = material.get(), .clip = Rect{-5, 5, 10, 20}}));
    // The quad begins at x = 10, where the world ends, and touching the edge doesn't count as
    // seen.
    EXPECT_FALSE(list.Draw({.mesh = &outside, .material = material.get()}));
    EXPECT_FALSE(list.Draw({.mesh = &square, .material = material.get(), .clip = Rect{20, 0, 5, 5}}));
    const Mesh empty;
    EXPECT_FALSE(list.Draw({.mesh = &empty, .material = material.get()}));
    list.End();
    const Image picture = device->Capture();
    EXPECT_EQ(PixelAt(picture, 47, 16), Red);
    EXPECT_EQ(PixelAt(picture, 48, 16), Blue);
    EXPECT_EQ(PixelAt(picture, 47, 15), Blue);
    // The clip reaches to x = -5, but nothing may be painted left of the viewport.
    EXPECT_NE(PixelAt(picture, 31, 16), Red);
}

TEST_F(DrawListTest, AnObjectsParametersLeaveItsMaterialAlone) {
    material->SetColor(Color::Hex(Red));
    MaterialParameters own;
    own.Set("_Color", Color::Hex(Green));
    const Image picture = Draw(
        {{.mesh = &all, .material = material.get()}, {.mesh = &left, .material = material.get(), .parameters = &own}});
    // The left quad takes green from its own parameters; the right side still shows the red of the
    // shared material.
    EXPECT_EQ(PixelAt(picture, 10, 10), Green);
    EXPECT_EQ(PixelAt(picture, 40, 10), Red);
    EXPECT_EQ(material->GetColor(), Color::Hex(Red));
}

TEST_F(DrawListTest, ACameraDrawsIntoATexture) {
    RenderTexturePool pool;
    const std::shared_ptr<RenderTexture> target = pool.Take(32, 32);
    ASSERT_TRUE(target);
    DrawList list(*device);
    list.Begin({.world = {0, 0, 64, 64}, .target = target.get(), .background = Color::Hex(Green)});
    list.Draw({.mesh = &lower, .tint = Color::Hex(Red), .material = material.get()});
    list.End();

    Mesh mesh;
    AddSprite(mesh, *Sprite::Whole(target), {0, 0, 64, 64}, Color::White());
    const Image picture = Draw({{.mesh = &mesh, .material = material.get(), .texture = target.get()}});
    // Red was painted in the lower half of the texture, so this also shows that a texture drawn
    // into doesn't come out upside down.
    EXPECT_EQ(PixelAt(picture, 32, 10), Red);
    EXPECT_EQ(PixelAt(picture, 32, 50), Green);

    pool.GiveBack(target);
    // A texture given back is handed out again, but only for the same size.
    EXPECT_NE(pool.Take(32, 16), target);
    EXPECT_EQ(pool.Take(32, 32), target);
}

TEST_F(DrawListTest, RefusesWhatWouldReadForeignMemory) {
    Mesh broken = left;
    // A quad has vertices 0 to 3, so index 4 is the first one past the end.
    broken.indices.back() = 4;
    DrawList list(*device);
    // Drawing before Begin is refused as well.
    EXPECT_THROW(list.Draw({.mesh = &left, .material = material.get()}), EngineException);
    list.Begin({.world = {0, 0, 64, 64}});
    EXPECT_THROW(list.Draw({.mesh = &broken, .material = material.get()}), EngineException);
    // The list has to stay usable after a refused item, so the frame can still be ended.
    list.End();
}

}  // namespace
}  // namespace engine

/*
 * Checks shaders from their source text to the pixels they produce: error messages, parameters
 * declared in the source, and the two shipped shaders for text and rounded rectangles. The drawing
 * tests build a mesh by hand, draw it through the fixture and compare single pixels, with one unit
 * of the mesh falling on one pixel and y pointing up.
 */
#include "engine/gfx/shader.h"

#include "engine/gfx/material.h"
#include "engine/gfx/mesh.h"
#include "engine/gfx/sprite_mesh.h"
#include "engine/gfx/texture.h"
#include "tests/support/console_capture.h"
#include "tests/support/graphics.h"

namespace engine {
namespace {

using test_support::PixelAt;

class ShaderTest : public test_support::GraphicsTest {};

TEST_F(ShaderTest, AMistakeIsOneLineWithItsPlace) {
    test_support::ConsoleCapture console;
    // The mistake is in the fourth line of this text, and the message must say 4, whatever Compile
    // itself puts in front of the source.
    EXPECT_FALSE(Shader::Compile("\n\nvoid main() {\n    fragment = nonsense;\n}\n", "broken"));
    EXPECT_FALSE(ShaderLibrary("assets/shaders").Find("missing"));
    const auto lines = console.Take();
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_THAT(lines[0].text, testing::HasSubstr("\"broken\""));
    EXPECT_THAT(lines[0].text, testing::HasSubstr(":4("));
    EXPECT_THAT(lines[0].text, testing::Not(testing::HasSubstr("\n")));
    EXPECT_THAT(lines[1].text, testing::HasSubstr("missing.glsl"));
}

TEST_F(ShaderTest, KnowsItsParametersAndTheirValues) {
    const auto shader = Shader::Compile(
        "#pragma blend additive\n"
        "#pragma parameter _Glow 0.5\n"
        "#pragma parameter _Color 1 0.5 0 1\n"
        "uniform sampler2D _MainTex;\n"
        "uniform vec4 _Color;\n"
        "void main() { fragment = texture(_MainTex, uv) * _Color * tint; }\n",
        "glow");
    ASSERT_TRUE(shader);
    Material material(shader);
    EXPECT_EQ(material.Blend(), BlendMode::Additive);
    EXPECT_TRUE(material.HasParameter("_Glow"));
    EXPECT_TRUE(material.HasParameter("_MainTex"));
    EXPECT_FALSE(material.HasParameter("_color")) << "names keep their case";
    EXPECT_EQ(material.GetColor(), (Color{1, 0.5f, 0, 1}));
}

// One line of a row of eight texels: the outline lies where the value passes a half.
TEST_F(ShaderTest, TextIsCutAtTheDistanceThatEachCornerAsksFor) {
    Texture glyph("glyph", TextureFormat::Distance, 8, 1);
    // Each texel covers 8 pixels, so texel 2 (104) has its centre at x = 20 and texel 3 (136) at x
    // = 28. The value passes a half, 127.5, near x = 25.9: pixel 24 stays dark and pixel 28 is
    // lit. An edge of 0.25 means 63.75, passed near x = 9.9, between pixels 8 and 12.
    const std::uint8_t distances[8] = {40, 72, 104, 136, 168, 200, 232, 255};
    glyph.Update(0, 0, 8, 1, distances);
    Material text(FindShader("text"));
    text.Parameters().Set("_Spread", 4);
    const auto bar = [](float y, float edge) {
        Mesh mesh;
        const auto corner = [&](float u, float v) {
            // The edge travels in the second texture coordinate of each corner, so plain and bold
            // text can share one material.
            return Vertex{{u * 64, y + v * 8}, {255, 255, 255}, {u, v}, {edge, 0}};
        };
        mesh.AddQuad(corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1));
        return mesh;
    };
    const Mesh plain = bar(0, 0.5f), bold = bar(8, 0.25f);
    const Image picture = Draw({{.mesh = &plain, .material = &text, .texture = &glyph},
                                {.mesh = &bold, .material = &text, .texture = &glyph}});
    EXPECT_EQ(PixelAt(picture, 24, 4), 0u);
    EXPECT_EQ(PixelAt(picture, 28, 4), 0xFFFFFFu);
    EXPECT_EQ(PixelAt(picture, 8, 12), 0u);
    EXPECT_EQ(PixelAt(picture, 12, 12), 0xFFFFFFu);
}

TEST_F(ShaderTest, RoundedRectanglesHaveTheirOwnCorners) {
    const Material material(FindShader("rounded_rectangle"));
    Mesh mesh;
    // This one covers x from 2 to 62 and y from 2 to 30. Pixel (4, 27) lies about 16.3 from the
    // centre of the upper left rounding at (16, 16), which is more than the radius of 14.
    AddRoundedRectangle(mesh, {2, 2, 60, 28}, Color::White(), {.topLeft = 14, .bottomRight = 14});
    // The radius of 90 is cut to the height of 28, which puts the centre of the rounding at (34,
    // 34); pixel (52, 58) is about 30.7 away and so outside. The border of 6 ends at x = 8, and
    // without softness pixel 7 is full and pixel 8 empty.
    AddRoundedRectangle(mesh, {2, 34, 60, 28}, Color::White(), {.topRight = 90, .border = 6, .softness = 0});
    const Image picture = Draw({{.mesh = &mesh, .material = &material}});
    struct Case {
        int x, y;
        bool isInside;
        const char* what;
    };
    const Case cases[] = {
        {32, 16, true, "middle"},
        {3, 3, true, "square lower left corner"},
        {60, 28, true, "square upper right corner"},
        {4, 27, false, "round upper left corner"},
        {59, 4, false, "round lower right corner"},
        {1, 16, false, "outside"},
        {5, 48, true, "border"},
        {7, 48, true, "inner end of the border"},
        {8, 48, false, "hole"},
        {3, 60, true, "square corner of the border"},
        {52, 58, false, "a radius is never more than the shorter side"},
        {61, 36, true, "square lower right corner of the border"},
    };
    for (const Case& c : cases) EXPECT_EQ(PixelAt(picture, c.x, c.y), c.isInside ? 0xFFFFFFu : 0u) << c.what;
}

}  // namespace
}  // namespace engine

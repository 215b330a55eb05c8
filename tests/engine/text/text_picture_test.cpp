#include "engine/data/json.h"
#include "engine/gfx/material.h"
#include "engine/gfx/texture.h"
#include "engine/text/font_library.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/glyph_mesh.h"
#include "engine/text/glyph_textures.h"
#include "engine/text/text_layout.h"
#include "tests/support/files.h"
#include "tests/support/graphics.h"

namespace engine {
namespace {

constexpr int Width = 720, Height = 560;
constexpr std::uint32_t Background = 0x4B3587;

struct Line {
    const char* text;
    float size;
    TextAnchor anchor;
    float y;
};

constexpr Line Page[] = {
    {"Choose a pawn — ¡añádeles más! Größe", 32, TextAnchor::UpperLeft, 530},
    {"The quick brown fox jumps over the lazy dog. 0123456789", 20, TextAnchor::UpperLeft, 480},
    {"اختر بيدقًا لتحريكه، لديك 20,000 عملة", 32, TextAnchor::UpperRight, 440},
    {"בחר חייל להזיז (20 מטבעות)", 32, TextAnchor::UpperRight, 390},
    {"选择一个棋子移动,赢得奖励! 勝利の一手", 32, TextAnchor::UpperLeft, 340},
    {"Otto שלום 123 مرحبا 漢字 ★ <b>bold</b> <i>italic</i> <color=#FFC94A>gold</color>", 25, TextAnchor::UpperCenter,
     290},
    {"Αθήνα Москва Łódź ไทย हिन्दी", 25, TextAnchor::UpperCenter, 240},
    {"Victory!", 110, TextAnchor::UpperCenter, 190},
};

class TextPictureTest : public test_support::GraphicsTest {
protected:
    /// Where the picture differs from its background, with y up.
    static Rect Ink(const Image& picture, const Rect& area) {
        Vec2 min = area.Max(), max = area.Min();
        for (int y = int(area.y); y < int(area.y + area.height); ++y) {
            for (int x = int(area.x); x < int(area.x + area.width); ++x) {
                if (test_support::PixelAt(picture, x, y) == Background) continue;
                min = {std::min(min.x, float(x)), std::min(min.y, float(y))};
                max = {std::max(max.x, float(x + 1)), std::max(max.y, float(y + 1))};
            }
        }
        return min.x < max.x ? Rect::FromMinMax(min, max) : Rect{};
    }
};

TEST_F(TextPictureTest, DrawsEveryScriptWhereItWasLaidOut) {
    device->Resize(Width, Height);
    FontLibrary fonts(*ParseJson(test_support::ReadFile("assets/fonts/fonts.json"))->If<Table>());
    GlyphAtlas atlas;
    GlyphTextures textures(atlas);
    const Material material(FindShader("text"));
    std::vector<Rect> places;
    std::vector<std::pair<GlyphMesh, Matrix>> meshes;
    for (const Line& line : Page) {
        TextStyle style;
        style.size = line.size;
        style.anchor = line.anchor;
        if (line.size > 100) {
            style.color = Color::Hex(0xFFC94A);
            style.outlineColor = Color::Hex(0x33235C);
            style.outlineWidth = 6;
        }
        const Vec2 place{20 + (Width - 40) * float(int(line.anchor) % 3) / 2, line.y};
        TextLayout layout(fonts);
        layout.Update(line.text, style);
        meshes.emplace_back(GlyphMesh(), Matrix::Transform(place, {}, {1, 1, 1})).first.Update(layout, atlas);
        const Rect bounds = layout.Bounds();
        places.push_back({bounds.x + place.x, bounds.y + place.y, bounds.width, bounds.height});
    }
    textures.Update();
    DrawList list(*device);
    list.Begin({.world = {0, 0, Width, Height}, .background = Color::Hex(Background)});
    for (const auto& [mesh, transform] : meshes) {
        for (const GlyphMesh::Part& part : mesh.Parts()) {
            list.Draw({.mesh = &part.mesh,
                       .transform = transform,
                       .material = &material,
                       .texture = textures.Page(part.page).get()});
        }
    }
    list.End();
    const Image picture = device->Capture();
    picture.SavePng(testing::TempDir() + "text_page.png");  // to be looked at
    for (const Rect& place : places) {
        const Rect ink = Ink(picture, {0, place.y, Width, place.height});
        EXPECT_NEAR(ink.x, place.x, 8);
        EXPECT_NEAR(ink.x + ink.width, place.x + place.width, 8);
        EXPECT_GT(ink.height, place.height * 0.5f);
    }
}

}  // namespace
}  // namespace engine

/*
 * Checks the way from a folder of pictures to sprites on the screen. Most tests write small
 * one-coloured SVG files and a sprites.json into a temporary folder, build an atlas from it and
 * draw a sprite to see whether its rectangle and texture still show the right picture. They cover
 * scaling, following a new scale, sub-folders loaded on demand, broken input and the kept cache
 * file. Two further tests need no device: the detail chosen for a screen size and the packing of
 * rectangles.
 */
#include "engine/gfx/sprite_atlas.h"

#include <filesystem>
#include <random>

#include "engine/gfx/material.h"
#include "engine/gfx/mesh.h"
#include "engine/gfx/picture_detail.h"
#include "engine/gfx/rect_packer.h"
#include "engine/gfx/sprite.h"
#include "engine/gfx/sprite_mesh.h"
#include "tests/support/console_capture.h"
#include "tests/support/files.h"
#include "tests/support/graphics.h"

namespace engine {
namespace {

using test_support::PixelAt;
using test_support::WriteFile;

class SpriteAtlasTest : public test_support::GraphicsTest {
protected:
    // The rectangle has the size of the whole picture, so each pixel has the one colour. The name
    // may contain a folder, which is created first.
    void AddPicture(const std::string& name, int width, int height, const std::string& color) {
        const std::string size = "width='" + std::to_string(width) + "' height='" + std::to_string(height) + "'";
        std::filesystem::create_directories(std::filesystem::path(folder / name).parent_path());
        WriteFile(folder / name, "<svg xmlns='http://www.w3.org/2000/svg' " + size + "><rect " + size + " fill='" +
                                     color + "'/></svg>");
    }

    // Stretches the sprite over 64 x 64 units and reads the pixel in the middle. A sprite that
    // isn't found gives 0, the same as black, so the tests use other colours.
    std::uint32_t ColorOf(const SpriteAtlas& atlas, const std::string& name) {
        const std::shared_ptr<const Sprite> sprite = atlas.Find(name);
        if (!sprite) return 0;
        const Material material(FindShader("sprite"));
        Mesh mesh;
        AddSprite(mesh, *sprite, {0, 0, 64, 64}, Color::White());
        const Image picture = Draw({{.mesh = &mesh, .material = &material, .texture = sprite->texture.get()}});
        return PixelAt(picture, 32, 32);
    }

    test_support::TemporaryFolder folder;
};

TEST_F(SpriteAtlasTest, SpritesKeepTheirSizeAtEveryScale) {
    AddPicture("card.svg", 30, 20, "red");
    AddPicture("pawns/pawn.svg", 7, 11, "#00ff00");
    AddPicture("pawns/fence.svg", 9, 9, "blue");
    // Borders are given in the picture's own pixels. With 2 pixels per unit the left border of 4
    // becomes 2 units, the top one, the last in the list, becomes 0.5, and the width of 30 becomes
    // 15. A pivot may lie outside the sprite.
    WriteFile(
        folder / "sprites.json",
        R"({"card": {"borders": [4, 3, 2, 1], "pixelsPerUnit": 2}, "pawn": {"pivot": [0.5, -1]}, "fence": {"tiled": true}})");
    // The sizes in units must not depend on the scale, even where it gives no whole pixels, as 30
    // x 2.13 = 63.9. Borders are therefore compared only after division by pixelsPerUnit.
    for (const float scale : {1.f, 1.5f, 2.13f}) {
        const SpriteAtlas atlas(folder.Path(), {.scale = scale});
        ASSERT_EQ(atlas.Sprites().size(), 3u);
        EXPECT_FALSE(atlas.Find("Card"));
        // The folder is no part of the name: pawns/pawn.svg is found as "pawn".
        const auto card = atlas.Find("card"), pawn = atlas.Find("pawn");
        ASSERT_TRUE(card && pawn);
        EXPECT_NEAR(card->Size().x, 15, 1e-4);
        EXPECT_NEAR(card->borders.left / card->pixelsPerUnit, 2, 1e-4);
        EXPECT_NEAR(card->borders.top / card->pixelsPerUnit, 0.5, 1e-4);
        EXPECT_NEAR(pawn->Size().y, 11, 1e-4);
        EXPECT_EQ(pawn->pivot, (Vec2{0.5f, -1}));
        EXPECT_EQ(ColorOf(atlas, "card"), 0xFF0000u);
        EXPECT_EQ(ColorOf(atlas, "pawn"), 0x00FF00u);
        EXPECT_EQ(ColorOf(atlas, "fence"), 0x0000FFu);
    }
}

TEST_F(SpriteAtlasTest, FollowsTheScreenWithTheSameSprites) {
    AddPicture("card.svg", 30, 20, "red");
    AddPicture("pawn.svg", 7, 11, "#00ff00");
    WriteFile(folder / "sprites.json", R"({"ace": {"sameAs": "card"}})");
    SpriteAtlas atlas(folder.Path(), {});
    const std::shared_ptr<const Sprite> card = atlas.Find("card");
    // Follow may need several calls before the new pictures are in place; the edition changes when
    // they are. The loop has no other end, so an edition that never changed would hang the test.
    const int before = card->edition;
    while (card->edition == before) atlas.Follow(3);
    // The sprite is changed in place, so whoever holds the pointer needn't look it up again. Its
    // rectangle grows to 30 x 3 = 90 pixels while its size in units stays 30.
    EXPECT_EQ(atlas.Find("card"), card);
    EXPECT_EQ(card->rect.Size(), (Vec2{90, 60}));
    EXPECT_EQ(card->Size(), (Vec2{30, 20}));
    EXPECT_EQ(ColorOf(atlas, "card"), 0xFF0000u);
    EXPECT_EQ(ColorOf(atlas, "pawn"), 0x00FF00u);
    EXPECT_EQ(ColorOf(atlas, "ace"), 0xFF0000u);
    EXPECT_EQ(atlas.Find("ace")->Size(), (Vec2{30, 20}));
}

TEST_F(SpriteAtlasTest, LoadsSubFoldersOfTheirOwnWhenTheyAreNeeded) {
    AddPicture("card.svg", 30, 20, "red");
    AddPicture("wheel/rim.svg", 40, 40, "#00ff00");
    // A sprites.json of its own sets this folder apart from the pawns folder above, whose sprites
    // are counted with the rest from the start.
    WriteFile(folder / "wheel/sprites.json", R"({"rim": {"pivot": [0, 0]}, "ring": {"sameAs": "rim"}})");
    const std::string kept = folder / "kept";
    { const SpriteAtlas firstStart(folder.Path(), {.cacheFile = kept}); }
    // The sub-folder has its own kept file although none of its sprites has been asked for.
    EXPECT_TRUE(std::filesystem::exists(kept + ".wheel"));
    SpriteAtlas atlas(folder.Path(), {.cacheFile = kept});
    // Only the card counts so far; looking for "ring" loads the folder, and with it "rim".
    ASSERT_EQ(atlas.Sprites().size(), 1u);
    EXPECT_EQ(ColorOf(atlas, "ring"), 0x00FF00u);
    const auto rim = atlas.Find("rim");
    EXPECT_EQ(rim->pivot, (Vec2{0, 0}));
    EXPECT_NE(rim->texture, atlas.Find("card")->texture);
    // Follow must also reach a sub-folder that was loaded later: 40 x 2 = 80.
    for (const int before = rim->edition; rim->edition == before;) atlas.Follow(2);
    EXPECT_EQ(rim->rect.Size(), (Vec2{80, 80}));
    EXPECT_EQ(ColorOf(atlas, "card"), 0xFF0000u);
}

TEST_F(SpriteAtlasTest, LeavesOutWhatIsBroken) {
    AddPicture("a/good.svg", 4, 4, "red");
    // Both pictures would be called "good". The one in folder a stays, and the one in folder b is
    // reported.
    AddPicture("b/good.svg", 4, 4, "blue");
    WriteFile(folder / "bad.png", "no picture");
    // The fault is in the second line, which the message has to name. The pictures are loaded even
    // so.
    WriteFile(folder / "sprites.json", "{\n  \"good\": [}");
    test_support::ConsoleCapture console;
    const SpriteAtlas atlas(folder.Path(), {});
    const auto lines = console.Take();
    ASSERT_EQ(lines.size(), 3u);
    EXPECT_THAT(lines[0].text, testing::HasSubstr("sprites.json:2: "));
    EXPECT_THAT(lines[1].text, testing::HasSubstr("b/good.svg"));
    EXPECT_THAT(lines[2].text, testing::HasSubstr("bad"));
    EXPECT_EQ(atlas.Sprites().size(), 1u);
    EXPECT_EQ(ColorOf(atlas, "good"), 0xFF0000u);
}

TEST_F(SpriteAtlasTest, TheKeptFileIsUsedOnlyWhileItFits) {
    AddPicture("coin.svg", 12, 12, "red");
    const std::string kept = folder / "kept";
    // Each call builds a new atlas, as a new start of the program would, and lets go of it after
    // drawing.
    const auto colorNow = [&](float scale = 1) {
        return ColorOf(SpriteAtlas(folder.Path(), {.scale = scale, .cacheFile = kept}), "coin");
    };
    EXPECT_EQ(colorNow(), 0xFF0000u);
    const std::string first = test_support::ReadFile(kept);
    EXPECT_EQ(colorNow(), 0xFF0000u);
    // A file that fits gives the same bytes after the second start.
    EXPECT_EQ(test_support::ReadFile(kept), first);

    // Name and size stay the same, so only the content tells that the kept file is out of date.
    AddPicture("coin.svg", 12, 12, "#00ff00");
    EXPECT_EQ(colorNow(), 0x00FF00u);
    const std::string second = test_support::ReadFile(kept);
    // Cut to nothing, cut near its beginning, and short of just its last byte.
    for (const std::size_t length : {std::size_t(0), std::size_t(20), second.size() - 1}) {
        WriteFile(kept, second.substr(0, length));
        EXPECT_EQ(colorNow(), 0x00FF00u) << length;
    }
    std::string damaged = second;
    // One flipped bit leaves the length as it was, so a check of the length alone would miss it.
    damaged[damaged.size() / 2] ^= 0x40;
    WriteFile(kept, damaged);
    EXPECT_EQ(colorNow(), 0x00FF00u);
    EXPECT_EQ(colorNow(2), 0x00FF00u);
    // Another scale doesn't fit the kept file either, which is then replaced.
    EXPECT_NE(test_support::ReadFile(kept), second);
}

TEST(PictureDetail, IsTheSameHoweverThePhoneIsHeld) {
    // The expected values equal the smaller of shorter / 720 and longer / 1280: for 1536 x 2048
    // these are 2.13 and 1.6, so 1.6.
    const struct {
        int shorter, longer;
        float detail;
    } cases[] = {{720, 1280, 1}, {1080, 2340, 1.5f}, {1536, 2048, 1.6f}};
    for (const auto& [shorter, longer, detail] : cases) {
        EXPECT_FLOAT_EQ(PictureDetail::OfScreen(shorter, longer), detail);
        EXPECT_FLOAT_EQ(PictureDetail::OfScreen(longer, shorter), detail);
    }
}

TEST(RectPacker, PlacesNeverOverlap) {
    // A fixed seed gives the same rectangles in each run, so a failure can be repeated.
    std::mt19937 random(3);
    RectPacker packer(200, 150);
    std::vector<Rect> taken;
    int area = 0, misses = 0;
    // Misses are counted in total, not in a row. Small rectangles may still fit after a large one
    // has failed, so the packer gets the chance to fill its gaps.
    while (misses < 50) {
        const int width = 1 + int(random() % 40), height = 1 + int(random() % 30);
        const auto spot = packer.Add(width, height);
        if (!spot) {
            ++misses;
            continue;
        }
        const Rect place{float(spot->x), float(spot->y), float(width), float(height)};
        ASSERT_TRUE(place.x >= 0 && place.y >= 0 && place.Max().x <= 200 &&
                    place.Max().y <= float(packer.UsedHeight()));
        for (const Rect& other : taken) ASSERT_FALSE(place.Overlaps(other));
        taken.push_back(place);
        area += width * height;
    }
    EXPECT_LE(packer.UsedHeight(), 150);
    // At least 70 percent of the area, more than 21000 of 30000, must be in use by then.
    EXPECT_GT(area, 200 * 150 * 7 / 10);
    EXPECT_FALSE(packer.Add(201, 1));
}

}  // namespace
}  // namespace engine

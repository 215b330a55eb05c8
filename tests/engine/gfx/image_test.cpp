/*
 * Checks how pictures are read and written: PNG files survive a round trip, SVG text is drawn at a
 * requested scale, and unreadable input is refused with exactly one console line. Decode works on
 * bytes in memory, Load and SavePng on files. Failure shows as an empty optional or false, not as
 * an exception.
 */
#include "engine/gfx/image.h"

#include <gmock/gmock.h>

#include "tests/support/console_capture.h"
#include "tests/support/files.h"

namespace engine {
namespace {

TEST(Image, SurvivesBeingSavedAsPng) {
    const test_support::TemporaryFolder folder;
    Image image(2, 3);
    // Six pixels of four bytes fill the 2 x 3 picture exactly. Some are partly or wholly
    // transparent, so the colour values must come back unchanged whatever their alpha is.
    const std::uint8_t pixels[] = {255, 0, 0, 255, 0, 128, 0, 128, 0,  0,  0,  0,
                                   1,   2, 3, 255, 9, 9,   9, 9,   60, 50, 40, 200};
    std::copy(std::begin(pixels), std::end(pixels), image.pixels.begin());
    ASSERT_TRUE(image.SavePng(folder / "a.png"));
    const std::optional<Image> again = Image::Load(folder / "a.png");
    ASSERT_TRUE(again);
    EXPECT_EQ(again->width, 2);
    EXPECT_EQ(again->pixels, image.pixels);

    const test_support::ConsoleCapture console;
    EXPECT_FALSE(image.SavePng(folder / "no folder/a.png"));
    EXPECT_THAT(console.Lines(), testing::SizeIs(1));
}

// Each picture is red with a green right column and lower row, one unit wide.
TEST(Image, DrawsSvgAtAnyScaleToItsVeryEdge) {
    struct Case {
        const char* root;
        float scale;
        int width, height;
        Vec2 content;
    };
    // Content is the exact scaled size, while width and height are rounded up to whole pixels: 10
    // x 1.25 gives a content of 12.5 in a picture 13 wide. Where the root gives its size in
    // percent, the size comes from the viewBox: 10 x 3 = 30.
    const Case cases[] = {
        {"width='10' height='8'", 1, 10, 8, {10, 8}},
        {"width='10px' height='8px' viewBox='0 0 10 8'", 2, 20, 16, {20, 16}},
        {"viewBox='0,0,10,8'", 1.25f, 13, 10, {12.5f, 10}},
        {"width=\"5\" height=\"4\" viewBox=\"0 0 10 8\"", 1.5f, 8, 6, {7.5f, 6}},
        {"width='100%' height='100%' viewBox='0 0 10 8'", 3, 30, 24, {30, 24}},
    };
    for (const Case& c : cases) {
        const std::string svg = std::string("<?xml version='1.0'?>\n<svg xmlns='http://www.w3.org/2000/svg' ") +
                                c.root +
                                "><path fill='#00ff00' d='M0 0H10V8H0Z'/><path fill='#ff0000' d='M0 0H9V7H0Z'/></svg>";
        const std::optional<Image> image = Image::Decode(svg, c.root, c.scale);
        ASSERT_TRUE(image) << c.root;
        EXPECT_EQ(image->width, c.width) << c.root;
        EXPECT_EQ(image->height, c.height) << c.root;
        EXPECT_EQ(image->content, c.content) << c.root;
        // Rows count from the bottom, so the last row is the top one, where the picture is red.
        EXPECT_THAT(std::vector(image->At(0, c.height - 1), image->At(0, c.height - 1) + 4),
                    testing::ElementsAre(255, 0, 0, 255));
        // The last column that the content covers completely, in its lowest row. With a content of
        // 7.5 x 6 this is column 6; the red part ends at 6.75 and reaches a quarter into that row,
        // so the pixel is a blend and green only has to outweigh red.
        const std::uint8_t* corner = image->At(int(c.content.x) - 1, c.height - int(c.content.y));
        EXPECT_GT(corner[1], corner[0]) << c.root;
    }
}

TEST(Image, RefusesWhatItCannotRead) {
    using namespace std::string_literals;
    // The s suffix keeps the zero bytes; a plain literal would end at the first of them.
    const std::string hugePng = "\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\1\0\0\0\1\0\0\x08\6\0\0\0"s;
    const std::string hugeJpeg = "\xff\xd8\xff\xe0\0\4\0\0\xff\xc0\0\x11\x08\xff\xff\xff\xff\3\1\x11\0"s;
    // Each reason is a part of the expected message. The SVG that is 9000 wide and only 1 high
    // shows that one long side is enough for a refusal.
    const std::pair<std::string, const char*> cases[] = {
        {"", "no PNG"},
        {"plain text", "no PNG"},
        {"<svg xmlns='http://www.w3.org/2000/svg'></svg>", "without a size"},
        {"<svg width='9000' height='1'></svg>", "too large"},
        {"\x89PNG\r\n\x1a\n", "broken"},
        {hugePng, "too large"},
        {hugeJpeg, "too large"},
        // What stands in front of the size must not hide it.
        {hugePng.substr(0, 8) + "\0\0\0\0tEXt\0\0\0\0"s + hugePng.substr(8), "broken"},
        {hugeJpeg.substr(0, 8) + "stray\xff\0\xff"s + hugeJpeg.substr(8), "too large"},
    };
    test_support::ConsoleCapture console;
    for (const auto& [file, reason] : cases) {
        EXPECT_FALSE(Image::Decode(file, "picture"));
        // Taking the lines in each round keeps the message of one case from being counted for the
        // next.
        const auto lines = console.Take();
        ASSERT_EQ(lines.size(), 1u) << reason;
        EXPECT_THAT(lines[0].text, testing::HasSubstr(reason));
    }
    EXPECT_FALSE(Image::Load("no/such/picture.png"));
}

}  // namespace
}  // namespace engine

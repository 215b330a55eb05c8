/*
 * Lays out texts with real fonts and checks their lines, bounds, carets and quads. Each test calls
 * Update with a text and a style and then asks the layout; Quads also takes the atlas, which holds
 * the glyphs. Places have y pointing up, so with the anchor at the upper left a text lies below 0.
 * Font files differ in detail, so sizes are mostly compared with each other or with the space
 * given. The last test does without the shared fonts and builds a library from missing and broken
 * ones.
 */
#include "engine/text/text_layout.h"

#include <gtest/gtest.h>

#include "engine/console/console.h"
#include "engine/culture/unicode.h"
#include "engine/data/json.h"
#include "engine/text/font_library.h"
#include "engine/text/glyph_atlas.h"
#include "tests/support/files.h"

namespace engine {
namespace {

class TextLayoutTest : public testing::Test {
protected:
    // The fonts are read once for all tests. Each layout is built on the library, and a test's
    // fixture is gone before TearDownTestSuite frees it.
    static void SetUpTestSuite() {
        const auto roles = ParseJson(test_support::ReadFile("assets/fonts/fonts.json"));
        fonts_ = std::make_unique<FontLibrary>(*roles->If<Table>());
    }
    static void TearDownTestSuite() { fonts_.reset(); }

    // Tests pass no width for text that isn't to wrap.
    static TextStyle Style(float width = 0) {
        TextStyle style;
        style.size = 20;
        style.anchor = TextAnchor::UpperLeft;
        style.space.x = width;
        return style;
    }
    std::vector<std::string> Lines() const {
        std::vector<std::string> lines;
        for (const TextLine& line : layout.Lines()) {
            const std::u16string_view text = layout.PlainText();
            // Lines count in UTF-16 units of the plain text, so they are cut there first and
            // converted afterwards.
            lines.push_back(ToUtf8(text.substr(std::size_t(line.start), std::size_t(line.end - line.start))));
        }
        return lines;
    }
    float CaretX(int index) const { return layout.CaretAt(index).position.x; }

    static inline std::unique_ptr<FontLibrary> fonts_;
    TextLayout layout{*fonts_};
    GlyphAtlas atlas;
};

TEST_F(TextLayoutTest, WrapsAtWordsAndCutsOnlyWhatIsLongerThanALine) {
    layout.Update("one two three\n\nfour", Style(85));
    // The blank or line break at which a line ends still belongs to that line, and an empty line
    // consists of its break alone. So the lines put together give the whole text.
    EXPECT_EQ(Lines(), (std::vector<std::string>{"one two ", "three\n", "\n", "four"}));
    EXPECT_LE(layout.Bounds().width, 85);
    EXPECT_FLOAT_EQ(layout.Bounds().y + layout.Bounds().height, 0);

    layout.Update("unbreakable", Style(50));
    ASSERT_GT(layout.Lines().size(), 1u);
    for (const TextLine& line : layout.Lines()) EXPECT_LE(line.rect.width, 50.01f);

    TextStyle two = Style(85);
    two.maxLines = 2;
    layout.Update("one two three four", two);
    // The sign for the cut needs room within the width too, so letters give way to it until both
    // fit.
    EXPECT_EQ(Lines(), (std::vector<std::string>{"one two ", "three f…"}));
    EXPECT_TRUE(layout.IsCut());
    layout.Update("one\ntwo\nthree", two);
    // A line break before the cut is dropped, so the sign stands right behind "two".
    EXPECT_EQ(Lines(), (std::vector<std::string>{"one\n", "two…"}));
    two.maxLines = 1;
    layout.Update("unbreakable", two);
    EXPECT_EQ(Lines(), std::vector<std::string>{"unbrea…"});
    // Not even the sign fits into this width, but it is shown all the same instead of nothing.
    two.space.x = 1;
    layout.Update("one", two);
    EXPECT_EQ(Lines(), std::vector<std::string>{"…"});

    layout.Update("", Style());
    EXPECT_EQ(layout.Bounds(), Rect{});
    EXPECT_TRUE(layout.Quads(atlas).empty());
}

TEST_F(TextLayoutTest, DoesNothingForTheSameTextAndStyle) {
    EXPECT_TRUE(layout.Update("Otto", Style()));
    // The quads are made before the version is read, both here and below, so the comparison covers
    // Quads as well as Update.
    layout.Quads(atlas);
    const int version = layout.Version();
    EXPECT_FALSE(layout.Update("Otto", Style()));
    layout.Quads(atlas);
    EXPECT_EQ(layout.Version(), version);

    TextStyle red = Style();
    red.color = Color::Hex(0xFF0000);
    // A new colour moves no letter but still counts as a change, since the quads carry the colour.
    EXPECT_TRUE(layout.Update("Otto", red));
    EXPECT_EQ(layout.Quads(atlas)[0].color, red.color);
    EXPECT_NE(layout.Version(), version);
}

TEST_F(TextLayoutTest, AnchorsPlaceTheTextAroundItsPoint) {
    for (int anchor = 0; anchor < 9; ++anchor) {
        TextStyle style = Style();
        style.anchor = TextAnchor(anchor);
        layout.Update("a\nwide line", style);
        const Rect bounds = layout.Bounds();
        // The nine anchors go row by row, three to a row. Anchor 4 is column 1, row 1: x is -width
        // / 2 and y is height * (1/2 - 1), so the point lies in the middle. Anchor 8 gives x =
        // -width and y = 0.
        EXPECT_NEAR(bounds.x, -bounds.width * float(anchor % 3) / 2, 0.01f);
        EXPECT_NEAR(bounds.y, bounds.height * (float(anchor / 3) / 2 - 1), 0.01f);
        const Rect first = layout.Lines()[0].rect;
        // The short line is placed around the point by its own width, not by that of the whole
        // block.
        EXPECT_NEAR(first.x, -first.width * float(anchor % 3) / 2, 0.01f);
    }
}

TEST_F(TextLayoutTest, FitsTheLargestSizeIntoItsSpace) {
    TextStyle style = Style(100);
    style.size = 60;
    style.minSize = 10;
    style.space.y = 50;
    style.maxLines = 1;
    layout.Update("Choose a pawn", style);
    EXPECT_EQ(layout.Lines().size(), 1u);
    // Here the width sets the limit: the size found has to fill nearly all of the 100 but not
    // exceed them.
    EXPECT_GT(layout.Bounds().width, 97);
    EXPECT_LE(layout.Bounds().width, 100.01f);

    layout.Update("Hi", style);
    // The short text would have room to grow sideways, so now the height of 50 sets the limit.
    EXPECT_NEAR(layout.Bounds().height, 50, 1);

    style.minSize = 40;
    layout.Update("Choose a pawn", style);
    // At the smallest size allowed the text is still too wide, so it is cut instead of shrunk
    // further.
    EXPECT_EQ(layout.Size(), 40);
    EXPECT_TRUE(layout.IsCut());
}

TEST_F(TextLayoutTest, ReadsRightToLeftAndMixedTexts) {
    // Indices count in reading order: the greeting is 0 to 3, the name 5 to 8 and the last letter
    // 10.
    layout.Update("שלום Otto ב", Style());
    EXPECT_GT(CaretX(0), CaretX(1));
    EXPECT_GT(CaretX(3), CaretX(5));   // the name stands to the left of the greeting
    EXPECT_LT(CaretX(5), CaretX(6));   // and is read from the left
    EXPECT_LT(CaretX(10), CaretX(5));  // what follows it, further left

    TextStyle forced = Style();
    forced.direction = TextDirection::RightToLeft;
    layout.Update("a!", forced);
    EXPECT_GT(CaretX(0), layout.Quads(atlas)[0].rect.x);
    EXPECT_EQ(layout.Quads(atlas)[0].index, 1);  // the sign moves to the left

    layout.Update("שלום שלום שלום ב", Style(120));
    ASSERT_EQ(layout.Lines().size(), 2u);
    // Lines read from the right share their right edge, though the anchor is at the left. The
    // block as a whole still begins at 0.
    EXPECT_NEAR(layout.Lines()[0].rect.Max().x, layout.Lines()[1].rect.Max().x, 0.01);
    EXPECT_NEAR(layout.Lines()[0].rect.x, 0, 0.01);
}

TEST_F(TextLayoutTest, ArabicLettersJoinAcrossATag) {
    layout.Update("سلام", Style());
    const float joined = layout.Bounds().width;
    layout.Update("سل<color=#FF0000>ام</color>", Style());
    // The tag splits the word into two colours but mustn't split its shaping: cut apart, the
    // letters would take their separate, wider forms, as the blanks below make them do.
    EXPECT_NEAR(layout.Bounds().width, joined, 1);
    layout.Update("س ل ا م", Style());
    EXPECT_GT(layout.Bounds().width, joined * 1.2f);
}

TEST_F(TextLayoutTest, CaretsFollowTheText) {
    layout.Update("ab \n", Style());
    EXPECT_EQ(CaretX(0), 0);
    EXPECT_LT(CaretX(1), CaretX(2));
    EXPECT_LT(CaretX(2), CaretX(3));  // behind the blank, which is no part of the line's width
    EXPECT_EQ(CaretX(4), 0);
    // Index 4 lies behind the break, at the start of a new line below, although no letter stands
    // there.
    EXPECT_LT(layout.CaretAt(4).position.y, layout.CaretAt(3).position.y);
    layout.Update("ab", Style());
    EXPECT_FLOAT_EQ(CaretX(2), layout.Bounds().width);
    // An index past the end is taken as the end.
    EXPECT_EQ(CaretX(99), CaretX(2));
    layout.Update("", Style());
    EXPECT_GT(layout.CaretAt(0).height, 0);
}

TEST_F(TextLayoutTest, ShowsWholeCharactersUpToTheVisibleLength) {
    layout.Update("ae\u0301b", Style());
    // The letter and its accent make one quad, so four units give three.
    EXPECT_EQ(layout.Quads(atlas).size(), 3u);
    const Rect bounds = layout.Bounds();
    layout.SetVisibleLength(2);  // between the letter and its accent
    // The length counts units, and 2 would show the e without its accent. The whole character
    // stays hidden until 3.
    EXPECT_EQ(layout.Quads(atlas).size(), 1u);
    // The bounds don't depend on what is visible, so a text that appears letter by letter doesn't
    // move. A length of -1 shows all of it.
    EXPECT_EQ(layout.Bounds(), bounds);
    layout.SetVisibleLength(3);
    EXPECT_EQ(layout.Quads(atlas).size(), 2u);
    layout.SetVisibleLength(-1);
    EXPECT_EQ(layout.Quads(atlas).size(), 3u);
}

TEST_F(TextLayoutTest, OutlinesLieBelowAllLetters) {
    TextStyle style = Style();
    style.outlineWidth = 1;
    layout.Update("ab", style);
    const auto quads = layout.Quads(atlas);
    // Both outlines come first and then both letters, so no outline covers a neighbouring letter.
    // The outline's lower edge makes its shape wider.
    ASSERT_EQ(quads.size(), 4u);
    EXPECT_EQ(quads[1].color, style.outlineColor);
    EXPECT_LT(quads[1].edge, quads[2].edge);
    EXPECT_EQ(quads[2].color, style.color);
}

TEST_F(TextLayoutTest, LeavesTheColoursOfSkinsOut) {
    layout.Update("👋 👍", Style());
    const std::size_t signs = layout.Quads(atlas).size();
    layout.Update("👋🏽 👍🏿", Style());
    // The marks for skin colour are characters of their own in the text, but they mustn't add
    // quads.
    EXPECT_EQ(layout.Quads(atlas).size(), signs);
}

TEST_F(TextLayoutTest, EveryTextCanBeShown) {
    std::string everything;
    // Counting down puts bytes that begin no valid UTF-8 next to each other and includes the zero
    // byte.
    for (int byte = 255; byte >= 0; --byte) everything += char(byte);
    for (const std::string& text :
         {everything, std::string("\xF0\x9F"), std::string("\u202E\u2066a\u200D\u0301\uFEFF"), std::string(3000, '\n'),
          std::string("\0a", 2), std::string("👨‍👩‍👧🇪🇸\U0010FFFF")}) {
        layout.Update(text, Style(60));
        layout.Quads(atlas);
        layout.CaretAt(int(layout.PlainText().size()));
    }
    // A width close to nothing, no size and a negative smallest size: the fitting has to come to
    // an end with these as well.
    TextStyle strange = Style(1e-9f);
    strange.size = 0;
    strange.minSize = -1;
    layout.Update("abc def", strange);
    EXPECT_GE(layout.Quads(atlas).size(), 0u);
}

TEST_F(TextLayoutTest, TakesItsGlyphsAnewFromACleanedAtlas) {
    layout.Update("ab", Style());
    layout.Quads(atlas);
    // Empties the atlas behind the layout's back. Text and style are unchanged, so the layout has
    // to notice by itself that its quads point to pages that are gone.
    atlas.Trim(0);
    EXPECT_EQ(atlas.PageCount(), 0);
    EXPECT_EQ(layout.Quads(atlas).size(), 2u);
    EXPECT_EQ(atlas.PageCount(), 1);
}

TEST(FontLibrary, SaysWhatIsMissingAndGoesOn) {
    const test_support::TemporaryFolder folder;
    test_support::WriteFile(folder / "Broken.ttf", "no font");
    std::vector<std::string> lines;
    // Keeps the expected messages off the terminal. The call returns the former setting, which is
    // put back below.
    const bool terminal = SetTerminalOutput(false);
    // The library reports while it is being built, so the listener has to exist first.
    const ConsoleListener listener([&](const ConsoleMessage& message) { lines.push_back(message.text); });
    FontLibrary fonts({{"main", ValueList{"Absent.ttf", "Broken.ttf", "Broken.ttf", 7}}},
                      {folder.Path().string(), "/nowhere"});
    SetTerminalOutput(terminal);
    // One line for the missing file and one for the broken file, though that is listed twice. The
    // 7 is passed over without a word.
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_NE(lines[0].find("Absent.ttf"), std::string::npos);
    EXPECT_NE(lines[1].find("Broken.ttf"), std::string::npos);

    TextLayout layout(fonts);
    GlyphAtlas atlas;
    layout.Update("some text", {});
    // Without any font the text still takes up room, but there is nothing to draw.
    EXPECT_GT(layout.Bounds().width, 0);
    EXPECT_TRUE(layout.Quads(atlas).empty());
}

}  // namespace
}  // namespace engine

/*
 * Checks how tags are taken out of a text and kept as spans over the plain text, and that whatever
 * isn't a proper tag stays in it as written.
 */
#include "engine/text/rich_text.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

RichText Parse(std::string_view text) {
    RichText parsed;
    parsed.Parse(text);
    return parsed;
}

TEST(RichText, TakesTagsOutAndRemembersThem) {
    const RichText text = Parse("é<b>bold <color=#FF000080>red</b> thin</color><size=12.5>.</size>");
    EXPECT_EQ(text.plain, u"ébold red thin.");
    // One span begins at the start and one at each place where tags change the style, including an
    // empty one at the very end. Starts count UTF-16 units: é is one, "bold " five, so red begins
    // at 6.
    ASSERT_EQ(text.spans.size(), 6u);
    EXPECT_TRUE(text.spans[1].bold);
    EXPECT_EQ(text.spans[2].start, 6);
    EXPECT_TRUE(text.spans[2].bold);
    EXPECT_EQ(text.spans[2].color, Color::Hex(0xFF0000, 128 / 255.f));
    EXPECT_FALSE(text.spans[3].bold);
    EXPECT_TRUE(text.spans[3].color);
    EXPECT_EQ(text.spans[4].size, 12.5f);
    EXPECT_FALSE(text.spans[4].color);
}

TEST(RichText, LeavesAloneWhatIsNoTag) {
    for (const char* text : {"a < b > c", "<x>", "</b>", "<color=red>", "<color=#12345>", "<size=-1>", "<size=>",
                             "<size=9e9>", "<b", "<", "<b=1>", "<<", "<color=#GGGGGG>"}) {
        // Widening each char is enough, because these texts are plain ASCII.
        EXPECT_EQ(Parse(text).plain, std::u16string(text, text + strlen(text)));
        EXPECT_EQ(Parse(text).spans.size(), 1u) << text;
    }
    RichText literal;
    literal.SetLiteral("<b>Ana</b>");
    EXPECT_EQ(literal.plain, u"<b>Ana</b>");
    EXPECT_EQ(Parse("<<b>x").plain, u"<x");
}

}  // namespace
}  // namespace engine

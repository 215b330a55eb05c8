/*
 * Checks the conversions between UTF-8 and UTF-16, cutting and case folding, and then the regular
 * expressions that work on UTF-8 text. Lengths and limits are given in UTF-16 units while
 * positions in a string are bytes, so the expected numbers differ for the same text.
 */
#include "engine/culture/unicode.h"

#include <gtest/gtest.h>

#include "engine/culture/regex.h"
#include "tests/support/console_capture.h"

namespace engine {
namespace {

constexpr std::string_view Family =
    "👨‍👩‍👧";  // five code points, eight UTF-16 units, one visible character

TEST(Unicode, ConvertsBothWaysAndReplacesWhatIsBroken) {
    const std::string text = "aé漢👍";
    EXPECT_EQ(ToUtf16(text), u"aé漢👍");
    EXPECT_EQ(ToUtf8(ToUtf16(text)), text);
    // One unit each for a, é and 漢, and a surrogate pair for 👍: 5.
    EXPECT_EQ(Utf16Length(text), 5u);
    EXPECT_EQ(ToUtf16("a\xC3"), u"a\uFFFD");
    EXPECT_EQ(Utf16Length("a\xC3"), 2u);
    EXPECT_EQ(ToUtf8(std::u16string_view(u"👍").substr(0, 1)), "\uFFFD");
}

TEST(Unicode, CutsNeverSplitAVisibleCharacter) {
    const std::string text = "ab" + std::string(Family) + "c";
    // The text has 2 + 8 + 1 = 11 units. A limit of 10 drops the c; with 9 the family no longer
    // fits and goes as a whole, which leaves "ab".
    EXPECT_EQ(CutToUtf16Length(text, 100), text);
    EXPECT_EQ(CutToUtf16Length(text, 10), "ab" + std::string(Family));
    EXPECT_EQ(CutToUtf16Length(text, 9), "ab");
    EXPECT_EQ(CutToUtf16Length("e\u0301x", 1), "");
    EXPECT_EQ(CutToUtf16Length("漢字漢字", 3), "漢字漢");
    // A broken byte counts as one unit and is kept as it is.
    EXPECT_EQ(CutToUtf16Length("\xff\xff\xff", 2), "\xff\xff");
    EXPECT_EQ(CutToUtf16Length("abc", 0), "");
    EXPECT_EQ(VisibleCharacterEnd(text, 2), 2 + Family.size());
    EXPECT_EQ(VisibleCharacterEnd("abc", 7), 3u);
}

TEST(Unicode, FoldsCase) {
    EXPECT_EQ(FoldCase("Hello"), "hello");
    EXPECT_EQ(FoldCase("STRASSE É"), FoldCase("straße é"));
}

TEST(Regex, MatchesAndGroups) {
    const Regex regex("(\\w+)@(\\w+)?", RegexOptions::IgnoreCase);
    EXPECT_TRUE(regex.IsMatch("é: ana@x"));
    EXPECT_FALSE(regex.IsMatch("@"));
    const auto groups = regex.Match("漢 ANA@ …");
    ASSERT_TRUE(groups);
    // Group 0 is the whole match, and a group that took no part is there as an empty text, so
    // indexes stay valid.
    EXPECT_EQ(*groups, (Regex::Groups{"ANA@", "ANA", ""}));
    EXPECT_EQ(regex.Matches("a@b c@d").size(), 2u);
    EXPECT_TRUE(Regex("^lobby.*$", RegexOptions::IgnoreCase).IsMatch("LobbyScene"));
    EXPECT_FALSE(Regex("^lobby$").IsMatch("Lobby"));
    EXPECT_TRUE(Regex("").IsMatch(""));
    EXPECT_THROW(Regex("(a"), EngineException);
}

TEST(Regex, Replaces) {
    // The character before the slashes must not be a colon, which keeps the two after "http:";
    // "b///" becomes "b/" through $1.
    EXPECT_EQ(Regex("([^:]/)/+").Replace("http://a//b///c", "$1"), "http://a/b/c");
    const Regex escape("\\\\[uU]([0-9A-F]{4})");
    EXPECT_EQ(
        escape.Replace("caf\\u00E9 \\u00e9",
                       [](const Regex::Groups& groups) {
                           return ToUtf8(std::u16string(1, char16_t(std::stoi(std::string(groups[1]), nullptr, 16))));
                       }),
        "café \\u00e9");
    // An empty match counts before each letter and at the end.
    EXPECT_EQ(Regex("x*").Replace("abc", "-"), "-a-b-c-");
    EXPECT_TRUE(Regex("^" + Regex::Escape("a.b*(c)[d]{2}$|\\") + "$").IsMatch("a.b*(c)[d]{2}$|\\"));
}

// Servers send patterns. This one takes the ages of the universe when nothing stops it.
TEST(Regex, GivesUpWhatTakesTooLong) {
    const test_support::ConsoleCapture console;
    // Sixty letters can be split among the nested repeats in 2^59 ways, and the "!" makes each of
    // them fail. The search must end with no match and one console line; without the "!" the first
    // try succeeds.
    const std::string letters(60, 'a');
    EXPECT_FALSE(Regex("^(a+)+$").IsMatch(letters + "!"));
    EXPECT_EQ(console.Lines().size(), 1u);
    EXPECT_TRUE(Regex("^(a+)+$").IsMatch(letters));
}

}  // namespace
}  // namespace engine

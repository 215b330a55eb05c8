/*
 * Checks text helpers through tables of input and expected output: HTML and Unicode escapes,
 * hashes, Base64, hex, cutting at tokens and comparing words. Letters beyond ASCII appear
 * throughout, since the strings are UTF-8 and a helper that works on single bytes would split
 * them.
 */
#include <gtest/gtest.h>

#include "client/base/util/text/cipher_ext.h"
#include "client/base/util/text/html_entities.h"
#include "client/base/util/text/string_extensions.h"
#include "client/base/util/text/string_utils.h"
#include "client/base/util/text/unicode_extensions.h"
#include "engine/culture/culture.h"

namespace Kestrow::SDK::Extensions {
namespace {

TEST(UnicodeExtensions, DecodesWhatIsAReferenceAndLeavesTheRest) {
    // Names are case-sensitive, and unknown or unterminated ones stay as they are. A numeric
    // reference that yields no character, such as 0, a too large number or half a surrogate pair,
    // loses just its number sign. Two halves in a row, 55357 and 56832, join into one character.
    const std::pair<const char*, const char*> texts[] = {
        {"a &amp; b", "a & b"},
        {"&#65;&#x41;&#X41;", "AAA"},
        {"&#128512;&#x1F600;", "😀😀"},
        {"&#55357;&#56832;!", "😀!"},
        {"&Alpha;&alpha;", "Αα"},
        {"&unknown;&sdot;&amp", "&unknown;&sdot;&amp"},
        {"&&amp;", "&&"},
        {"&#zz;", "&zz;"},
        {"&#;", "&#;"},
        {"&#0;", "&0;"},
        {"&#99999999999999999999;", "&99999999999999999999;"},
        {"&#55357;x", "&55357;x"},
        {"&", "&"},
    };
    for (const auto& [input, output] : texts) EXPECT_EQ(UnicodeExtensions::FromHtmlEncodeToString(input), output);
    // The zero character means that the name is not in the table.
    EXPECT_EQ(HtmlEntities::Lookup("apos"), u'\0');

    // Both u and U introduce an escape, but its hex digits have to be upper case: the last one
    // stays as written.
    EXPECT_EQ(UnicodeExtensions::FromUnicodeToString(R"(caf\u00E9 \U00E9 \u00e9)"), R"(café é \u00e9)");
    EXPECT_EQ(UnicodeExtensions::FromUnicodeToString(R"(\uD83D\uDE00)"), "😀");
}

TEST(CipherExt, SpeaksTheUsualForms) {
    EXPECT_EQ(CipherExt::GenerateMD5("abc"), "900150983CD24FB0D6963F7D28E17F72");
    EXPECT_EQ(CipherExt::GenerateSHA1("abc"), "A9993E364706816ABA3E25717850C26C9CD0D89D");
    // The last text gets its length explicitly, as its zero bytes would otherwise end it.
    const std::string texts[] = {"", "f", "fo", "foo", "ñandú", std::string("\0\xff\0", 3)};
    for (const std::string& text : texts) EXPECT_EQ(CipherExt::FromBase64(CipherExt::ToBase64(text)), text);
    EXPECT_EQ(CipherExt::ToBase64("fo"), "Zm8=");
    // A table is written as JSON first; the encoded text is {"a":1}.
    EXPECT_EQ(CipherExt::ToBase64(engine::Table{{"a", 1}}), "eyJhIjoxfQ==");
    EXPECT_EQ(CipherExt::FromBase64("Zm\n8="), "fo");
    // In turn: padding missing, too much padding, padding too early, data after the padding, and
    // characters outside the alphabet. Line breaks, as above, are skipped.
    for (const char* broken : {"Zm8", "Z===", "Zm=8", "Zm8=Zm8=", "Zm8-", "Zm8=----"})
        EXPECT_THROW(CipherExt::FromBase64(broken), engine::FormatException) << broken;
}

TEST(HexConverter, WritesAPartOfTheBytes) {
    using Converters::HexConverter::ToString;
    const std::string_view bytes("\0\xAB\xFF", 3);
    EXPECT_EQ(ToString(bytes), "00ABFF");
    EXPECT_EQ(ToString(bytes, 1, 2), "ABFF");
    EXPECT_EQ(ToString("", 0, 0), "");
    // A start at the end of the bytes is refused even with length 0, although 0, 0 is accepted for
    // empty input. The pair 2, 2 asks for one byte too many.
    for (const auto& [start, length] : {std::pair(-1, 1), {3, 0}, {0, -1}, {0, INT32_MAX}, {2, 2}})
        EXPECT_THROW(ToString(bytes, start, length), std::out_of_range) << start << " " << length;
}

TEST(StringExtensions, CutsAtATokenAndComparesWithoutCase) {
    using namespace StringExtensions;
    EXPECT_EQ(Left("a.b.c", "."), "a");
    // The flag picks the last token instead of the first. Right uses the last one by default.
    // Without a token, Left returns everything and Right nothing.
    EXPECT_EQ(Left("a.b.c", ".", true), "a.b");
    EXPECT_EQ(Left("abc", "."), "abc");
    EXPECT_EQ(Right("a.b.c", "."), "c");
    EXPECT_EQ(Right("a.b.c", ".", false), "b.c");
    EXPECT_EQ(Right("abc", "."), "");
    EXPECT_TRUE(EqualsIgnoreCase("ABC", "abc"));
    EXPECT_TRUE(EqualsIgnoreCase("ÑANDÚ", "ñandú"));
    EXPECT_FALSE(EqualsIgnoreCase("abc", "ab"));
}

TEST(StringUtils, HelpsWithWords) {
    using namespace KestrowLib::StringUtils;
    EXPECT_EQ(Capitalize("élan vital"), "Élan vital");
    EXPECT_EQ(Capitalize(""), "");
    EXPECT_EQ(ToSafeString(nullptr), "null");
    // The address may stand anywhere in the text, but a last part of one letter is not enough.
    EXPECT_TRUE(KestrowLib::Utils::ValidateEmail("write to some.body@mail.example.org soon"));
    EXPECT_FALSE(KestrowLib::Utils::ValidateEmail("some.body@mail.x"));
    EXPECT_TRUE(IsShortUrl("https://BIT.ly/x"));
}

}  // namespace
}  // namespace Kestrow::SDK::Extensions

/*
 * Checks how addresses are split, rebuilt and escaped, how query arguments are read, and how
 * version numbers are parsed and ordered. Parsing an address returns an empty result on failure,
 * and TryParseUri also reports it on the console, whereas a faulty version throws.
 */
#include <gtest/gtest.h>

#include "client/base/util/text/sem_ver.h"
#include "client/base/util/text/uri_utils.h"
#include "tests/support/console_capture.h"

namespace Kestrow::SDK {
namespace {

using UriExtensions::Uri;
using namespace UriExtensions::UriUtils;

TEST(Uri, FindsThePartsOfAnAddress) {
    const auto uri = Uri::Parse("Game://lobby.example:80/a/b.html?x=1&y=?#top");
    ASSERT_TRUE(uri);
    // The scheme is lowered while parsing, so ToString returns it that way too.
    EXPECT_EQ(uri->scheme, "game");
    EXPECT_EQ(uri->authority, "lobby.example:80");
    EXPECT_EQ(uri->path, "/a/b.html");
    // The query starts at the first question mark; a second one belongs to its content.
    EXPECT_EQ(uri->query, "x=1&y=?");
    EXPECT_EQ(uri->fragment, "top");
    EXPECT_EQ(uri->ToString(), "game://lobby.example:80/a/b.html?x=1&y=?#top");
    // The base loses the last path segment along with query and fragment.
    EXPECT_EQ(uri->ToBaseUri().ToString(), "game://lobby.example:80/a");
    // An empty authority is kept in these schemes, whereas http without a host is refused below.
    for (const char* text : {"file:///a/b", "game://?gift=1", "game:///a"})
        EXPECT_EQ(Uri::Parse(text)->ToString(), text);
    EXPECT_EQ(Uri::Parse("mailto:a@b.org?subject=x")->path, "a@b.org");

    test_support::ConsoleCapture console;
    // Empty text fails without a message. Each of the five faulty texts further down leaves one,
    // which the count of 5 proves.
    EXPECT_FALSE(TryParseUri(""));
    EXPECT_TRUE(console.Take().empty());
    for (const char* text : {"not a uri", "/path", "http://", "1http://x", "http://x/\n"})
        EXPECT_FALSE(TryParseUri(text));
    EXPECT_EQ(console.Take().size(), 5u);
}

TEST(UriUtils, ReadsTheQuery) {
    const Uri uri = *Uri::Parse("game://x?a=1&&b=x%20y+z%2B&c&d=1=2&a=3");
    using Arguments = std::map<std::string, std::string>;
    // The later a wins. The empty part, c without a value and d with two equals signs are dropped.
    // In b both %20 and the plus become spaces, and %2B becomes a plus.
    EXPECT_EQ(TryParseQueryArgs(uri), (Arguments{{"a", "3"}, {"b", "x y z+"}}));
    EXPECT_EQ(TryParseQueryArgs(uri, false).at("b"), "x%20y+z%2B");
    // A percent sign without two hex digits stays as it is.
    EXPECT_EQ(UnescapeUriString("100%&%4"), "100%&%4");
    // For a single value the slash is escaped as well; for a whole address, in the next line, it
    // has to stay.
    EXPECT_EQ(EscapeDataString("a b/ñ~"), "a%20b%2F%C3%B1~");
    EXPECT_EQ(EscapeUriString("a b/ñ~"), "a%20b/%C3%B1~");
}

TEST(SemVer, ReadsWritesAndOrdersVersions) {
    using Versioning::SemVer;
    const SemVer version("1.2.3-beta.1+build.5");
    EXPECT_EQ(version.Rc(), "beta.1");
    EXPECT_EQ(version.ToString(), "1.2.3-beta.1+build.5");
    EXPECT_EQ(version.ToBundleVersion(), "1.2.3");
    // 1 * 100000 + 2 * 1000 + 3.
    EXPECT_EQ(version.ToVersionInt(), 102003);
    // Numbers are compared as numbers, so 1.10.0 comes after 1.9.0. Build texts count too, and
    // 1.0.0-alpha stands after 1.0.0 and its builds.
    const char* ascending[] = {"0.0.0", "1.0.0", "1.0.0+a", "1.0.0+b", "1.0.0-alpha", "1.9.0", "1.10.0"};
    for (std::size_t i = 1; i < std::size(ascending); ++i) EXPECT_LT(SemVer(ascending[i - 1]), SemVer(ascending[i]));
    EXPECT_EQ(SemVer("0.0.0"), SemVer());
    EXPECT_EQ(std::hash<SemVer>()(SemVer("1.2.3")), std::hash<SemVer>()(SemVer("1.2.3")));

    const std::pair<const char*, const char*> faults[] = {
        {"1.2", "1.2 is not a valid SemVer version"},
        {"1.2.3\n", "1.2.3\n is not a valid SemVer version"},
        {"1.2.3.4", "1.2.3.4 is not a valid SemVer version"},
        {"01.2.3", "Leading zeros not allowed in major part of 01.2.3"},
        {"1.2.99999999999", "Patch part of 1.2.99999999999 is not an integer"}};
    for (const auto& [text, message] : faults) {
        try {
            const SemVer broken{text};
            // Reached when the constructor accepts the text, which would otherwise pass unnoticed.
            ADD_FAILURE() << text;
        } catch (const Versioning::InvalidVersion& error) {
            EXPECT_STREQ(error.what(), message);
        }
    }
}

}  // namespace
}  // namespace Kestrow::SDK

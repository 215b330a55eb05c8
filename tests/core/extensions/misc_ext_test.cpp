/*
 * Checks a mixed set of helpers for number formats, clamped products, URLs and form bodies, texts,
 * limits, typed lists and wildcards. Formatting depends on state shared by the whole process: the
 * current ILocales for the player's language and the current culture for the shortened numbers.
 * The tests that need such state set it first. The URL cases show which parts of an address are
 * kept, encoded or dropped.
 */
#include "client/base/core/extensions/misc_ext.h"

#include <gtest/gtest.h>

#include <limits>

#include "client/base/core/extensions/product.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/text/wildcard.h"
#include "engine/app/application.h"

namespace KestrowLib::Extensions {
namespace {

using engine::Table;
using engine::ValueList;

enum class CurrencyType { Coins, Credits };
// The pointer just selects the overload for this enum and is not read.
auto EnumNames(CurrencyType*) { return std::vector<engine::EnumValue>{{"Coins", 0}, {"Credits", 1}}; }

class German : public ILocales {
public:
    engine::Culture CI() const override { return *engine::Culture::Find("de-DE"); }
};

TEST(MiscExt, WritesNumbersInThePlayersLanguage) {
    German german;
    ILocales::SetCurrent(&german);
    EXPECT_EQ(MiscExt::ToStringLocale(1234567), "1.234.567");
    EXPECT_EQ(MiscExt::ToStringLocale(1234.567, 2), "1.234,57");
    EXPECT_EQ(MiscExt::Percentage(0.125f, 1), "12,5\u00a0%");
    EXPECT_EQ(MiscExt::ToStringLocale(CurrencyType::Coins, false), "Generic.Currency.Coins");
    // The flag puts "Singular" into the key.
    EXPECT_EQ(MiscExt::ToStringLocale(CurrencyType::Credits, true), "Generic.Currency.Singular.Credits");
}

TEST(MiscExt, KeepsProductsWithinTheirLimits) {
    constexpr std::int64_t Most = std::numeric_limits<std::int64_t>::max();
    EXPECT_EQ(MiscExt::Product(-500, 3), -1'500);
    // About twice the largest value would overflow, so the product stops at the limit.
    EXPECT_EQ(MiscExt::Product(Most / 2, 4), Most);
    // The lowest value is written as -Most - 1, because its positive counterpart does not fit in
    // 64 bits.
    EXPECT_EQ(MiscExt::Product(Most, -2), -Most - 1);
}

TEST(MiscExt, ShortensLargeNumbers) {
    // The culture is global, so the former one is put back after the loop.
    const engine::Culture former = engine::Culture::Current();
    engine::Culture::SetCurrent(engine::Culture::Invariant());
    // The unit is chosen before rounding: 999999 is still counted in thousands, and 999.999 then
    // rounds to "1000k", not to "1M". Numbers below 10000, negative ones included, are written in
    // full, and from 10^12 on the text stays at "+999B".
    const std::pair<std::int64_t, const char*> numbers[] = {
        {-123456, "-123,456"}, {9999, "9,999"},          {10000, "10k"},          {12345, "12.35k"},
        {999999, "1000k"},     {1000000, "1M"},          {1500000, "1.5M"},       {999999999, "1000M"},
        {2000000000, "2B"},    {999999999999, "1,000B"}, {1000000000000, "+999B"}};
    for (const auto& [number, text] : numbers) EXPECT_EQ(MiscExt::ToStringLocaleShortened(number), text);
    engine::Culture::SetCurrent(former);

    // Sizes are cut off, not rounded, so 1536 bytes are 1 KB. GB is the largest unit, which makes
    // 5 << 40 come out as 5120 GB.
    const std::pair<std::int64_t, const char*> sizes[] = {
        {1023, "1023 B"}, {1024, "1 KB"}, {1536, "1 KB"}, {1 << 20, "1 MB"}, {std::int64_t(5) << 40, "5120 GB"}};
    for (const auto& [size, text] : sizes) EXPECT_EQ(MiscExt::ToHumanReadableSize(size), text);
}

TEST(MiscExt, BuildsAddressesWithoutLosingParameters) {
    const Table b{{"b", "x y"}};
    // Doubled slashes shrink to one in the path but not after the scheme. Parameters already there
    // stay as they are, even "flag" without a value and the trailing "=" of "Zm8=".
    const std::pair<const char*, const char*> urls[] = {
        {"https://host//a///b?a=1", "https://host/a/b?a=1&b=x%20y"},
        {"https://host/p?sig=Zm8=&flag", "https://host/p?sig=Zm8=&flag&b=x%20y"},
        {"/p?a=1", "/p?a=1&b=x%20y"},
        {"", "?b=x%20y"},
    };
    for (const auto& [url, built] : urls) EXPECT_EQ(MiscExt::BuildURL(url, b), built);
    EXPECT_EQ(MiscExt::BuildURL("http://host/p?"), "http://host/p");

    // A list repeats its key for its items; the empty item and the null leave no trace.
    const Table parameters{{"list", ValueList{"1", "", "&"}}, {"none", nullptr}, {"kestrowToken", "a+b"}};
    EXPECT_EQ(MiscExt::ToPostBody(parameters), "list=1&list=%26&kestrowToken=a%2Bb");
    // With the flag set the token is added a second time and encoded twice: "+" becomes "%2B" and
    // then "%252B".
    EXPECT_EQ(MiscExt::BuildURL("u", {{"kestrowToken", "a+b"}}, true), "u?kestrowToken=a%2Bb&kestrowToken=a%252Bb");
    EXPECT_EQ(MiscExt::ToPostBody({}), "");
    EXPECT_THROW(MiscExt::BuildURL("u", {{"n", 5}}), engine::EngineException);

    std::string read;
    // Both "?" and "&" separate parameters. A piece counts if it has exactly one "=", so "c" and
    // "d=1=2" are dropped, and values are not decoded.
    for (const auto& parameter : MiscExt::ParseAsParams("?a=x%20y&&b=&c&d=1=2?e=3"))
        read += parameter.First() + ":" + parameter.Second() + " ";
    EXPECT_EQ(read, "a:x%20y b: e:3 ");
}

TEST(MiscExt, KnowsAddressesOfFiles) {
    // Paths below the data directory get the file scheme, while those below the assets directory
    // are left alone.
    engine::Application application({.assets = "/app/assets", .data = "/home/data"});
    EXPECT_EQ(MiscExt::ToFileURL("/home/data/x.png"), "file:///home/data/x.png");
    EXPECT_EQ(MiscExt::ToFileURL("/app/assets/x.png"), "/app/assets/x.png");
    EXPECT_EQ(MiscExt::ToFileURL("FILE:///x"), "FILE:///x");
    EXPECT_TRUE(MiscExt::IsFileURL("/home/data/x.png"));
    EXPECT_FALSE(MiscExt::IsFileURL("https://host/x.png"));
    EXPECT_TRUE(MiscExt::IsURL("HTTPS://host/x.png"));
}

TEST(MiscExt, ChangesTexts) {
    EXPECT_EQ(MiscExt::Fmt("{0} of {1}", 3, "five"), "3 of five");
    // With too few arguments the pattern comes back unchanged instead of an exception.
    EXPECT_EQ(MiscExt::Fmt("{0} of {1}", 3), "{0} of {1}");
    std::vector<std::string> names = {"a", "b"};
    std::string lines = "x";
    MiscExt::AppendLineFormat(lines, "{0}!", MiscExt::AppendPrefix(names, "my ").back());
    EXPECT_EQ(lines, "xmy b!\n");
    EXPECT_EQ(MiscExt::ToTitleCase("hELLO  wORLD éTÉ"), "Hello  World Été");
    EXPECT_TRUE(MiscExt::ContainsIgnoreCase("the ÄRA", "ära"));
    EXPECT_TRUE(MiscExt::EndsWith("x.PNG", {".jpg", ".png"}));
    EXPECT_EQ(MiscExt::Name(CurrencyType::Coins, false, false), "Coins");
    EXPECT_EQ(MiscExt::Name(CurrencyType::Coins), "kestrowlib.extensions.currencytype.coins");
}

TEST(MiscExt, KnowsLimits) {
    EXPECT_TRUE(MiscExt::NearEqual(1, 1.0009));
    // The difference is exactly the tolerance of 0.5, which is already too much.
    EXPECT_FALSE(MiscExt::NearEqual(1, 1.5, 0.5));
    EXPECT_TRUE(MiscExt::InRange(5, 1, 5));
    EXPECT_FALSE(MiscExt::InRange(0.9f, 1.f, 5.f));
    const std::vector<int> dice = {3, 6}, none;
    // Given a list, InRange asks whether the index is valid.
    EXPECT_TRUE(MiscExt::InRange(dice, 1));
    for (const int index : {-1, 2}) EXPECT_FALSE(MiscExt::InRange(dice, index));
    EXPECT_EQ(MiscExt::Sum(dice), 9);
    EXPECT_EQ(MiscExt::GetFirstOrDefault(dice) - MiscExt::GetLastOrDefault(dice), -3);
    EXPECT_EQ(MiscExt::GetFirstOrDefault(none) + MiscExt::GetLastOrDefault(none), 0);
}

TEST(MiscExt, ReadsListsOfOneType) {
    const Table h{{"list", ValueList{1, 2.0, "3"}}, {"mixed", ValueList{1, Table()}}};
    EXPECT_EQ(MiscExt::GetList<int>(h, "list"), (std::vector<int>{1, 2, 3}));
    // One element that can't be converted rejects the whole list, so the 1 before the table is
    // lost too.
    EXPECT_EQ(MiscExt::GetList<int>(h, "mixed", {7}), (std::vector<int>{7}));
    EXPECT_EQ(MiscExt::GetList<int>(h, "missing", {7}), (std::vector<int>{7}));
    EXPECT_EQ(MiscExt::GetEnum(h, "missing", CurrencyType::Credits), CurrencyType::Credits);
}

TEST(Wildcard, MatchesWholeTexts) {
    const Wildcard lobby("lobby*", engine::RegexOptions::IgnoreCase);
    EXPECT_TRUE(lobby.IsMatch("LobbyScene"));
    EXPECT_FALSE(lobby.IsMatch("alobby"));
    EXPECT_TRUE(Wildcard("a?c.*").IsMatch("abc.d"));
    // The dot in a pattern stands for itself, and "abcd" has none.
    EXPECT_FALSE(Wildcard("a?c.*").IsMatch("abcd"));
    EXPECT_TRUE(Wildcard("").IsMatch("anything"));
    EXPECT_TRUE(Wildcard("é?*").IsMatch("éé"));
}

}  // namespace
}  // namespace KestrowLib::Extensions

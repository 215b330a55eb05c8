/*
 * Checks how numbers, dates, plural forms, word order and letter case come out in different
 * cultures. Long lists of cases sit in tables walked by one loop, which prints the case with a
 * failure, so a new case is one more row. Cultures and zones are looked up by name and come back
 * empty when unknown; a test that dereferences a lookup at once relies on the system having that
 * culture. The date tests share the process-wide local time zone, set and put back by their
 * fixture.
 */
#include "engine/culture/culture.h"

#include <gtest/gtest.h>

#include "engine/culture/collation.h"
#include "engine/culture/composite_format.h"
#include "engine/culture/number_text.h"
#include "engine/culture/plural_form.h"
#include "engine/culture/time_zone.h"

namespace engine {
namespace {

TEST(Culture, FormatsNumbers) {
    struct Case {
        const char* culture;
        // Keeps the type of the literal, which matters: 0.1f must print as 0.1, while the same
        // number widened to double would show digits such as 0.10000000149.
        Value number;
        const char* format;
        const char* text;
    };
    // Halves are rounded away from zero on the decimal digits, not on the binary value: 1.005 is
    // stored slightly below itself, yet N2 gives 1.01. What rounds to zero loses its minus, so
    // -0.001 gives 0.00 and -0.2 takes the third section of "+#;-#;+0". The smallest int64 is
    // written as a subtraction because its digits without the sign don't fit the type.
    const Case cases[] = {
        {"en-US", 1234567, "N0", "1,234,567"},
        {"es-ES", 1234.5, "N2", "1.234,50"},
        {"de_DE", -1234, "N0", "-1.234"},
        {"hi-IN", 12345678, "N0", "1,23,45,678"},
        {"ar-EG", 1234, "N0", "1,234"},
        {"", std::int64_t(-9223372036854775807 - 1), "N0", "-9,223,372,036,854,775,808"},
        {"", 0.5, "N0", "1"},
        {"", 2.5f, "N0", "3"},
        {"", 1.005, "N2", "1.01"},
        {"", -0.001, "N2", "0.00"},
        {"", 999.996, "F2", "1000.00"},
        {"en-US", 0.5f, "P0", "50%"},
        {"de-DE", 0.125, "P1", "12,5\u00A0%"},
        {"", 7, "D2", "07"},
        {"", -7, "D2", "-07"},
        {"", 0, "D0", "0"},
        {"", 171, "X2", "AB"},
        {"", 1.10, "G29", "1.1"},
        {"", 12.345, "0.##", "12.35"},
        {"", 12.0, "0.##k", "12k"},
        {"es-ES", 999.999, "0.##k", "1000k"},
        {"en-US", 1234.567, "#,##.##B", "1,234.57B"},
        {"", 2, "#,##.##B", "2B"},
        {"", 5, "00", "05"},
        {"", 0.0, "####", ""},
        {"", 50.4, "####'%'", "50%"},
        {"", 1234, "00:00", "12:34"},
        {"", 5, "+#;-#;+0", "+5"},
        {"", -5, "+#;-#;+0", "-5"},
        {"", -0.2, "+#;-#;+0", "+0"},
        {"", 0.25, "0.0%", "25.0%"},
        {"", 0.1f, "", "0.1"},
        {"es-ES", -1.5, "", "-1,5"},
        {"", 1e20, "", "1E+20"},
        {"", std::int64_t(-9223372036854775807 - 1), "", "-9223372036854775808"},
        {"es-ES", std::int64_t(1000000000000000), "G", "1000000000000000"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(Culture::Find(c.culture)->Format(c.number, c.format), c.text) << c.culture << " " << c.format;
    }
    EXPECT_THROW(Culture::Invariant().Format(1.5, "D2"), FormatException);
    EXPECT_THROW(Culture::Invariant().Format(1, "Q"), FormatException);
}

TEST(Culture, KnowsOnlyWhatTheSystemKnows) {
    for (const char* name : {"en-GB", "es_MX", "nl-BE", "pt-PT", "ar-SA", "zh-CN", "de"}) {
        EXPECT_TRUE(Culture::Find(name)) << name;
    }
    for (const char* name : {"ar-AR", "xx-YY", "es_ES_", "../../etc", "\xff"})
        EXPECT_FALSE(Culture::Find(name)) << name;
    // Both separators lead to equal cultures, and the name has a hyphen whichever was asked for.
    EXPECT_EQ(Culture::Find("es_ES")->Name(), "es-ES");
    EXPECT_EQ(Culture::Find("es_ES"), Culture::Find("es-ES"));
    EXPECT_TRUE(Culture::Find("ar-SA")->IsRightToLeft());
}

TEST(Culture, KnowsTheFormThatGoesWithANumber) {
    // In Polish 22 is few but 12 is many, so the last digit alone doesn't decide, and a fraction
    // such as 1.5 is other. French counts 0 as one.
    const struct {
        const char* culture;
        std::vector<std::pair<double, const char*>> forms;
    } cases[] = {{"en-GB", {{0, "other"}, {1, "one"}, {2, "other"}}},
                 {"fr-FR", {{0, "one"}, {1, "one"}, {2, "other"}}},
                 {"pl-PL", {{1, "one"}, {3, "few"}, {5, "many"}, {12, "many"}, {22, "few"}, {1.5, "other"}}},
                 {"ar-SA", {{0, "zero"}, {1, "one"}, {2, "two"}, {7, "few"}, {11, "many"}, {100, "other"}}}};
    for (const auto& [culture, forms] : cases)
        for (const auto& [number, form] : forms)
            EXPECT_EQ(PluralForm(*Culture::Find(culture), number), form) << culture << ": " << number;
    EXPECT_EQ(PluralForm(Culture::Invariant(), 1), "other");
}

TEST(Culture, OrdersWordsAsADictionaryDoes) {
    std::vector<std::string> names{"Zoe", "anna", "Émile", "Bob", "eva"};
    // Comparing bytes would put Bob and Zoe before anna, and Émile last, because ASCII has its
    // capitals first and É starts with a byte above them all.
    std::ranges::sort(names, [](const auto& a, const auto& b) { return CompareWords(a, b) < 0; });
    EXPECT_EQ(names, (std::vector<std::string>{"anna", "Bob", "Émile", "eva", "Zoe"}));
    EXPECT_EQ(CompareWords("Bob", "Bob"), 0);
}

TEST(Culture, ChangesLetterCase) {
    EXPECT_EQ(Culture::Invariant().ToUpper("title é"), "TITLE É");
    EXPECT_EQ(Culture::Find("tr-TR")->ToUpper("title"), "TİTLE");
    EXPECT_EQ(Culture::Invariant().ToLower("ÀÉ TITLE"), "àé title");
    // A byte that isn't valid UTF-8 passes through unchanged while the letter beside it is
    // converted.
    EXPECT_EQ(Culture::Invariant().ToLower("A\xff"), "a\xff");
}

// Runs its tests with Madrid as the local zone. before_ is filled when the fixture is constructed,
// which is before SetUp, so it holds the former zone and TearDown can put that back for the tests
// that follow.
class DateTest : public testing::Test {
protected:
    void SetUp() override { TimeZone::SetLocal(*TimeZone::Find("Europe/Madrid")); }
    void TearDown() override { TimeZone::SetLocal(before_); }

private:
    TimeZone before_ = TimeZone::Local();
};

TEST_F(DateTest, ZonesKnowBaseOffsetAndDaylightSaving) {
    using namespace std::chrono_literals;
    const DateTime summer(2024, 7, 1, 22, 30, 0, 0, DateTimeKind::Utc);
    const TimeZone madrid = TimeZone::Local();
    EXPECT_EQ(madrid.BaseOffset(), 1h);
    EXPECT_EQ(madrid.OffsetAt(summer), 2h);
    // 22:30 UTC plus the two hours of summer time is 00:30 on the next day, so the date changes
    // too.
    const DateTime local = madrid.FromUtc(summer);
    EXPECT_EQ(local, DateTime(2024, 7, 2, 0, 30));
    // Equality doesn't tell the kinds apart: a date built without a kind equals this Local one
    // and, in ReadsDates, a Utc one. So the kind needs a check of its own.
    EXPECT_EQ(local.Kind(), DateTimeKind::Local);
    EXPECT_EQ(madrid.ToUtc(local), summer);
    EXPECT_EQ(TimeZone::Find("America/Sao_Paulo")->BaseOffset(), -3h);
    EXPECT_FALSE(TimeZone::Find("Atlantis/Centre"));
}

TEST_F(DateTest, WritesDatesByFormat) {
    const DateTime utc(2024, 7, 2, 3, 4, 5, 67, DateTimeKind::Utc);
    const Culture english = *Culture::Find("en-GB"), spanish = *Culture::Find("es-ES");
    EXPECT_EQ(english.Format(utc, "yyyy/MM/dd H:mm:ss.fff (zzz)"), "2024/07/02 3:04:05.067 (+00:00)");
    EXPECT_EQ(english.Format(TimeZone::Local().FromUtc(utc), "HH:mm (zzz)"), "05:04 (+02:00)");
    // Quoted text is copied as it stands; without the quotes the d of "de" would be read as the
    // day.
    EXPECT_EQ(spanish.Format(utc, "dddd d 'de' MMMM"), "martes 2 de julio");
    const Culture polish = *Culture::Find("pl-PL");
    EXPECT_EQ(polish.Format(utc, "d MMMM"), "2 lipca");
    EXPECT_EQ(polish.Format(utc, "MMMM yyyy"), "lipiec 2024") << "without a day it has another ending";
    EXPECT_EQ(english.Format(utc, "yyyy-MM-ddTHH"), "2024-07-02T03");
    EXPECT_EQ(english.Format(utc, "d"), "02/07/2024");
    EXPECT_EQ(Culture::Find("ar-SA")->Format(utc, "yyyy/MM/dd"), "2024/07/02") << "not the year 1445";
    EXPECT_EQ(Culture::Invariant().Format(DateTime(), "yyyy-MM-dd"), "0001-01-01");
}

TEST_F(DateTest, ReadsDates) {
    const Culture english = *Culture::Find("en-GB");
    const auto zulu = english.ParseDate("2024-01-02T03:04:05Z");
    ASSERT_TRUE(zulu);
    EXPECT_EQ(*zulu, DateTime(2024, 1, 2, 3, 4, 5));
    EXPECT_EQ(zulu->Kind(), DateTimeKind::Utc);
    const auto offset = english.ParseDate("2024-01-02 03:04:05.25-02:30");
    ASSERT_TRUE(offset);
    // 03:04:05.25 at -02:30 is 05:34:05.25 UTC, and Madrid is one hour ahead in January:
    // 06:34:05.25. A text with an offset comes back in local time, one with Z stays in UTC.
    EXPECT_EQ(*offset, DateTime(2024, 1, 2, 6, 34, 5, 250));
    EXPECT_EQ(offset->Kind(), DateTimeKind::Local);
    EXPECT_EQ(english.ParseDate("2024-01-02"), DateTime(2024, 1, 2));
    // The day comes first in en-GB, so this is 2 January; en-US and the invariant culture read the
    // month first.
    EXPECT_EQ(english.ParseDate("02/01/2024, 03:04"), DateTime(2024, 1, 2, 3, 4));
    const Culture american = *Culture::Find("en-US");
    for (const char* text : {"1/2/2024 15:04:00", "1/2/24, 3:04 PM", "01.02.2024 03:04 pm", "2024/01/02 15:04"})
        EXPECT_EQ(american.ParseDate(text), DateTime(2024, 1, 2, 15, 4)) << text;
    EXPECT_EQ(english.ParseDate("2/1/1999 12:00 AM"), DateTime(1999, 1, 2));
    EXPECT_EQ(Culture::Invariant().ParseDate("01/02/2024 03:04:05"), DateTime(2024, 1, 2, 3, 4, 5));
    // One part out of range or one character left over refuses the whole text; 13:00 PM fails
    // because a twelve-hour clock has no 13.
    for (const char* wrong : {"", "soon", "2024-13-01", "2024-02-30T00:00:00Z", "2024-01-02T25:00", "13/13/2024",
                              "2/1/2024 13:00 PM", "2/1/2024x", "1/2/3/4"}) {
        EXPECT_FALSE(english.ParseDate(wrong)) << wrong;
    }
}

TEST(DateTime, StaysWithinTheCalendar) {
    EXPECT_THROW(DateTime(2023, 2, 29), std::out_of_range);
    EXPECT_THROW(DateTime::FromUnixTime(TimeSpan::max()), std::out_of_range);
    EXPECT_THROW(DateTime() - TimeSpan(1), std::out_of_range);
    EXPECT_THROW(DateTime(2024, 1, 1) + TimeSpan::max(), std::out_of_range);
    const DateTime leapDay(2024, 2, 29, 12);
    EXPECT_EQ(leapDay.Year() * 10000 + leapDay.Month() * 100 + leapDay.Day(), 20240229);
    EXPECT_EQ(leapDay.TimeOfDay(), std::chrono::hours(12));
}

TEST(CompositeFormat, FillsPlaces) {
    struct Case {
        const char* format;
        std::vector<Value> arguments;
        std::optional<std::string> text;
    };
    // A positive width pads on the left, a negative one on the right, and neither counts bytes: é
    // takes two in UTF-8, yet {0,4} puts three blanks before it. Doubled braces stand for one
    // brace, and a null argument leaves nothing. Rows without a text must be refused, including a
    // huge width and a format that doesn't suit its argument.
    const Case cases[] = {
        {"{0,2:D2}:{1,2:D2}", {5, 7}, "05:07"},
        {"{0,2:D0} D, {1,2:D0} h", {1, 12}, " 1 D, 12 h"},
        {"{1}-{0}-{1}", {"a", true}, "True-a-True"},
        {"[{0,-4}][{0,4}]", {"é"}, "[é   ][   é]"},
        {"{{{0}}}", {1}, "{1}"},
        {"{0:+#;-#;+0}", {3}, "+3"},
        {"none {0}.", {nullptr}, "none ."},
        {"{1}", {1}, {}},
        {"{0", {1}, {}},
        {"0}", {1}, {}},
        {"{}", {1}, {}},
        {"{a}", {1}, {}},
        {"{-1}", {1}, {}},
        {"{0,999999999}", {1}, {}},
        {"{0:D2}", {1.5}, {}},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(TryFormatText(Culture::Invariant(), c.format, std::span(c.arguments)), c.text) << c.format;
    }
    EXPECT_THROW(FormatText(Culture::Invariant(), "{0}", {}), FormatException);
}

TEST(NumberText, ReadsBackExactlyWhatItWrote) {
    // The text must carry enough digits to give back the identical double, so the comparison is
    // exact. 5e-324 is the smallest double above zero.
    for (const double number : {0.1, 1.0 / 3, 1e300, 5e-324, -123456789.125, 1e15, 123456789012345678.0, 0.0}) {
        EXPECT_EQ(ParseDouble(ToText(number)), number) << ToText(number);
    }
    EXPECT_EQ(ToText(0.1f), "0.1");
    EXPECT_EQ(ParseFloat(ToText(0.1f)), 0.1f);
    EXPECT_EQ(ToText(1500000.0), "1500000");
    EXPECT_EQ(ToText(0.00025), "0.00025");
}

TEST(NumberText, ReadsOnlyNumbers) {
    EXPECT_EQ(ParseDouble(" +1,234.5e1 "), 12345);
    EXPECT_EQ(ParseInt64("\t-9223372036854775808 "), std::numeric_limits<std::int64_t>::min());
    // A comma needs exactly three digits after it, so the decimal comma in 1,5 is refused and not
    // read as 15.
    for (const char* wrong : {"", " ", "1,5", ",500", "1,5000", "1 2", "+-1", "0x10", "nan", "inf", "1e999", "1.2.3"}) {
        EXPECT_FALSE(ParseDouble(wrong)) << wrong;
    }
    for (const char* wrong : {"", "1.0", "9223372036854775808", "1,000"}) EXPECT_FALSE(ParseInt64(wrong)) << wrong;
}

}  // namespace
}  // namespace engine

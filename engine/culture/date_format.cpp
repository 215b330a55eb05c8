/*
 * Writes and reads DateTime values for Culture. FormatDate turns a one-letter name into an ICU
 * style, or a format drawn by hand into an ICU pattern, and prepares ICU with a Gregorian calendar
 * and a fixed offset so that it shows the clock values of the DateTime. ParseDateText works with
 * regular expressions instead: first the standard form with the year in front, then plain numbers,
 * whose order it learns from ICU's short date pattern. Both parsers leave the check of ranges to
 * DateTime, whose exception becomes an empty result.
 */
#include "engine/culture/date_format.h"

#include <unicode/gregocal.h>
#include <unicode/simpletz.h>
#include <unicode/smpdtfmt.h>

#include <charconv>
#include <memory>
#include <tuple>

#include "engine/culture/culture.h"
#include "engine/culture/regex.h"
#include "engine/culture/time_zone.h"

namespace engine {
namespace {

using Style = icu::DateFormat::EStyle;

struct NamedFormat {
    char letter;
    Style date, time;
};

// kNone leaves that half out. 'g' and 'G' share the short date and differ in the style of the
// time.
constexpr NamedFormat NamedFormats[] = {
    {'d', Style::kShort, Style::kNone},  {'D', Style::kFull, Style::kNone},   {'t', Style::kNone, Style::kShort},
    {'T', Style::kNone, Style::kMedium}, {'g', Style::kShort, Style::kShort}, {'G', Style::kShort, Style::kMedium},
};

/// Our letter, ICU's, and how often ICU's must stand where ours stands once, twice …
struct PatternLetter {
    char ours;
    const char* icu[4];
};

// Runs of more than four letters use the fourth entry. "ddd" is the name of a weekday, not a
// number, and "zzz" an offset such as +02:00.
constexpr PatternLetter PatternLetters[] = {
    {'y', {"y", "yy", "yyyy", "yyyy"}}, {'M', {"M", "MM", "MMM", "MMMM"}}, {'d', {"d", "dd", "EEE", "EEEE"}},
    {'H', {"H", "HH", "HH", "HH"}},     {'h', {"h", "hh", "hh", "hh"}},    {'m', {"m", "mm", "mm", "mm"}},
    {'s', {"s", "ss", "ss", "ss"}},     {'f', {"S", "SS", "SSS", "SSSS"}}, {'t', {"a", "a", "a", "a"}},
    {'z', {"x", "x", "xxx", "xxx"}},
};

/// A month beside its day stands in another case than one alone in some languages: "3 kwietnia", "kwiecień 2024".
bool HasDayOfMonth(std::string_view format) {
    const std::size_t day = format.find('d');
    return day != format.npos && !format.substr(day).starts_with("ddd");
}

std::string ToIcuPattern(std::string_view format) {
    // For ICU, M is a month within a date and L one that stands alone. The table only holds M, so
    // the loop below writes the chosen letter as often as the entry is long.
    const char month = HasDayOfMonth(format) ? 'M' : 'L';
    std::string out;
    for (std::size_t i = 0; i < format.size();) {
        const char c = format[i];
        // The length of the run of equal letters; at the end of the format the search finds
        // nothing and the size takes its place.
        const std::size_t length = std::min(format.find_first_not_of(c, i), format.size()) - i;
        const auto letter = std::ranges::find(PatternLetters, c, &PatternLetter::ours);
        if (letter != std::end(PatternLetters)) {
            const std::string_view icu = letter->icu[std::min<std::size_t>(length, 4) - 1];
            c == 'M' ? out.append(icu.size(), month) : out.append(icu);
            i += length;
        } else if (c == '\'' || c == '"') {
            // A quote that is never closed reaches to the end of the format; i then passes the
            // size, which ends the loop.
            const std::size_t end = std::min(format.find(c, i + 1), format.size());
            out.append("'").append(format.substr(i + 1, end - i - 1)).append("'");
            i = end + 1;
        } else {
            // ICU keeps all ASCII letters for itself, so one without an entry in the table needs
            // quotes: the T in "yyyy-MM-ddTHH" becomes 'T'.
            const bool isLetter = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
            out += isLetter ? std::string{'\'', c, '\''} : std::string(1, c);
            ++i;
        }
    }
    return out;
}

/// Also where people count the years otherwise: they are those of DateTime.
icu::Locale InOurCalendar(const char* name) {
    UErrorCode status = U_ZERO_ERROR;
    icu::Locale locale(name);
    // Otherwise a Thai locale would count Buddhist years and write 2567 for 2024.
    locale.setKeywordValue("calendar", "gregorian", status);
    return locale;
}

/// Prepares a format for clocks that stand at an offset to UTC.
std::unique_ptr<icu::DateFormat> Prepare(icu::DateFormat* made, TimeSpan offset) {
    // Takes ownership before anything can throw. ICU may have made nothing.
    std::unique_ptr<icu::DateFormat> format(made);
    if (!format) throw FormatException("Dates can't be written in this culture");
    const auto milliseconds = std::chrono::duration_cast<std::chrono::milliseconds>(offset).count();
    // The format owns the zone from here on. It has no daylight saving rules: the offset already
    // is the one that holds at this date.
    format->adoptTimeZone(new icu::SimpleTimeZone(int32_t(milliseconds), "Clock"));
    // The calendar of DateTime has no change from the Julian one.
    if (const auto* gregorian = dynamic_cast<const icu::GregorianCalendar*>(format->getCalendar())) {
        UErrorCode status = U_ZERO_ERROR;
        auto calendar = std::make_unique<icu::GregorianCalendar>(*gregorian);
        // Moves the change millions of years back. With ICU's default, days before 15 October 1582
        // would be written by the Julian calendar and differ from Day() and Month().
        calendar->setGregorianChange(-1e17, status);
        format->adoptCalendar(calendar.release());
    }
    return format;
}

// Local clock less UTC clock, so 15:00 against 13:00 gives +2 hours. A date of no kind counts as
// local.
TimeSpan OffsetOf(const DateTime& date) {
    return date.Kind() == DateTimeKind::Utc ? TimeSpan() : date - TimeZone::Local().ToUtc(date);
}

/// 0 for no digits.
int NumberIn(std::string_view digits) {
    // std::from_chars takes a minus but no plus.
    if (digits.starts_with('+')) digits.remove_prefix(1);
    int value = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), value);
    return value;
}

/// "2024-01-02", with a time, with an offset.
std::optional<DateTime> ParseStandard(std::string_view text) {
    // Groups 1 to 3 are the date, 4 to 6 the time, 7 the fraction, 8 the Z, 9 and 10 the hours and
    // minutes of an offset. Fraction digits after the seventh are matched but dropped, as TimeSpan
    // has no smaller steps.
    static const Regex form(
        R"(^\s*(\d{4})-(\d\d)-(\d\d)(?:[T ](\d\d):(\d\d)(?::(\d\d)(?:\.(\d{1,7})\d*)?)?\s*(?:(Z)|([+-]\d\d):?(\d\d))?)?\s*$)");
    const auto groups = form.Match(text);
    if (!groups) return {};
    const auto number = [&](std::size_t group) { return NumberIn((*groups)[group]); };
    DateTime date(number(1), number(2), number(3), number(4), number(5), number(6));
    TimeSpan fraction(number(7));
    // Scales the fraction to steps of 100 nanoseconds: ".5" is read as 5 and multiplied six times,
    // to 5,000,000 steps or half a second.
    for (std::size_t digits = (*groups)[7].size(); digits < 7; ++digits) fraction *= 10;
    date = date + fraction;
    if (!(*groups)[8].empty()) return date.WithKind(DateTimeKind::Utc);
    if ((*groups)[9].empty()) return date;
    // The minutes take their sign from the text, not from the hours, because "-00:30" has 0 hours
    // and would lose it.
    const int minutes = (*groups)[9][0] == '-' ? -number(10) : number(10);
    // 12:00 at -05:30 is 17:30 in UTC, which then becomes local time.
    return TimeZone::Local().FromUtc(date - std::chrono::hours(number(9)) - std::chrono::minutes(minutes));
}

bool WritesDayFirst(const char* locale) {
    const std::unique_ptr<icu::DateFormat> format(
        icu::DateFormat::createDateInstance(Style::kShort, InOurCalendar(locale)));
    icu::UnicodeString pattern;
    if (const auto* simple = dynamic_cast<const icu::SimpleDateFormat*>(format.get())) simple->toPattern(pattern);
    // Without a pattern both searches give -1 and the month counts as first.
    return pattern.indexOf(u'd') < pattern.indexOf(u'M');
}

/// "2/1/2024 15:04", "1/2/24, 3:04:05 PM", "2024/01/02": the marks between the numbers don't matter, their order does.
std::optional<DateTime> ParseInCulture(std::string_view text, const char* locale) {
    static const Regex form(
        R"(^\s*(\d{1,4})[/.-](\d{1,2})[/.-](\d{1,4})(?:,?\s+(\d{1,2}):(\d\d)(?::(\d\d))?(?:\s*([AP])M)?)?\s*$)",
        RegexOptions::IgnoreCase);
    const auto groups = form.Match(text);
    if (!groups) return {};
    int year = NumberIn((*groups)[3]), month = NumberIn((*groups)[1]), day = NumberIn((*groups)[2]);
    // The numbers were read as month, day, year. Three or four digits in front mean year, month,
    // day instead; the tuple copies the old values before any is overwritten. Else "2/1/2024"
    // becomes 2 January where the day comes first.
    if ((*groups)[1].size() > 2)
        std::tie(year, month, day) = std::tuple(month, day, year);
    else if (WritesDayFirst(locale))
        std::swap(month, day);
    // 49 becomes 2049, 50 becomes 1950.
    if (year < 100) year += year < 50 ? 2000 : 1900;

    int hour = NumberIn((*groups)[4]);
    if (const std::string_view half = (*groups)[7]; !half.empty()) {
        if (hour < 1 || hour > 12) return {};
        // 12 AM is 0, 12 PM is 12 and 3 PM is 15.
        hour = hour % 12 + (half == "P" || half == "p" ? 12 : 0);
    }
    return DateTime(year, month, day, hour, NumberIn((*groups)[5]), NumberIn((*groups)[6]));
}

}  // namespace

std::string FormatDate(const DateTime& date, std::string_view format, const char* locale) {
    const TimeSpan offset = OffsetOf(date);
    std::unique_ptr<icu::DateFormat> writer;
    // One character is always a name, never a pattern, so "y" alone throws.
    if (format.size() == 1) {
        const auto named = std::ranges::find(NamedFormats, format[0], &NamedFormat::letter);
        if (named == std::end(NamedFormats)) throw FormatException("No date format is called " + std::string(format));
        writer =
            Prepare(icu::DateFormat::createDateTimeInstance(named->date, named->time, InOurCalendar(locale)), offset);
    } else {
        UErrorCode status = U_ZERO_ERROR;
        const auto pattern = icu::UnicodeString::fromUTF8(ToIcuPattern(format));
        writer = Prepare(new icu::SimpleDateFormat(pattern, InOurCalendar(locale), status), offset);
    }
    icu::UnicodeString text;
    std::string out;
    // ICU wants a moment in UTC and adds the offset again by its zone: 15:00 at +2 hours goes in
    // as 13:00 and comes out as 15:00.
    return writer->format(UDate((date - offset).UnixMilliseconds()), text).toUTF8String(out);
}

// The handler covers both parsers. "2024-13-01" fits the standard form, fails in the DateTime
// constructor and ends here without a try at the second form.
std::optional<DateTime> ParseDateText(std::string_view text, const char* locale) try {
    if (const auto date = ParseStandard(text)) return date;
    return ParseInCulture(text, locale);
} catch (const std::out_of_range&) {
    return {};
}

}  // namespace engine

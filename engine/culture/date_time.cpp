/*
 * Does the calendar arithmetic of DateTime, which stores a single count of 100-nanosecond steps
 * since 1970 on its own clock. The constructor, WithKind and operator+ all end in FromUnixTime,
 * which keeps the count within years 1 to 9999. Year, month and day are worked out from the count
 * on each call.
 */
#include "engine/culture/date_time.h"

#include <stdexcept>

namespace engine {
namespace {

using std::chrono::days;
using std::chrono::sys_days;

constexpr TimeSpan FirstMoment = sys_days(std::chrono::year(1) / 1 / 1).time_since_epoch();
// The first moment that is too late; FirstMoment itself is still allowed.
constexpr TimeSpan EndOfTime = sys_days(std::chrono::year(10000) / 1 / 1).time_since_epoch();

// Rounds down, not towards zero: an hour before 1970 has to fall on 31 December 1969.
std::chrono::year_month_day Calendar(TimeSpan sinceEpoch) { return sys_days(std::chrono::floor<days>(sinceEpoch)); }

}  // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond, DateTimeKind kind) {
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                                           std::chrono::day(unsigned(day))};
    const auto within = [](int value, int end) { return value >= 0 && value < end; };
    // ok() refuses days such as 30 February. Year 0 passes here and is stopped by FromUnixTime.
    if (!date.ok() || !within(year, 10000) || !within(hour, 24) || !within(minute, 60) || !within(second, 60) ||
        !within(millisecond, 1000)) {
        throw std::out_of_range("No such date or time");
    }
    *this = FromUnixTime(sys_days(date).time_since_epoch() + std::chrono::hours(hour) + std::chrono::minutes(minute) +
                             std::chrono::seconds(second) + std::chrono::milliseconds(millisecond),
                         kind);
}

DateTime DateTime::FromUnixTime(TimeSpan sinceEpoch, DateTimeKind kind) {
    if (sinceEpoch < FirstMoment || sinceEpoch >= EndOfTime) throw std::out_of_range("The date leaves the calendar");
    DateTime made;
    made.sinceEpoch_ = sinceEpoch;
    made.kind_ = kind;
    return made;
}

// Changes the label only; the clock keeps its reading.
DateTime DateTime::WithKind(DateTimeKind kind) const { return FromUnixTime(sinceEpoch_, kind); }

int DateTime::Year() const { return int(Calendar(sinceEpoch_).year()); }
int DateTime::Month() const { return int(unsigned(Calendar(sinceEpoch_).month())); }
int DateTime::Day() const { return int(unsigned(Calendar(sinceEpoch_).day())); }

TimeSpan DateTime::TimeOfDay() const { return sinceEpoch_ - std::chrono::floor<days>(sinceEpoch_); }

DateTime DateTime::operator+(TimeSpan span) const {
    TimeSpan::rep sum;
    // Signed overflow is undefined in C++, so it must be caught before the sum can be compared
    // with the range.
    if (__builtin_add_overflow(sinceEpoch_.count(), span.count(), &sum)) {
        throw std::out_of_range("The date leaves the calendar");
    }
    return FromUnixTime(TimeSpan(sum), kind_);
}

}  // namespace engine

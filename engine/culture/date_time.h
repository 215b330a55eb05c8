#pragma once

#include <chrono>
#include <compare>
#include <cstdint>

namespace engine {

/// A length of time in steps of 100 nanoseconds; every std::chrono duration converts to it.
using TimeSpan = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;

enum class DateTimeKind { Unspecified, Utc, Local };

/// A date and time as a calendar and a clock show them, from year 1 to 9999. The kind says whose clock it is; it takes
/// no part in comparisons.
class DateTime {
public:
    /// The first moment of year 1.
    DateTime() = default;
    /// Throws std::out_of_range for a date that no calendar has, like every operation that leaves the range of years.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0,
             DateTimeKind kind = DateTimeKind::Unspecified);
    static DateTime FromUnixTime(TimeSpan sinceEpoch, DateTimeKind kind = DateTimeKind::Utc);

    DateTimeKind Kind() const { return kind_; }
    DateTime WithKind(DateTimeKind kind) const;

    /// Since 1970-01-01 00:00:00 on the same clock, whatever its kind.
    TimeSpan SinceUnixEpoch() const { return sinceEpoch_; }
    std::int64_t UnixMilliseconds() const { return std::chrono::floor<std::chrono::milliseconds>(sinceEpoch_).count(); }

    int Year() const;
    int Month() const;
    int Day() const;
    TimeSpan TimeOfDay() const;

    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const { return *this + -span; }
    TimeSpan operator-(const DateTime& other) const { return sinceEpoch_ - other.sinceEpoch_; }
    friend bool operator==(const DateTime& a, const DateTime& b) { return a.sinceEpoch_ == b.sinceEpoch_; }
    friend std::strong_ordering operator<=>(const DateTime& a, const DateTime& b) {
        return a.sinceEpoch_.count() <=> b.sinceEpoch_.count();
    }

private:
    TimeSpan sinceEpoch_ = std::chrono::days(-719162);
    DateTimeKind kind_ = DateTimeKind::Unspecified;
};

}  // namespace engine

#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/culture/date_time.h"

/// Clocks in Unix milliseconds, and the texts of timers and countdowns.
namespace TimeUtils {

std::int64_t CurrentTimeMillis();
engine::DateTime GetUtcTimeNow();
/// Now and some whole seconds more; a lapse of 0 or less is now.
std::int64_t GetTargetTime(float targetLapse);
/// Since it was first asked for. Any thread may ask.
double RealTimeSeconds();

// The game client knows how far the game server's clock is from this device's.

/// A time of this device as the game server's clock shows it; unchanged without a game client.
std::int64_t tAdjustedServerTimeMillis(std::int64_t time);
std::int64_t CurrentAdjustedServerTimeMillis();
/// When its next hour has surely begun, on the same clock. With one of them a new day does, and what there is once a
/// day has changed.
std::int64_t NextServerHour();
/// A time stamp of the game server on the clock of this device; 0 without a game client.
std::int64_t GetOffsetedTimeSpanInMiliSeconds(std::int64_t timeSpan);

// Both throw std::out_of_range beyond the year 9999.
engine::DateTime DateTimeFromUnixTimestampMilliseconds(std::int64_t milliseconds);
engine::DateTime DateTimeFromUnixTimestampSeconds(double seconds);
/// On the device's clock, daylight saving included. Throws for a time that already is local.
engine::DateTime GetLocalDateTime(const engine::DateTime& utc);
/// Standard time against UTC, as the backend wants it: "+02:00:00", "-03:00:00", "00:00:00".
std::string GetUtcOffset();

enum class DisplayType {
    Seconds,
    SecondsNoZeros,
    MinutesSeconds,
    MinutesSecondsNoZeros,
    HoursMinutesSeconds,
    DaysHoursMinutesSeconds,
    Days,
    DaysNoZeros,
    HoursMinutesSecondsSpecial,  ///< hours only from the first one on, and all of them: "25:00:00"
    OneDataLocalized,            ///< the largest unit by its name in the player's language
    WithZerosLettersAndDoublePoints,
    IgnoreZeros,  ///< from the largest unit on
};

/// Finds the name of a unit under its key.
using UnitNames = std::function<std::string(std::string_view key)>;

/// A duration in seconds for the screen. Units come from the string tables unless the caller has other ones.
std::string ParseTime(std::int64_t time, DisplayType type, const UnitNames& unitNames = {});
/// "49:05:00", with all the hours of more than a day.
std::string InHours(std::int64_t seconds);

}  // namespace TimeUtils

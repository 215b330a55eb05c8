#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "client/base/core/extensions/time_utils.h"

namespace KestrowLib::Extensions::TimeDateExt {

constexpr engine::TimeSpan Minutes(std::int32_t minutes) { return std::chrono::minutes(minutes); }

}  // namespace KestrowLib::Extensions::TimeDateExt

/// Times and durations for what lives in the service container: as TimeUtils, but names of units come from the
/// localization service.
namespace Kestrow::SDK::Date::DateUtils {

using TimeUtils::CurrentTimeMillis;
using TimeUtils::GetTargetTime;
using TimeUtils::GetUtcTimeNow;

/// To the nearest millisecond, whatever the kind of the time; halves to the even one.
std::int64_t GetUnixTimestampMilliseconds(const engine::DateTime& dateTime);
/// A date as servers or the player's culture write it. Throws an engine::FormatException for any other text.
engine::DateTime GetUtcTimeFromString(std::string_view utcString);
/// Cultures read a date with an offset as local time. One that names no clock is taken for UTC.
engine::DateTime ToUtc(const engine::DateTime& date);

/// Begins with the values of TimeUtils::DisplayType.
enum class DisplayType {
    Seconds,
    SecondsNoZeros,
    MinutesSeconds,
    MinutesSecondsNoZeros,
    HoursMinutesSeconds,
    DaysHoursMinutesSeconds,
    Days,
    DaysNoZeros,
    HoursMinutesSecondsSpecial,
    OneDataLocalized,
    WithZerosLettersAndDoublePoints,
    IgnoreZeros,
    OnlyTwoGroups,  ///< "1d  2h", "5m 10s"
};

std::string ParseTime(std::int64_t time, DisplayType type);
/// The two largest units, each at least two wide.
std::string OnlyToGroupsFormat(engine::TimeSpan span);

}  // namespace Kestrow::SDK::Date::DateUtils

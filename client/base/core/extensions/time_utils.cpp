#include "client/base/core/extensions/time_utils.h"

#include <chrono>
#include <cmath>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "engine/app/application.h"
#include "engine/base/errors.h"
#include "engine/culture/composite_format.h"
#include "engine/culture/time_zone.h"
#include "engine/culture/unicode.h"

namespace TimeUtils {
namespace {

using engine::DateTime;
using engine::DateTimeKind;
using engine::FormatText;
using KestrowLib::IGameClient;
using KestrowLib::ILocales;
using std::chrono::milliseconds;

/// The places of the formats below.
struct Duration {
    explicit Duration(std::int64_t time)
        : days(time / 86400), hours(time / 3600 % 24), minutes(time / 60 % 60), seconds(time % 60) {}

    std::string Format(std::string_view format) const {
        const std::int64_t secondsOfHour = minutes * 60 + seconds, allHours = days * 24 + hours;
        return FormatText(engine::Culture::Invariant(), format,
                          {days, hours, minutes, seconds, secondsOfHour, allHours});
    }

    std::int64_t days, hours, minutes, seconds;
};

/// In order of DisplayType.
constexpr std::string_view Formats[] = {
    "{4,2:D2}",
    "{4,2:D1}",
    "{2,2:D2}:{3,2:D2}",
    "{2,2:D1}:{3,2:D2}",
    "{1,2:D2}:{2,2:D2}:{3,2:D2}",
    "{0,2:D2}:{1,2:D2}:{2,2:D2}:{3,2:D2}",
    "{0,2:D2}",
    "{0,2:D1}",
    "{5,2:D2}:{2,2:D2}:{3,2:D2}",
    "",
    "{0,2:D2} D : {1,2:D2} H : {2,2:D2} M : {3,2:D2} S",
    "{0,2:D0} D, {1,2:D0} h, {2,2:D0} m, {3,2:D0} s",
};

std::string_view FormatWithoutLeadingZeros(const Duration& duration) {
    const std::string_view whole = Formats[int(DisplayType::IgnoreZeros)];
    const std::string_view first = duration.days > 0      ? "{0"
                                   : duration.hours > 0   ? "{1"
                                   : duration.minutes > 0 ? "{2"
                                                          : "{3";
    return whole.substr(whole.find(first));
}

std::string LargestUnit(const Duration& duration, const UnitNames& unitNames) {
    const auto text = [&](std::int64_t count, std::string_view key) {
        return FormatText(engine::Culture::Invariant(), "{0,2:D0} {1}", {count, unitNames(key)});
    };
    if (duration.days >= 1) return text(duration.days, duration.days == 1 ? "Time.Day" : "Time.Days");
    if (duration.hours >= 1) return text(duration.hours, duration.hours == 1 ? "Time.Hour" : "Time.Hours");
    if (duration.minutes >= 1) return text(duration.minutes, "Time.Minutes");
    return text(duration.seconds, "Time.Seconds");
}

}  // namespace

std::int64_t CurrentTimeMillis() {
    if (engine::Application::Exists()) return engine::Application::Current().WallClock().UtcMilliseconds();
    return engine::WallClock().UtcMilliseconds();
}
DateTime GetUtcTimeNow() { return DateTimeFromUnixTimestampMilliseconds(CurrentTimeMillis()); }

std::int64_t GetTargetTime(float targetLapse) {
    return CurrentTimeMillis() + (targetLapse > 0 ? std::int64_t(std::floor(targetLapse)) * 1000 : 0);
}

double RealTimeSeconds() {
    using Clock = std::chrono::steady_clock;
    static const Clock::time_point start = Clock::now();
    return std::chrono::duration<double>(Clock::now() - start).count();
}

std::int64_t tAdjustedServerTimeMillis(std::int64_t time) { return time - IGameClient::Current().TimeOffset(); }
std::int64_t CurrentAdjustedServerTimeMillis() { return tAdjustedServerTimeMillis(CurrentTimeMillis()); }

std::int64_t NextServerHour() {
    constexpr std::int64_t Hour = 3'600'000, Grace = 1'000;
    return ((CurrentAdjustedServerTimeMillis() - Grace) / Hour + 1) * Hour + Grace;
}

std::int64_t GetOffsetedTimeSpanInMiliSeconds(std::int64_t timeSpan) {
    return IGameClient::HasCurrent() ? timeSpan + IGameClient::Current().TimeOffset() : 0;
}

DateTime DateTimeFromUnixTimestampMilliseconds(std::int64_t time) {
    // Beyond this the conversion to finer steps would overflow before the range is checked.
    constexpr std::int64_t farthest = std::int64_t(1) << 48;
    return DateTime::FromUnixTime(milliseconds(std::clamp(time, -farthest, farthest)));
}

DateTime DateTimeFromUnixTimestampSeconds(double seconds) {
    return DateTimeFromUnixTimestampMilliseconds(std::int64_t(std::clamp(std::round(seconds * 1000), -1e15, 1e15)));
}

DateTime GetLocalDateTime(const DateTime& utc) {
    if (utc.Kind() == DateTimeKind::Local) throw engine::EngineException("The time is local already");
    return engine::TimeZone::Local().FromUtc(utc);
}

std::string GetUtcOffset() {
    const auto offset = std::chrono::duration_cast<std::chrono::seconds>(engine::TimeZone::Local().BaseOffset());
    const std::string_view sign = offset.count() > 0 ? "+" : offset.count() < 0 ? "-" : "";
    return std::string(sign) + Duration(std::abs(offset.count())).Format("{1:D2}:{2:D2}:{3:D2}");
}

std::string ParseTime(std::int64_t time, DisplayType type, const UnitNames& unitNames) {
    const Duration duration(time);
    if (type == DisplayType::OneDataLocalized) {
        const auto fromTables = [](std::string_view key) { return ILocales::Current().Get(key); };
        return std::string(engine::Trim(LargestUnit(duration, unitNames ? unitNames : fromTables)));
    }
    if (std::size_t(type) >= std::size(Formats)) type = DisplayType::IgnoreZeros;  // a number out of some data
    std::string_view format = Formats[int(type)];
    if (type == DisplayType::HoursMinutesSecondsSpecial && duration.days * 24 + duration.hours < 1)
        format = Formats[int(DisplayType::MinutesSeconds)];
    if (type == DisplayType::IgnoreZeros) format = FormatWithoutLeadingZeros(duration);
    return std::string(engine::Trim(duration.Format(format)));
}

std::string InHours(std::int64_t seconds) {
    return KestrowLib::Extensions::MiscExt::Fmt("{0:00}:{1:00}:{2:00}", seconds / 3600, seconds / 60 % 60,
                                                seconds % 60);
}

}  // namespace TimeUtils

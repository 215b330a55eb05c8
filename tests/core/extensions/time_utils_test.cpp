/*
 * Checks how durations are written, how the local time zone is applied, and how wall clock and
 * game client together give the server's time. Time zone, application and game client are global,
 * so the tests install their own. With a clock that stands still, the expected times can be exact.
 */
#include "client/base/core/extensions/time_utils.h"

#include <gtest/gtest.h>

#include "client/base/core/neighbours/i_game_client.h"
#include "engine/app/application.h"
#include "engine/culture/time_zone.h"

namespace TimeUtils {
namespace {

class StandingClock : public engine::WallClock {
public:
    // 1,700,000,000 seconds and 123 milliseconds after 1970 began.
    std::int64_t UtcMilliseconds() const override { return 1'700'000'000'123; }
};

class GameClient : public KestrowLib::IGameClient {
public:
    // Milliseconds that the wall clock is ahead of the server.
    std::int64_t TimeOffset() const override { return 40; }
};

TEST(TimeUtils, ShowsDurations) {
    using enum DisplayType;
    // 90061 seconds are one day, one hour, one minute and one second, so a wrong carry shows at
    // once. Seconds turns 3700 into "100", what remains after a whole hour.
    // HoursMinutesSecondsSpecial counts days as hours, so 90000 gives "25:00:00", and it leaves
    // out the hours when there are none.
    const struct {
        std::int64_t time;
        DisplayType type;
        std::string text;
    } cases[] = {
        {3700, Seconds, "100"},
        {5, Seconds, "05"},
        {5, SecondsNoZeros, "5"},
        {65, MinutesSeconds, "01:05"},
        {65, MinutesSecondsNoZeros, "1:05"},
        {90061, HoursMinutesSeconds, "01:01:01"},
        {90061, DaysHoursMinutesSeconds, "01:01:01:01"},
        {90061, Days, "01"},
        {90061, DaysNoZeros, "1"},
        {90000, HoursMinutesSecondsSpecial, "25:00:00"},
        {86700, HoursMinutesSecondsSpecial, "24:05:00"},
        {300, HoursMinutesSecondsSpecial, "05:00"},
        {90061, WithZerosLettersAndDoublePoints, "01 D : 01 H : 01 M : 01 S"},
        {90061, IgnoreZeros, "1 D,  1 h,  1 m,  1 s"},
        {3661, IgnoreZeros, "1 h,  1 m,  1 s"},
        {59, IgnoreZeros, "59 s"},
        {0, IgnoreZeros, "0 s"},
        {86400, OneDataLocalized, "1 Time.Day"},
        {172800, OneDataLocalized, "2 Time.Days"},
        {3600, OneDataLocalized, "1 Time.Hour"},
        {7200, OneDataLocalized, "2 Time.Hours"},
        {60, OneDataLocalized, "1 Time.Minutes"},
        {59, OneDataLocalized, "59 Time.Seconds"},
    };
    for (const auto& [time, type, text] : cases) EXPECT_EQ(ParseTime(time, type), text);
}

TEST(TimeUtils, TellsTheOffsetOfStandardTime) {
    const engine::TimeZone former = engine::TimeZone::Local();
    // These are the offsets of standard time, so they hold in any season. Zero has no sign.
    const std::pair<const char*, const char*> zones[] = {{"Europe/Madrid", "+01:00:00"},
                                                         {"America/Sao_Paulo", "-03:00:00"},
                                                         {"Asia/Kolkata", "+05:30:00"},
                                                         {"Etc/UTC", "00:00:00"}};
    for (const auto& [name, offset] : zones) {
        engine::TimeZone::SetLocal(*engine::TimeZone::Find(name));
        EXPECT_EQ(GetUtcOffset(), offset) << name;
    }
    engine::TimeZone::SetLocal(*engine::TimeZone::Find("Europe/Madrid"));
    // Summer time does count here: noon in UTC is 14:00 in Madrid, two hours on, although
    // GetUtcOffset would say one.
    const engine::DateTime summer = GetLocalDateTime(engine::DateTime(2024, 7, 1, 12));
    EXPECT_EQ(summer, engine::DateTime(2024, 7, 1, 14));
    // The result is already local, and converting it again is refused.
    EXPECT_THROW(GetLocalDateTime(summer), engine::EngineException);
    engine::TimeZone::SetLocal(former);
}

TEST(TimeUtils, KnowsTheServersClockWhileTheGameClientLives) {
    engine::Application application({.wallClock = std::make_shared<StandingClock>()});
    // The fraction is dropped: 2.9 seconds add 2000 milliseconds.
    EXPECT_EQ(GetTargetTime(2.9f), 1'700'000'002'123);
    EXPECT_EQ(GetTargetTime(0), CurrentTimeMillis());
    EXPECT_EQ(GetUtcTimeNow(), engine::DateTime(2023, 11, 14, 22, 13, 20, 123));

    // Without a game client a time passes through unchanged and the span is 0.
    EXPECT_EQ(tAdjustedServerTimeMillis(5000), 5000);
    EXPECT_EQ(GetOffsetedTimeSpanInMiliSeconds(5000), 0);
    {
        GameClient gameClient;
        KestrowLib::IGameClient::SetCurrent(&gameClient);
        // The offset is taken off the clock, 123 - 40 = 83, whereas the span below adds it, 5000 +
        // 40.
        EXPECT_EQ(CurrentAdjustedServerTimeMillis(), 1'700'000'000'083);
        EXPECT_EQ(GetOffsetedTimeSpanInMiliSeconds(5000), 5040);
    }
    // Nobody reset the current client, so its end at the brace above must have done so.
    EXPECT_EQ(GetOffsetedTimeSpanInMiliSeconds(5000), 0);
}

TEST(TimeUtils, RefusesTimesThatNoCalendarHas) {
    // 1.5 milliseconds round up to 2.
    EXPECT_EQ(DateTimeFromUnixTimestampSeconds(0.0015), engine::DateTime(1970, 1, 1, 0, 0, 0, 2));
    EXPECT_THROW(DateTimeFromUnixTimestampMilliseconds(INT64_MAX), std::out_of_range);
    EXPECT_THROW(DateTimeFromUnixTimestampSeconds(-1e300), std::out_of_range);
}

}  // namespace
}  // namespace TimeUtils

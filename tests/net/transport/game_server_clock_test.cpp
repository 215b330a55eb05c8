#include "client/servers/net/transport/game_server_clock.h"

#include <gtest/gtest.h>

#include <limits>

#include "client/match/model/model/game_status.h"

namespace KestrowLib {
namespace {

TEST(GameServerClock, CountsPartsOfMilliseconds) {
    GameServerClock clock;
    clock.OnServerTime(1'700'000'000'000, 0, 0);
    for (int frame = 0; frame < 6'000; ++frame) clock.Advance(1 / 60.0f);
    EXPECT_NEAR(double(clock.ServerTime() - 1'700'000'000'000), 100'000, 2);
}

/// Somewhere between question and answer the server has looked at its clock.
TEST(GameServerClock, IsCorrectedByNoMoreThanAnAnswerProves) {
    struct Case {
        std::int64_t asked, received, offset;
    };
    constexpr std::int64_t Time = 1'700'000'000'000;
    GameServerClock clock;
    for (const auto& [asked, received, offset] : {Case{-1'000, 1'000, 0},
                                                  {30'000, 30'100, 30'000},  // this device's clock was set
                                                  {29'000, 90'000, 30'000},  // it slept before the answer was read
                                                  {-60'100, -60'000, -60'000}}) {
        clock.OnServerTime(Time, Time + asked, Time + received);
        EXPECT_EQ(clock.ServerClockOffset(), offset);
    }
}

// The sanitizer stops at a sum that runs over.
TEST(GameServerClock, StandsAnyTimeThatAServerSends) {
    using Limits = std::numeric_limits<std::int64_t>;
    for (const std::int64_t time : {Limits::min(), Limits::max()}) {
        GameServerClock clock;
        clock.OnLoginSent();
        clock.OnLoggedIn(time);
        clock.OnServerTime(time, 0, 1'700'000'000'000);
        clock.Advance(1);
        EXPECT_EQ(clock.AdjustedServerTime() < 0, time < 0);
        EXPECT_FALSE(clock.Dump().empty());
        const auto timer = TandrelRudivirod::Domain::Models::TurnTimer::CreateOrEmpty(
            ServerObject(engine::Table{{"lastTurnTimer", time}, {"timerDuration", 10'000}}));
        EXPECT_EQ(timer.LastTurnTimer + timer.TimerDuration < 0, time < 0);
    }
}

}  // namespace
}  // namespace KestrowLib

#include "client/net/transport/game_server_clock.h"

#include <gtest/gtest.h>

namespace KestrowLib {
namespace {

TEST(GameServerClock, CountsPartsOfMilliseconds) {
    GameServerClock clock;
    clock.OnServerTime(1'700'000'000'000, 0);
    for (int frame = 0; frame < 6'000; ++frame) clock.Advance(1 / 60.0f);
    EXPECT_NEAR(double(clock.ServerTime() - 1'700'000'000'000), 100'000, 2);
}

}  // namespace
}  // namespace KestrowLib

#include "client/features/lobby/doors.h"
#include "client/servers/net/requests/requests.h"
#include "tests/rewards/rewards_game.h"

namespace {

using namespace KestrowLib;

TEST(DailyGiftTest, IsForThoseWhoDoSomethingForIt) {
    RewardsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_TRUE(game.Until([] { return Doors::Current().IsThere("dailyGift"); }));
    const std::int32_t credits = game.Account().credits;
    GameRequests::RequestLobbyAction("social.dailyGift", 10, 3);
    GameRequests::RequestLobbyAction("social.dailyGift", 10, 2);
    EXPECT_TRUE(game.Until([] { return !Doors::Current().IsThere("dailyGift"); })) << "one a day";
    EXPECT_EQ(game.Account().credits, credits + 4);
}

}  // namespace

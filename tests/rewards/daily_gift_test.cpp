#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/lobby/doors.h"
#include "client/servers/connection/device_identification.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/settings/prefs.h"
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
    game.Wait(3);
    game.Sleep(1);
    EXPECT_TRUE(game.Until([] { return Doors::Current().IsThere("dailyGift"); })) << "nobody had to ask";
}

/// Who has no account can't share.
TEST(DailyGiftTest, CallsThoseWhoCanHaveIt) {
    RewardsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_TRUE(game.Until([] { return Doors::Current().IsThere("dailyGift"); }));
    EXPECT_EQ(Doors::Current().Badge("dailyGift"), 0);
    IConnectionStateService::Current().MergeToFacebook({}, {});
    EXPECT_TRUE(game.Until([&] {
        if (!game.player->question.empty()) game.player->Answer(0);
        return Doors::Current().Badge("dailyGift") == 1;
    }));
}

/// Whoever plays as a guest has to link an account first. It may be an old one, with a gift of its own, or without.
TEST(DailyGiftTest, GoesOnWithTheAccountThatIsLinkedForIt) {
    for (const bool hasHadIt : {false, true}) {
        SCOPED_TRACE(hasHadIt);
        RewardsGame game;
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        auto& players = game.backend.Players();
        sandbox::PlayerRecord& known =
            players.Find("facebook:" + test_support::StartedGame::Get<IDeviceIdentification>().PublicTag());
        const std::int64_t today = game.server.Options().UnixTime() / 86'400'000;
        if (hasHadIt) known.more.Set("rewardActions", engine::Table{{"social.dailyGift", today}});
        const std::int64_t before = players.AccountOf(known).coins;
        ASSERT_TRUE(game.Until([] { return Doors::Current().Open("dailyGift"); }));
        const auto agree = [&] {
            ASSERT_TRUE(game.Until([&] { return !game.player->question.empty(); }));
            game.player->Answer(0);
        };
        ASSERT_TRUE(game.Press("Choice1") && game.Press("ButtonFacebook"));
        game.server.Network().faults.delay = [](const auto&, const std::string& answer) {
            return std::optional(std::chrono::milliseconds(answer == "lobby.haveRewardAction" ? 3'000 : 0));
        };
        agree();
        ASSERT_TRUE(game.Until([&] { return &game.Account() == &players.AccountOf(known); }));
        game.Wait(1);
        EXPECT_TRUE(game.Tap("Choice1"));
        game.Wait(1);
        EXPECT_EQ(game.player->question, "") << "nobody knows yet what there is for the story";
        game.Wait(2);
        EXPECT_EQ(IPopups::Current().IsOpen("PopupDailyGift"), !hasHadIt);
        if (hasHadIt) continue;
        ASSERT_TRUE(game.Press("Choice1"));
        agree();
        EXPECT_TRUE(game.Until([&] { return game.Account().coins == before + 120; }));
    }
}

TEST(DailyGiftTest, IsForThePlayerToWhomItWasOffered) {
    RewardsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_TRUE(game.Until([] { return Doors::Current().IsThere("dailyGift"); }));
    IConnectionStateService::Current().FullDisconnect(false);
    ASSERT_TRUE(game.Until([&] { return game.IsIn("LoginScene"); }));
    EXPECT_FALSE(Doors::Current().IsThere("dailyGift"));
}

TEST(DailyGiftTest, MayBeAThing) {
    using engine::GameServerObject;
    RewardsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    const GameServerObject hat{{"id", std::int32_t(9)}, {"title", "A hat"}, {"storeGraphic", "items/hat"}};
    const GameServerObject gift{{"id", std::int32_t(2)}, {"t", std::int32_t(4)}, {"de", "lobby.item"}, {"item", hat}};
    game.server.Tell(game.Account(), "lobby.haveRewardAction",
                     {{"d", "social.dailyGift"}, {"benefits", engine::GameServerArray::Of(gift)}});
    game.Wait(1);
    ASSERT_TRUE(Doors::Current().Open("dailyGift"));
    EXPECT_TRUE(game.Until([&] { return game.TextOf("Choice1/Amount") == "A hat"; }));
}

TEST(DailyGiftTest, IsRememberedWhereItWasForTheFirstLink) {
    using engine::GameServerObject;
    RewardsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    for (const std::int32_t id : {2, 3}) {
        const GameServerObject gift{{"id", id}, {"t", std::int32_t(0)}, {"de", "lobby.coins"}, {"v", std::int64_t(5)}};
        game.server.Tell(game.Account(), "lobby.haveRewardAction",
                         {{"d", "social.dailyGift"}, {"required", 0}, {"benefits", engine::GameServerArray::Of(gift)}});
        game.Wait(1);
        ASSERT_TRUE(Doors::Current().Open("dailyGift"));
        ASSERT_TRUE(game.Press("Choice1"));
        IPopups::Current().Close("PopupDailyGift");
        game.Wait(1);
    }
    EXPECT_EQ(Prefs::Get("dailyGift.facebook", std::int32_t(0)), 2);
}

}  // namespace

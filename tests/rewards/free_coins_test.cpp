#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_popups.h"
#include "client/servers/net/requests/requests.h"
#include "tests/rewards/rewards_game.h"

namespace {

using namespace KestrowLib;
using engine::GameServerArray;
using engine::GameServerObject;

TEST(FreeCoinsTest, OfferToShareAsLongAsThatPaysCoins) {
    RewardsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.server.Add("lobby.haveRewardAction", [](auto&, auto&) { return std::nullopt; });
    IPopups::Current().Open({.popup = "PopupFreeCoins", .unique = true});
    game.Wait(1);
    const auto answer = [&](const char* action, const char* reward) {
        GameServerObject params{{"d", action}};
        if (reward)
            params.Put("benefits", GameServerArray::Of(GameServerObject{{"t", 2}, {"de", reward}, {"int", 60}}));
        game.server.Tell(game.Account(), "lobby.haveRewardAction", params);
        game.Wait(0.5);
        return game.app->Scenes().FindObject("ButtonShare") != nullptr;
    };
    EXPECT_FALSE(answer("social.share", "lobby.credits"));
    EXPECT_FALSE(answer("social.dailyGift", "lobby.coins"));
    EXPECT_TRUE(answer("social.share", "lobby.coins"));
    EXPECT_TRUE(answer("social.share", "lobby.credits")) << "says nothing about coins";
    EXPECT_FALSE(answer("social.share", nullptr));
}

/// Also two at once, and one whose reward can be had as often as one likes.
TEST(FreeCoinsTest, TellEachDeedOnce) {
    RewardsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    std::vector<std::string> told;
    game.server.Add("lobby.action", [&](auto&, const GameServerObject& deed) {
        told.push_back(*deed.Find<std::string>("d"));
        return std::nullopt;
    });
    GameRequests::RequestLobbyAction("inviteAllFriendsDirectPrize", 3);
    GameRequests::RequestLobbyAction("social.share", 1);
    game.Wait(10);
    EXPECT_THAT(told, testing::UnorderedElementsAre("social.invite", "inviteAllFriendsDirectPrize", "social.share"));
}

/// By then the server has given the player up, and the game hasn't noticed.
TEST(FreeCoinsTest, ComeAlsoWhenSharingTakesHalfAMinuteInAnotherProgram) {
    RewardsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    const std::int64_t coins = game.Account().coins;
    game.app->Pause(true);
    game.PassTime(45);
    game.app->Pause(false);
    GameRequests::RequestLobbyAction("social.share", 1);
    ASSERT_TRUE(game.ComesBack());
    EXPECT_TRUE(game.Until([&] { return game.Account().coins == coins + 60; }, 20));
}

}  // namespace

#include "client/base/core/neighbours/i_popups.h"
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

}  // namespace

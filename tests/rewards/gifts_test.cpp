#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/game_client/game_client.h"
#include "client/features/rewards/gifts/gift_manager.h"
#include "client/features/rewards/gifts/promised_presents.h"
#include "client/screens/legacy_ui/node/node.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "tests/rewards/rewards_game.h"
#include "tests/support/read_toasts.h"

namespace {

using namespace KestrowLib;
using engine::Table;
using sandbox::CallMishap;

class GiftsGame : public RewardsGame {
public:
    void Give(Table gift = {}) { backend.Gifts().Give(Record(), std::move(gift)); }
    /// The backend stumbles, and the present comes by itself later.
    void PromisePresent() {
        backend.Faults().Set("*/promo/*", {.kind = CallMishap::Kind::Refused, .status = 500}, 1);
        PromisedPresents::Current().Give("welcome");
        Wait(1);
    }
    int Waiting() { return server.Options().waitingGifts(Account()); }

    bool IsShown() { return Get<IShowGiftService>().IsPopUpOpen(); }
    /// "Coins 500" of the next one.
    std::string Next(double seconds = 10) {
        if (!Until([this] { return IsShown(); }, seconds)) return {};
        Run(0.5);
        return TextOf("Card/Name") + " " + TextOf("Card/Amount");
    }
    bool Take() {
        return Tap("Collect") && Until([this] { return !IsShown(); }, 5);
    }
};

TEST(GiftsTest, ComeOneAfterTheOtherAndArePaidOnce) {
    GiftsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    const std::int64_t coins = game.Account().coins;
    game.Give();
    game.Give({{"description", "lobby.credits"}, {"value", 7}, {"aggregation", 2}});
    EXPECT_EQ(game.Next(), "Coins 500");
    EXPECT_EQ(game.Account().coins, coins) << "it is the player's once it is taken";
    ASSERT_TRUE(game.Tap("Collect"));
    game.Tap("Collect");
    game.Give();  // while the second one waits
    EXPECT_TRUE(game.Until([&] { return !game.IsShown(); }));
    EXPECT_EQ(game.Next(), "Credits 14");
    EXPECT_TRUE(game.Take());
    EXPECT_EQ(game.Next(), "Coins 500");
    EXPECT_TRUE(game.Take());
    game.server.TellNumbers(game.Account());
    EXPECT_EQ(game.Next(5), "") << "nothing comes twice";
    EXPECT_EQ(game.Account().coins, coins + 1000);
    EXPECT_EQ(game.Waiting(), 0);
}

TEST(GiftsTest, SayFromWhichFriendTheyAre) {
    GiftsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Give({{"reason", "give.friend.gift"}, {"sender", Table{{"nickname", "Bruna"}}}});
    EXPECT_EQ(game.Next(), "Coins 500");
    EXPECT_EQ(game.TextOf("View/Title"), "Bruna has a present for you!");
    const auto* const title = game.app->Scenes().FindObject("View/Title")->Get<engine::TextRenderer>();
    EXPECT_FALSE(title->Style().richText) << "whatever signs are in the name";
}

/// Whatever goes wrong, the present comes again until the player has it.
TEST(GiftsTest, AreNeitherLostNorDoubledByABadConnection) {
    const std::pair<const char*, CallMishap> mishaps[] = {
        {"/web/game/gift/*list/", {.kind = CallMishap::Kind::Refused, .status = 500}},
        {"/web/game/gift/*list/", {.kind = CallMishap::Kind::Cut, .bytes = 10}},
        {"/web/game/gift/*collect/", {.kind = CallMishap::Kind::Refused, .status = 500}},
        {"/web/game/gift/*collect/", {.kind = CallMishap::Kind::Dropped}},  // it has been paid
    };
    for (const auto& [path, mishap] : mishaps) {
        GiftsGame game;
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        game.Wait(2);
        const std::int64_t coins = game.Account().coins;
        game.backend.Faults().Set(path, mishap, 1);
        game.Give();
        for (int i = 0; i < 2; ++i) {
            if (!game.Next(5).empty()) {
                ASSERT_TRUE(game.Take());
            }
            game.Wait(DefaultGiftManager::SECONDS_BETWEEN_CHECKS);
            game.server.TellNumbers(game.Account());
        }
        EXPECT_EQ(game.Account().coins, coins + 500) << path << int(mishap.kind);
        EXPECT_EQ(game.Waiting(), 0);
    }
}

/// Nobody hears that a present comes again which is theirs already.
TEST(GiftsTest, AreToldTrulyWhenTheAnswerGetsLost) {
    GiftsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    test_support::ReadToasts toasts;
    const auto take = [&](const CallMishap& mishap) {
        toasts.said.clear();
        game.backend.Faults().Set("/web/game/gift/*collect/", mishap, 1);
        game.Give();
        EXPECT_EQ(game.Next(), "Coins 500");
        EXPECT_TRUE(game.Take());
        game.Wait(1);
        return toasts.said;
    };
    EXPECT_EQ(take({.kind = CallMishap::Kind::Dropped}), "");
    EXPECT_EQ(game.Waiting(), 0);
    EXPECT_EQ(take({.kind = CallMishap::Kind::Refused, .status = 500}),
              ILocales::Current().Get("CollectGiftPopup.FailedMessage"));
    EXPECT_EQ(game.Waiting(), 1);
}

TEST(GiftsTest, WaitUntilThePlayerIsFree) {
    GiftsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.SitDown();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("GameScene"); }, 20));
    game.Give();
    EXPECT_EQ(game.Next(5), "");
    GameClient::Get()->RequestExitRoom(true);
    EXPECT_EQ(game.Next(20), "Coins 500");
}

/// While it is asked for again, somebody else logs in.
TEST(GiftsTest, ArePromisedToOnePlayer) {
    GiftsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.PromisePresent();
    ASSERT_EQ(game.backend.Faults().Requests("*/promo/*"), 1);
    IConnectionStateService::Current().FullDisconnect(false);
    ASSERT_TRUE(game.Until([&] { return game.IsIn("LoginScene"); }));
    game.Wait(0.5);
    ASSERT_TRUE(game.Tap("Guest"));
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(60);
    EXPECT_EQ(game.backend.Faults().Requests("*/promo/*"), 1);
}

/// Who has read that it comes by itself doesn't wait for nothing.
TEST(GiftsTest, AreToldOfAlsoWhenTheyAreRefusedLater) {
    GiftsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.PromisePresent();
    EXPECT_FALSE(Node::IsPopupOpen<PopupSystem>());
    game.backend.Faults().Set("*/promo/*", {.kind = CallMishap::Kind::Refused, .status = 404}, 1);
    game.Wait(20);
    EXPECT_TRUE(Node::IsPopupOpen<PopupSystem>());
}

/// As over a line that breaks at that moment.
TEST(GiftsTest, CanBeTakenAlsoWhenNobodySaysWhatIsInThem) {
    GiftsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    const auto inside = std::make_shared<Kestrow::SDK::ApiRest::Common::Models::Item>();
    inside->Id = 3;
    const auto benefit = std::make_shared<Kestrow::SDK::ApiRest::Common::Models::Benefit>();
    benefit->Type = "ITEM";
    benefit->Item = inside;
    game.backend.Faults().Set("/web/items/*", {.kind = CallMishap::Kind::Refused, .status = 500});
    game.Get<IShowGiftService>().ShowGift(benefit, std::string(), engine::Delegate<void()>());
    EXPECT_EQ(game.Next(), " ");
    EXPECT_TRUE(game.Take());
    EXPECT_THAT(game.app.errors, testing::Not(testing::Contains(testing::HasSubstr("nobody awaited"))));
}

TEST(GiftsTest, ShowWhateverIsInThem) {
    const std::pair<Table, const char*> gifts[] = {
        {{{"description", "mc-pets.energy.infinite"}, {"value", 60}}, "Energy Unlimited"},
        {{{"description", "lobby.coins"}, {"type", "INTEGER"}, {"value", "many"}}, "Coins 0"},
        {{{"description", "lobby.item"}, {"type", "ITEM"}, {"value", 42}}, "Mint "},
        {{{"description", "lobby.item"}, {"type", "ITEM"}, {"value", 1004}, {"aggregation", 3}}, "Spring ×3"},
        {{{"description", "unheard of"}}, " "},
        {{{"benefit", Table{{"type", "INTEGER"}, {"description", "lobby.coins"}, {"value", 500}}}, {"aggregation", 3}},
         "Coins 1,500"},
    };
    GiftsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    for (const auto& [gift, look] : gifts) {
        game.Give(gift);
        EXPECT_EQ(game.Next(), look);
        const bool isPart = gift["value"] == engine::Value(1004);
        EXPECT_EQ(game.app->Scenes().FindObject("Card/Ground/Puzzle") != nullptr, isPart) << look;
        ASSERT_TRUE(game.Take());
    }
}

}  // namespace

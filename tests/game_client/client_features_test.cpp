#include <gmock/gmock.h>

#include <thread>

#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/base/core/neighbours/i_deep_linking_service.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/game_client/game_client.h"
#include "client/features/game_client/gift.h"
#include "client/features/game_client/level_up.h"
#include "client/features/game_client/tournament.h"
#include "client/screens/legacy_ui/node/node.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/servers/net/requests/requests.h"
#include "client/shell/travel/traveler.h"
#include "engine/files/preferences.h"
#include "engine/input/touch.h"
#include "engine/ports/opened_links.h"
#include "engine/render/text_renderer.h"
#include "sandbox/community/friends.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using testing::ElementsAre;

TEST(Tournament, GoesOnAfterTheLastRoundThatHasEnded) {
    const auto next = [](std::vector<std::int64_t> ends) {
        GameServerArray rounds;
        for (const std::int64_t end : ends) rounds.Add(GameServerObject{{"end", end}});
        return Tournaments::Tournament::CreateOrEmpty(GameServerObject{{"rounds", rounds}}).NextRound(100);
    };
    EXPECT_EQ(next({}), -1);
    EXPECT_EQ(next({100, 200}), 0) << "a round lasts to its end";
    EXPECT_EQ(next({10, 20, 300}), 2);
    EXPECT_EQ(next({10, 200, 30}), 3) << "the order of the list counts";
}

TEST(LevelUp, ShowsNewBenefitsInTheSameRecords) {
    const auto news = [](std::vector<const char*> benefits) {
        GameServerArray ben;
        for (const char* const benefit : benefits) ben.Add(GameServerObject{{"de", benefit}});
        return GameServerObject{{"ben", ben}};
    };
    auto level = TandrelRudivirod::Domain::Models::Lobby::LevelUp::CreateOrEmpty(news({"lobby.coins", "lobby.item"}));
    ASSERT_EQ(level.Benefits.size(), 2u);
    const auto first = level.Benefits[0];
    level.Refresh(news({"lobby.credits"}));
    ASSERT_EQ(level.Benefits.size(), 1u);
    EXPECT_TRUE(first->IsCredits());
    level.Refresh(GameServerObject());
    EXPECT_TRUE(level.Benefits.empty());
}

TEST(Friend, ComesBeforeThoseWhoCantPlay) {
    const auto friendOf = [](const char* name, bool isOnline, std::optional<bool> isPlaying, std::int64_t points) {
        GameServerObject source{{"id", std::int64_t(1)}, {"nickname", name}, {"online", isOnline}};
        source.Put("p", std::vector<std::int64_t>{points, 7});
        if (isPlaying) source.Put("r", GameServerObject{{"g", *isPlaying}});
        return source;
    };
    Player player;
    int told = 0;
    struct Listener : virtual engine::Tracked {
    } owner;
    player.OnFriendsUpdated.AddListener({owner, [&] { ++told; }});
    player.AddFriends(GameServerArray::Of(friendOf("gone", false, false, 900), friendOf("playing", true, true, 500),
                                          friendOf("elsewhere", true, {}, 500), friendOf("free", true, false, 1),
                                          friendOf("better", true, false, 2)));
    std::vector<std::string> names;
    for (const Friend& each : player.Friends) names.push_back(each.Nickname);
    EXPECT_THAT(names, ElementsAre("better", "free", "playing", "elsewhere", "gone"));
    EXPECT_EQ(player.Friends[0].Level, 7);
    EXPECT_EQ(player.Friends[0].GetDisplayName(), "better") << "nobody has told a real name";
    player.UpdateFriend({.Id = 5, .Nickname = "new"});
    EXPECT_EQ(player.Friends.size(), 6u);
    EXPECT_EQ(told, 2);
}

class ClientFeatures : public testing::Test, public virtual engine::Tracked {
protected:
    void Enter() {
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        ASSERT_TRUE(game.Until([] { return !Traveler::IsTraveling(); }));
        me_ = game.server.People().Find(Client().GetPlayerKestrowId());
    }
    static GameClient& Client() { return *GameClient::Get(); }
    sandbox::Account& Me() { return *me_; }
    void Run(double seconds) { game.Run(seconds); }
    static void OpenLink(const std::string& link) {
        engine::Application::Current().Get<engine::OpenedLinks>().Open(link);
    }

    test_support::StartedGame game;

private:
    sandbox::Account* me_ = nullptr;
};

/// From any thread, and in the order in which they came.
TEST_F(ClientFeatures, TakeCommandsOnlyOfAdministrators) {
    Enter();
    std::vector<int> done;
    const AdminCommands::Listener listener(*this, [&](const AdminCommand& command) { done.push_back(command.Id); });
    AdminCommands& commands = Client().Commands();
    commands.RegisterAdminCommand(AdminCommandType::GameCommand1, listener);
    commands.RegisterAdminCommand(AdminCommandType::GameCommand1, listener);
    const auto send = [&](int id, AdminCommandType type = AdminCommandType::GameCommand1) {
        std::thread([&] { commands.SendAdminCommand({.Type = type, .Id = id}); }).join();
    };
    send(1);
    Run(0.1);
    EXPECT_THAT(done, ElementsAre());
    Me().isAdmin = true;
    Client().Reconnect();
    ASSERT_TRUE(game.Until([] { return Client().IsPlayerAdmin(); }));
    send(2);
    send(3, AdminCommandType::GameCommand2);
    send(4);
    Run(0.1);
    EXPECT_THAT(done, ElementsAre(1, 2, 4));
    commands.UnregisterAdminCommand(AdminCommandType::GameCommand1, listener);
    send(5);
    Run(0.1);
    EXPECT_THAT(done, ElementsAre(1, 2, 4));
}

TEST_F(ClientFeatures, ShowTheirMenuToAdministratorsOnly) {
    Enter();
    Client().Admin().OpenAdminMenu();
    EXPECT_FALSE(Client().Admin().IsAdminMenuEnabled());
    Me().isAdmin = true;
    Client().Reconnect();
    ASSERT_TRUE(game.Until([] { return Client().IsPlayerAdmin(); }));
    Client().Admin().OpenAdminMenu();
    EXPECT_TRUE(Client().Admin().IsAdminMenuEnabled());
    Run(0.1);
    const auto* const info = game.app->Scenes().FindObject("LabelInfo")->Get<engine::TextRenderer>();
    EXPECT_THAT(info->Text(), testing::HasSubstr("Zone: Rudivirod"));
    ASSERT_TRUE(game.Tap("ButtonKillConnection"));
    EXPECT_TRUE(game.Until([this] { return !game.IsConnected(); }));
    ASSERT_TRUE(game.ComesBack() && game.Until([] { return Client().IsPlayerAdmin(); }));
    Run(1);
    EXPECT_FALSE(Client().Admin().IsAdminMenuEnabled()) << "each login closes it";
    Client().Admin().OpenAdminMenu();
    ASSERT_TRUE(game.Tap("ButtonHideShow"));
    const auto area = [this](const char* object) { return *engine::AreaOf(*game.app->Scenes().FindObject(object)); };
    EXPECT_FALSE(area("ButtonHideShow").Overlaps(area("Main/Home"))) << "the tab can be tapped";
    ASSERT_TRUE(game.Tap("ButtonHideShow"));
    ASSERT_TRUE(game.Tap("ButtonClose"));
    EXPECT_FALSE(Client().Admin().EnableAdminMenu());
    EXPECT_EQ(game.app->Get<engine::Preferences>().GetInt("adminmenu.wasopen", -1), 0);
}

TEST_F(ClientFeatures, OpenThePresentOfALinkOnceAndSayWhyThereIsNone) {
    Enter();
    const std::int64_t coins = Me().coins;
    OpenLink("https://game.example/?kwPromo=winter");
    ASSERT_TRUE(game.Until([&] { return Me().coins > coins; })) << "the player needn't do more than open the link";
    Run(2);
    EXPECT_FALSE(IDeepLinkingService::Current().CurrentDeepLink()->Promo);
    EXPECT_FALSE(Node::IsPopupOpen<PopupSystem>());
    const std::int64_t after = Me().coins;
    OpenLink("https://game.example/?kwPromo=winter");
    EXPECT_TRUE(game.Until([] { return Node::IsPopupOpen<PopupSystem>(); })) << "it was opened already";
    EXPECT_EQ(Me().coins, after);
}

/// Scenes look for links again whenever the player's variables come.
TEST_F(ClientFeatures, OpenThePresentOfALinkOnceThoughTheAnswerGetsLost) {
    Enter();
    const std::int64_t coins = Me().coins;
    game.backend.Faults().Set("*/promo/*", {.kind = sandbox::CallMishap::Kind::Dropped}, 1);
    OpenLink("https://game.example/?kwPromo=winter");
    ASSERT_TRUE(game.Until([&] { return Me().coins > coins; }));
    const std::int64_t after = Me().coins;
    for (int i = 0; i < 3; ++i) {
        Run(10);
        Client().RequestUserVariables(Me().id);
    }
    EXPECT_EQ(game.backend.Faults().Requests("*/promo/*"), 2);
    EXPECT_EQ(Me().coins, after);
    EXPECT_FALSE(Node::IsPopupOpen<PopupSystem>()) << "nobody says that it was opened already";
}

/// As when the link brings the game back to the front: the device has closed its lines, and the session goes on.
TEST_F(ClientFeatures, OpenThePresentOfALinkThatCameOnceTheLineWasBroken) {
    Enter();
    const std::int64_t coins = Me().coins;
    game.server.Network().Cut(*game.server.Network().FindUser(Client().MySelf()->name));
    ASSERT_TRUE(game.Until([this] { return !game.IsConnected(); }));
    OpenLink("https://game.example/?kwPromo=winter");
    ASSERT_TRUE(game.ComesBack());
    EXPECT_TRUE(game.Until([&] { return Me().coins > coins; }));
}

TEST_F(ClientFeatures, MakeAFriendOfWhoeverSentALink) {
    Enter();
    ASSERT_TRUE(game.Until([] { return Client().Player().Friends.size() == 2; }));
    EXPECT_EQ(Client().Player().Friends[0].Nickname, "Ada") << "she is online";
    const std::int64_t sender = game.server.People().Add("carla", "secret").id;
    OpenLink("https://game.example/?kwFriendLink=" + game.backend.Friends().Ties().MakeLink(sender));
    EXPECT_TRUE(game.Until([] { return Client().Player().Friends.size() == 3; }));
    EXPECT_FALSE(IDeepLinkingService::Current().CurrentDeepLink()->FriendLink);
    OpenLink("https://game.example/?kwFriendLink=" + game.backend.Friends().Ties().MakeLink(Me().id));
    game.Run(2);
    EXPECT_FALSE(IPopups::Current().IsOpen("PopupError")) << "the player's own is as good for everybody else";
    OpenLink("https://game.example/?kwFriendLink=..");
    EXPECT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupError"); })) << "that was none";
}

TEST_F(ClientFeatures, KeepWhatTheStoreSellsBySorts) {
    Enter();
    GameRequests::RequestPairsGameItem();
    ASSERT_TRUE(game.Until([] { return Client().HasItemsByEquipmentType("lobby.pair.game"); }));
    EXPECT_EQ(Client().ItemsByEquipmentType["lobby.pair.game"][0].CostCoins, 600);
    GameRequests::RequestItemsByEquipmentType("hats", "");
    ASSERT_TRUE(game.Until([] { return Client().ItemsByEquipmentType.contains("hats"); }));
    EXPECT_FALSE(Client().HasItemsByEquipmentType("hats"));
}

TEST_F(ClientFeatures, OfferTheLastPresentAndTellTheServerOfIt) {
    Enter();
    const auto gift = [](std::int64_t id, const char* reason) {
        return Gift::CreateOrNull(GameServerObject{{"id", id}, {"r", reason}, {"m", "For you"}, {"ag", 3}});
    };
    const auto winner = gift(1, "give.bingotournament.winner"), own = gift(2, "GIVE.levelup");
    EXPECT_EQ(own->Reason, Gift::ReasonType::LevelUp);
    EXPECT_THAT(own->GetLocalTitle(), testing::EndsWith(" (x3)"));
    Client().OnGiftsReceived({own, winner});
    Run(1);
    EXPECT_FALSE(Node::IsPopupOpen<PopupSystem>());
    Client().OnGiftsReceived({winner, own});
    ASSERT_TRUE(game.Until([] { return Node::FindPopup<PopupSystem>() != nullptr; }));
    Run(1);
    Button* const accept = Node::FindPopup<PopupSystem>()->GetChildButton("ButtonBuy");
    accept->OnTouched(*accept);
    EXPECT_TRUE(own->IsUsed);
}

}  // namespace
}  // namespace KestrowLib

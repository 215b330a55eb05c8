#include <gmock/gmock.h>

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/i_match_tutorial.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/shell/neighbours/i_friends.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/neighbours/i_purchases.h"
#include "client/shell/neighbours/i_social_stories.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/scenes/scene.h"
#include "tests/support/client_without_screen.h"

namespace KestrowLib {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using testing::ElementsAre;

/// Writes down what a scene makes of the game server's commands.
struct Listeners : IFriends, IPurchases, IToasts, ISocialStories {
    Listeners() {
        IFriends::SetCurrent(this);
        IPurchases::SetCurrent(this);
        IToasts::SetCurrent(this);
        ISocialStories::SetCurrent(this);
        Events::GlobalEventManager::AddListener(
            Events::EventDelegate<Services::InApps::StoreControllerOnPurchaseReceivedEvent>{
                *this, [this](const auto& event) { log.push_back("bought " + event.Payment.GetString("pack")); }});
    }
    using IFriends::AddFriends;
    void AddFriends(const GameServerArray& friends) override {
        log.push_back("friends " + std::to_string(friends.Size()));
    }
    void RequestFriendInfo(std::int64_t account, bool online) override {
        log.push_back((online ? "online " : "offline ") + std::to_string(account));
    }
    void AnnounceFriend(const FriendExtract& friendly) override { log.push_back("here is " + friendly.RealName); }
    void AddAchievement(const GameServerObject&) override { log.push_back("achievement"); }
    void PostOpenGraphStory(const std::string& action, const engine::Table& story, float) override {
        log.push_back(action + " " + *story["title"].If<std::string>());
    }
    std::vector<std::string> log;
};

class HearingScene : public Core::ScenesLogic::Scene {
public:
    static void Describe(engine::ClassBuilder<HearingScene>& type) { type.Base<Scene>(); }
    SceneType GetSceneType() const override { return SceneType::Lobby; }
    void RefreshStore(const GameServerObject&) override { log.push_back("store"); }
    void OpenUserProfile(const GameServerObject& profile) override {
        log.push_back("profile " + std::to_string(profile.GetInt("id")));
    }
    std::vector<std::string> log;
};

class CommonCommands : public testing::Test, public virtual engine::Tracked {
protected:
    CommonCommands() : client({}, {&Subsystems::Settings, &Subsystems::Match, &Subsystems::Shell}) {
        RegisterTypes();
        engine::TypeRegistry::Instance().Add<HearingScene>();
        client.app.AddAsset("scenes/Lobby.json",
                            R"({"objects": [{"name": "Scene", "components": [{"class": "HearingScene"}]}]})");
        IOC::ActiveContainer::Inject<IConnectionDataProvider>(std::make_shared<test_support::FixedConnectionData>());
        client.LogIn();
        client.app->Scenes().LoadNow("Lobby");
        client.Run(0.1);
        scene = client.app->Scenes().Active().Find("Scene")->Get<HearingScene>();
        scene->log.clear();
        heard.log.clear();
    }
    ~CommonCommands() override { client.app->Scenes().Clear(); }

    std::vector<std::string> After(const std::string& command, const GameServerObject& params) {
        heard.log.clear();
        scene->log.clear();
        client.server.Network().Send(*client.server.Network().FindUser(client.player->MySelf()->name), command, params);
        client.Run(0.1);
        std::vector<std::string> all = heard.log;
        all.insert(all.end(), scene->log.begin(), scene->log.end());
        return all;
    }

    test_support::ClientWithoutScreen client;
    Listeners heard;
    HearingScene* scene = nullptr;
};

TEST_F(CommonCommands, ReachWhoeverTheyConcern) {
    const GameServerObject payment{{"pack", "coins"}};
    const struct {
        const char* command;
        GameServerObject params;
        std::vector<std::string> expected;
    } cases[] = {
        {"lobby.listfriends", {{"f", GameServerArray::Of(GameServerObject{{"id", 1}})}}, {"friends 1"}},
        {"friend.online", {{"idUser", std::int64_t(7)}}, {"online 7"}},
        {"friend.offline", {{"idUser", std::int64_t(7)}}, {"offline 7"}},
        {"friend.offline", {}, {}},
        {"currency.packs", {{"cp", GameServerArray()}}, {"store"}},
        {"currency.packs", {{"cp", GameServerArray()}, {"zone", "popup"}}, {}},
        {"lobby.achievement", {{"id", 1}}, {"achievement"}},
        {"store.inventory", {}, {}},
        {"lobby.profile", {{"id", 9}}, {"profile 9"}},
        {"lobby.og",
         {{"method", "POST"}, {"action", "win"}, {"params", std::vector<std::string>{"title", "A win", "odd"}}},
         {"win A win"}},
        {"lobby.og", {{"method", "GET"}, {"action", "win"}, {"params", std::vector<std::string>{}}}, {}},
        {"currency.userPayments", {{"payments", GameServerArray::Of(payment, payment)}}, {"bought coins"}},
        {"currency.userPayments", {{"payments", GameServerArray::Of(GameServerObject())}}, {}},
        {"LOGIN_PENDING_PAYMENTS",
         {{"pendingPayments", GameServerArray::Of(payment, 3, payment)}},
         {"bought coins", "bought coins"}},
    };
    for (const auto& [command, params, expected] : cases)
        EXPECT_EQ(After(command, params), expected) << command << params.Dump();
    EXPECT_TRUE(client.app.errors.empty()) << client.app.errors.front();
}

TEST_F(CommonCommands, KeepThePlayersGamesWithoutShowingTheProfile) {
    EXPECT_TRUE(After("lobby.profile", {{"zone", "cacheInfo"}, {"g", std::vector<std::int32_t>{12, 5}}}).empty());
    EXPECT_EQ(scene->BaseScene().GamesPlayed, 12);
    EXPECT_EQ(scene->BaseScene().GamesWon, 5);
}

TEST_F(CommonCommands, AskOneAfterTheOtherWhoShowsALoss) {
    std::vector<std::string> asked;
    for (const char* name : {"first", "second", "third"})
        scene->OnReceivedDeleteCurrencyCallback.push_back(
            {*this, [&asked, name](const std::string& reason, std::int64_t amount) {
                 asked.push_back(name + (" " + reason) + std::to_string(amount));
                 return asked.size() == 2;
             }});
    After("lobby.deleteCurrency", {{"valid", true}, {"reason", "tip"}, {"amount", std::int64_t(5)}});
    EXPECT_THAT(asked, ElementsAre("first tip5", "second tip5"));
    After("lobby.deleteCurrency", {{"valid", false}, {"reason", "tip"}});
    EXPECT_EQ(asked.size(), 2u);
}

TEST_F(CommonCommands, OpenTheWheelOfATicketButNotInFrontOfTheTutorial) {
    struct Popups : IPopups {
        bool Open(const PopupWish& wish) override { return wishes.push_back(wish), true; }
        std::vector<PopupWish> wishes;
    } popups;
    IPopups::SetCurrent(&popups);
    struct Tutorial : TandrelRudivirod::Domain::IMatchTutorial {
        bool IsStepShown() const override { return isShown; }
        bool isShown = true;
    } tutorial;
    Tutorial::SetCurrent(&tutorial);
    const engine::Table ticket{{"id", 3}, {"item", engine::Table{{"id", 62}}}};
    const engine::Table summary{{"playerInventory", engine::ValueList{ticket}}};
    scene->OpenAdRouletteByConfig({{"id", 1}}, summary);
    EXPECT_TRUE(popups.wishes.empty());
    tutorial.isShown = false;
    scene->OpenAdRouletteByConfig({{"id", 1}}, {});
    EXPECT_TRUE(popups.wishes.empty()) << "without a ticket";
    scene->OpenAdRouletteByConfig({{"id", 1}}, summary);
    ASSERT_EQ(popups.wishes.size(), 1u);
    EXPECT_EQ(popups.wishes.front().data["ticket"], engine::Value(ticket));
    EXPECT_EQ(popups.wishes.front().data["item"], ticket["item"]);
}

/// A friend counts as elsewhere only once, and the player is no friend of theirs.
TEST_F(CommonCommands, TellOfFriendsInOtherGames) {
    auto& base = scene->BaseScene();
    const FriendExtract bob{.Id = 5, .RealName = "Bob", .VideoGame = 99, .IsOnline = true};
    const FriendExtract self{
        .Id = client.player->GetPlayerKestrowId(), .Nickname = "Me", .VideoGame = 99, .IsOnline = true};
    base.OnReceivedNewFriend(bob);
    base.OnReceivedNewFriend(bob);
    base.OnReceivedNewFriend(self);
    EXPECT_THAT(heard.log, ElementsAre("here is Bob"));
    EXPECT_THAT(heard.FriendsConnected, ElementsAre(5));
    base.OnFriendOffline(bob);
    EXPECT_TRUE(heard.FriendsConnected.empty());
}

}  // namespace
}  // namespace KestrowLib

#include <gtest/gtest.h>

#include <future>

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/features/online/analytics/kestrow_analytics.h"
#include "client/features/online/cloud/cloud_library.h"
#include "client/features/online/push/push_messaging.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/native/desk_plugin.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/server/analytics_server_settings.h"
#include "sandbox/backend/orders.h"
#include "sandbox/campaigns/promotions.h"
#include "tests/support/console_capture.h"
#include "tests/support/started_game.h"

namespace Kestrow::SDK::Services::OnlineSystem {
namespace {

using engine::Table;
using engine::Task;
using KestrowLib::IOC::ActiveContainer;
using test_support::StartedGame;

/// Answers when the test lets it.
struct SteeredCloud : Cloud::ICloudLibrary {
    Task<bool> CheckDependencies() override { return isSilent ? silence.Task() : Task<bool>::Done(true); }
    Task<> RequestPermission() override { return Task<>::Done(); }
    Task<> Subscribe(const std::string& topic) override { return Call("+" + topic); }
    Task<> UnSubscribe(const std::string& topic) override { return Call("-" + topic); }
    Task<> Call(std::string call) {
        co_await gate.Task();
        if (call == refused) throw engine::EngineException("The service is away");
        topics.push_back(call);
    }
    void EnableCollection() override {}
    void SetUserId(const std::string& id) override { userId = id; }
    void SetCrashReportData(const std::string& key, const std::string& value) override { crashData.Set(key, value); }
    void LogEvent(const std::string& name, const Table& parameters) override { events[name] = parameters; }
    Task<std::string> GetInstanceId() override { return Task<std::string>::Done(std::string("instance")); }

    bool isSilent = false;
    engine::CompletionSource<bool> silence;
    engine::CompletionSource<> gate;
    std::vector<std::string> topics;
    std::string refused;
    std::string userId;
    Table crashData;
    std::map<std::string, Table> events;
};

/// Was started by the tap on a notification.
struct Phone : KestrowPlugin::DeskPlugin {
    engine::Value Call(std::string_view javaClass, std::string_view method,
                       const engine::ValueList& arguments) override {
        return method == "GetPendingPush" ? std::exchange(opened, {}) : DeskPlugin::Call(javaClass, method, arguments);
    }
    std::string opened;
};

struct Inbox : IInbox {
    Inbox() { SetCurrent(this); }
    void AddInboxMessage(std::shared_ptr<OnlineSystemPushMessageHandle> message) override {
        titles.push_back(message->Title);
    }
    std::vector<std::string> titles;
};

struct OnlineTest : testing::Test {
    OnlineTest() {
        const auto usual = test_support::StandIns::inject;
        test_support::StandIns::inject = [this, usual] {
            usual();
            ActiveContainer::Inject<Cloud::ICloudLibrary>(cloud);
        };
        KestrowPlugin::NativePort::SetCurrent(phone);
    }
    ~OnlineTest() override { KestrowPlugin::NativePort::SetCurrent(nullptr); }
    std::int64_t Player() { return KestrowLib::IGameClient::Current().GetPlayerKestrowId(); }
    std::int64_t Coins() { return game.server.People().Find(Player())->coins; }
    void Receive(const Table& data, bool isOpened, const char* id = "id") {
        cloud->OnMessageReceived.InvokeSafe({id, data, isOpened});
    }
    void Wait() { game.Run(0.5); }

    StartedGame game;
    Inbox inbox;
    std::shared_ptr<SteeredCloud> cloud = std::make_shared<SteeredCloud>();
    std::shared_ptr<Phone> phone = std::make_shared<Phone>();
};

TEST_F(OnlineTest, StartsWithoutALibraryThatDoesNotAnswer) {
    cloud->isSilent = true;
    game.Start();
    EXPECT_FALSE(game.Until([this] { return game.IsIn("EntryScene"); }, 3));
    EXPECT_TRUE(game.Until([this] { return game.IsIn("LobbyScene"); }));
    EXPECT_TRUE(cloud->events.empty());
}

/// The topics of a slow start are dealt with in the order in which they were wanted, so the login has the last word.
TEST_F(OnlineTest, FollowsTheTopicsOfThePlayer) {
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    EXPECT_TRUE(cloud->topics.empty());
    cloud->gate.Complete();
    ASSERT_TRUE(game.Until([this] { return cloud->topics.size() == 6; }));
    const auto language = cloud->topics[2], hour = cloud->topics[3];
    EXPECT_EQ(cloud->topics,
              (std::vector<std::string>{"-LoggedIn", "+NotLoggedIn", language, hour, "-NotLoggedIn", "+LoggedIn"}));
    EXPECT_EQ(language.substr(0, 6), "+Lang.");
    const std::int64_t hourThere = (game.app.wallClock->now / 3'600'000 + 1) % 24;
    EXPECT_EQ(hour, "+Lang." + std::to_string(hourThere));
    EXPECT_FALSE(cloud->userId.empty());
    EXPECT_EQ(cloud->events.at("app_init")["device_id"], engine::Value(cloud->userId));
    EXPECT_EQ(cloud->crashData["device_id"], engine::Value(cloud->userId));
    EXPECT_EQ(cloud->events.at("idfa_track_show")["ZONE"], engine::Value("DeviceIdentification"));
}

/// Else the notifications of a former language would come for good.
TEST_F(OnlineTest, LeavesATopicUntilTheServiceAgrees) {
    KestrowLib::Prefs::Set("kw.cloud.lastlang", "Latin");
    cloud->gate.Complete();
    for (const std::string refused : {"-Lang.Latin", ""}) {
        cloud->refused = refused;
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        game.Run(1);
        EXPECT_EQ(std::ranges::count(cloud->topics, "-Lang.Latin"), refused.empty());
        KestrowLib::Prefs::Save(true);
        game.Kill();
    }
    EXPECT_NE(KestrowLib::Prefs::Get("kw.cloud.lastlang", ""), "Latin");
}

/// Also when a player whose session is long over logs out, and the way to the login begins anew.
TEST_F(OnlineTest, MeasuresOneStart) {
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_EQ(cloud->events.erase("app_init"), 1u);
    game.app.wallClock->now += 86'400'000;
    KestrowLib::ConnectionHelpers::ForceDisconnect(false);
    ASSERT_TRUE(game.Until([this] { return game.IsIn("LoginScene"); }));
    game.Run(2);
    EXPECT_FALSE(cloud->events.contains("app_init"));
}

TEST_F(OnlineTest, TellsTheBackendWhereThePlayerIsReached) {
    const auto registrations = [this] {
        return std::count_if(game.backend.Calls().begin(), game.backend.Calls().end(), [](const auto& call) {
            return call.path.ends_with("/token") && call.path.find("fcm") != std::string::npos;
        });
    };
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    Wait();
    EXPECT_EQ(registrations(), 0);
    for (const char* token : {"first", "second"}) {
        cloud->OnTokenReceived.InvokeSafe(token);
        Wait();
    }
    EXPECT_EQ(registrations(), 2);
}

TEST_F(OnlineTest, OpensTheGiftOfANotificationOnce) {
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    const std::int64_t before = Coins();
    const Table gift{{"idUser", std::to_string(Player())}, {"kwPromo", "winter"}, {"title", "Gift"}};
    Receive(gift, true);
    ASSERT_TRUE(game.Until([&] { return Coins() > before; }));
    const std::int64_t after = Coins();
    Receive(gift, true);
    Receive(gift, true, "another");
    Wait();
    EXPECT_EQ(Coins(), after);
    EXPECT_EQ(inbox.titles, std::vector<std::string>{"Gift"});  // what didn't open is kept
}

/// The backend is slow, and the player may log out meanwhile.
TEST_F(OnlineTest, ShowsTheCampaignOfAMessageToNobodyElse) {
    struct Campaigns : KestrowLib::ICampaigns {
        Campaigns() { SetCurrent(this); }
        void KnockDecisionPoint(const std::string& name, const Table&, engine::Delegate<void(bool)> done) override {
            hasShown |= name == "PUSH";
            done(true);
        }
        bool hasShown = false;
    } campaigns;
    game.Start();
    for (const bool logsOut : {false, true}) {
        ASSERT_TRUE(game.ComesToLobby());
        game.backend.Faults().Set("*/promo/*", {.delay = std::chrono::seconds(6)}, 1);
        campaigns.hasShown = false;
        Receive({{"idUser", Player()}, {"kwPromo", logsOut ? "spring" : "autumn"}, {"campaignData", "{}"}}, true);
        Wait();
        if (logsOut) KestrowLib::ConnectionHelpers::ForceDisconnect(false);
        game.Run(8);
        EXPECT_EQ(campaigns.hasShown, !logsOut);
    }
}

TEST_F(OnlineTest, BringsEachMessageWhereItBelongs) {
    const auto message = [](std::int64_t player, const char* title, const char* showsOnOpen, const char* expires) {
        return Table{{"idUser", player}, {"title", title}, {"showOnOpen", showsOnOpen}, {"expiresUTC", expires}};
    };
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    const std::int64_t me = Player();
    Receive(message(me, "mine", "true", ""), false);
    Receive(message(me + 1, "somebody else's", "true", ""), false);
    Receive(message(0, "nobody's", "true", ""), false);
    Receive(message(me, "silent", "false", ""), false);
    Receive(message(me, "late", "true", "2001-01-01T00:00:00Z"), false);
    Wait();
    EXPECT_EQ(inbox.titles, std::vector<std::string>{"mine"});
}

TEST_F(OnlineTest, CountsMessagesThatComeBeforeTheLogin) {
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    Wait();  // what the lobby asks for at first is refused after a log-out
    KestrowLib::ConnectionHelpers::ForceDisconnect(false);
    ASSERT_TRUE(game.Until([this] { return game.IsIn("LoginScene"); }));
    Receive({{"idUser", "0"}}, false);
    Wait();
    EXPECT_TRUE(game.backend.Calls().back().path.ends_with("/stat/IGNORED"));
    EXPECT_TRUE(game.app.errors.empty());
}

/// By the program's own stand-in for the cloud: what somebody sends from the sandbox's command line.
TEST(PushMessages, ComeFromTheSandboxToTheirPlayerOnly) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    const std::int64_t player = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
    const auto coins = [&] { return game.server.People().Find(player)->coins; };
    const auto send = [&](std::int64_t addressee, const char* gift) {
        const std::string url = game.backend.Url("");
        const int port = std::atoi(url.substr(url.rfind(':') + 1).c_str());
        Table data{{"kwPromo", gift}};
        if (addressee != player) data.Set("idUser", std::to_string(addressee));
        auto sent = std::async(std::launch::async,
                               [=] { return sandbox::SendOrder(port, "open", std::to_string(player), data); });
        game.Until([&] { return sent.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
        EXPECT_EQ(sent.get(), "");
        game.Run(0.5);
    };
    const std::int64_t before = coins();
    send(player + 1, "somebody's");
    EXPECT_EQ(coins(), before);
    send(player, "mine");
    EXPECT_EQ(coins(), before + sandbox::Promotions::UsualCoins);
}

/// The notification that started the game waits for the lobby.
TEST_F(OnlineTest, ActsOnTheNotificationThatStartedTheGame) {
    sandbox::PlayerRecord& guest = game.backend.Players().Find("guest of the test");
    phone->opened = R"({"google.ttl": 60, "kwPromo": "spring", "idUser": )" + std::to_string(guest.account) + "}";
    const std::int64_t before = game.server.People().Find(guest.account)->coins;
    game.Start();
    ASSERT_TRUE(game.Until([&] { return game.server.People().Find(guest.account)->coins > before; }, 20));
    EXPECT_TRUE(game.IsIn("LobbyScene"));
    const auto& calls = game.backend.Calls();
    const auto count = std::ranges::find_if(calls, [](const auto& call) { return call.path.ends_with("/stat/CTA"); });
    ASSERT_NE(count, calls.end());
    EXPECT_NE(count->body.find(R"("google.ttl":"60")"), std::string::npos) << count->body;
}

/// What other parts of the game want done once there is a place for it.
struct Action : KestrowLib::IOnlineSystemAction {
    Action(std::string name, std::string& log) : name(std::move(name)), log(log) {}
    bool IsReady() override { return isReady; }
    bool CanProcess() override { return canProcess; }
    void Process() override {
        log += name;
        if (onProcess) onProcess();
    }
    void Ignore() override { log += "-" + name; }

    std::string name;
    std::string& log;
    bool isReady = true, canProcess = true;
    std::function<void()> onProcess;
};

TEST_F(OnlineTest, HandlesTheOldestFirstAndIsStoppedByNobody) {
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    auto& service = StartedGame::Get<KestrowLib::IOnlineSystemService>();
    std::string log;
    std::vector<std::shared_ptr<Action>> actions;
    for (const char* name : {"a", "b", "c", "d"}) actions.push_back(std::make_shared<Action>(name, log));
    actions[0]->isReady = false;
    actions[1]->onProcess = [&] {
        service.QueueAction(std::make_shared<Action>("e", log));
        throw std::runtime_error("broken");
    };
    actions[2]->canProcess = false;
    for (const auto& action : actions) service.QueueAction(action);
    Wait();
    EXPECT_EQ(log, "b-cde");
    actions[0]->isReady = true;
    Wait();
    EXPECT_EQ(log, "b-cdea");
}

struct Listener : Analytics::IAnalyticProvider {
    void RegisterUIEvent(const Analytics::UIAnalyticsEvent& event) override {
        if (fails) throw std::runtime_error("no line");
        events.push_back(event);
    }
    bool fails = false;
    std::vector<Analytics::UIAnalyticsEvent> events;
};

TEST_F(OnlineTest, TellsAllAnalyticsServicesWhatTheServerWantsToHear) {
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Run(3);  // what campaigns tell of the first lobby is over
    auto* settings = Analytics::Settings::AnalyticsServerSettings::Instance();
    const auto hook = [](const char* path, bool isActive) { return Table{{"path", path}, {"active", isActive}}; };
    settings->Deserialize({{"hooks", engine::ValueList{hook("*", true), hook("*Shop*", false), hook("*", false)}}});
    auto* hub = Analytics::KestrowAnalytics::Instance();
    const auto broken = std::make_shared<Listener>(), listener = std::make_shared<Listener>();
    broken->fails = true;
    hub->Add(broken);
    hub->Add(listener);

    using KestrowLib::UIAction;
    using KestrowLib::UIType;
    const auto tell = [&](UIType type, std::string path) {
        hub->RegisterUIEvent(KestrowLib::UIAnalyticsEventBuilder(UIAction::CLICK, type).SetUILocation(std::move(path)));
    };
    tell(UIType::BUTTON, "Lobby/Anchor (Main Menu)/Play");
    tell(UIType::BUTTON, "Lobby/shop/Buy");
    tell(UIType::CAMPAIGN, "Lobby/shop/Buy");
    std::string longPath, itsBeginning;
    for (int i = 0; i < 100; ++i) (i < 72 ? itsBeginning : longPath) += "é";
    tell(UIType::BUTTON, itsBeginning + longPath);
    KestrowLib::Events::GlobalEventManager::TriggerEvent(KestrowLib::Events::AppLifeCycleBackButtonEvent());
    Wait();

    ASSERT_EQ(listener->events.size(), 4u);
    EXPECT_EQ(listener->events[0].Location, "Main Menu");
    EXPECT_EQ(listener->events[1].Type, UIType::CAMPAIGN);
    EXPECT_EQ(listener->events[2].Location, itsBeginning);
    EXPECT_EQ(listener->events[3].WidgetName, "lobby");
}

/// That is what a person at a computer sees of those services.
TEST_F(OnlineTest, WritesALineForEachTap) {
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    Wait();
    test_support::ConsoleCapture console;
    ASSERT_TRUE(game.Tap("Social"));
    const auto lines = console.Take();
    EXPECT_TRUE(std::any_of(lines.begin(), lines.end(), [](const auto& line) {
        return line.text.find("click button Social at ") != std::string::npos;
    }));
}

}  // namespace
}  // namespace Kestrow::SDK::Services::OnlineSystem

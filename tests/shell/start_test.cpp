#include <gmock/gmock.h>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/buying/purchases/in_apps_service.h"
#include "client/screens/content/downloads/download_controller.h"
#include "client/screens/legacy_ui/scenes/login_scene.h"
#include "client/servers/connection/social/social_stand_ins.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/boot/application_helpers.h"
#include "client/shell/neighbours/i_start_content.h"
#include "client/shell/progress_bar.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/traveler.h"
#include "client/shell/waiting/splash_screen.h"
#include "engine/files/preferences.h"
#include "tests/support/console_capture.h"
#include "tests/support/sounds.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using sandbox::BackendCall;
using sandbox::CallMishap;
using test_support::StartedGame;
using testing::IsEmpty;

struct WatchedNetwork : FacebookStandIn {
    engine::Task<bool> Init(const FacebookKitOptions& options) override {
        locale = options.Locale;
        return FacebookStandIn::Init(options);
    }
    void SetAdvertiserTrackingEnabled(bool) override { ++decisions; }
    int decisions = 0;
    std::string locale;
};

TEST(Start, LeadsANewGuestThroughTheLoginToTheLobbyAndAMatch) {
    StartedGame game(false);
    const auto network = std::make_shared<WatchedNetwork>();
    test_support::StandIns::inject = [network, inject = test_support::StandIns::inject] {
        inject();
        IOC::ActiveContainer::Inject<IFacebookPluginService>(network);
    };
    game.Start();
    EXPECT_TRUE(SplashScreen::IsSplashVisible()) << "from the first frame on";
    ASSERT_TRUE(game.Until([&] { return game.IsIn("LoginScene") && !SplashScreen::IsSplashVisible(); }));
    EXPECT_TRUE(network->IsInitialized());
    EXPECT_EQ(network->locale, "en_US");
    EXPECT_EQ(network->decisions, 0) << "the player hasn't agreed to be followed";
    game.player->Answer(0);  // agrees to the terms
    ASSERT_TRUE(game.Tap("Guest"));
    EXPECT_TRUE(test_support::IsHeard("btn-click"));
    ASSERT_TRUE(game.ComesToLobby());
    EXPECT_EQ(network->decisions, 1);
    StartedGame::SitDown();
    EXPECT_TRUE(game.Until([&] { return game.IsIn("GameScene"); }));
    EXPECT_THAT(game.player->question, IsEmpty());
    EXPECT_THAT(game.app.errors, IsEmpty());
}

/// The lobby waits for their list.
struct SlowCampaigns : ICampaigns {
    SlowCampaigns() { SetCurrent(this); }
    bool IsListAwaited() const override { return true; }
};

TEST(Start, FillsTheBarOfTheSplash) {
    StartedGame game;
    game.Start();
    const SlowCampaigns campaigns;
    const auto* const bar = SplashScreen::Instance()->Object().FindDescendant("LoadingBar")->Get<ProgressBar>();
    float shown = 0;
    bool hasSunk = false;
    ASSERT_TRUE(game.Until([&] {
        if (!SplashScreen::IsSplashVisible()) return true;
        hasSunk |= bar->Shown() < shown;
        shown = bar->Shown();
        return false;
    }));
    EXPECT_FALSE(hasSunk);
    EXPECT_GT(shown, 0.8f);
}

/// What lies between here and the content server may hold older copies.
TEST(Start, LearnsWhichContentTheServersHaveNow) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    Settings::DefaultGameServerSettings::Instance()->CacheVersion = 7;
    DownloadController::Instance()->DownloadTextFile("texts/news", CacheType::None, {}, {});
    const auto find = [&]() -> const BackendCall* {
        for (const BackendCall& call : game.backend.Calls())
            if (call.path.find("texts/news") != call.path.npos) return &call;
        return nullptr;
    };
    ASSERT_TRUE(game.Until([&] { return find() != nullptr; }));
    EXPECT_EQ(find()->query["server_version"], engine::Value("7"));
}

TEST(Start, TellsTheLogWhoCameTooLateForSomebodyWhoAsked) {
    StartedGame game;
    IGameClient::Current();
    test_support::ConsoleCapture console;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    EXPECT_THAT(console.Lines(), testing::Contains(testing::Field(
                                     &test_support::ConsoleCapture::Line::text,
                                     testing::ContainsRegex("^Asked before they were there: .*IGameClient"))));
}

/// With servers that answer at once, at 60 frames a second: what is known already goes on in the same frame, and what
/// doesn't depend on each other is asked at once.
TEST(Start, TakesFewFrames) {
    StartedGame game;
    const auto countFrames = [&game] {
        game.Start();
        int frames = 0;
        for (; frames < 100 && !(game.IsIn("LobbyScene") && !SplashScreen::IsSplashVisible()); ++frames) {
            game.ServeAll();
            game.app.Step();
        }
        return frames;
    };
    EXPECT_LE(countFrames(), 15) << "on a device that knows nothing but the login";
    game.Run(1);
    game.Kill();
    EXPECT_LE(countFrames(), 11);
}

/// Whatever is under way then refers to what goes, and the next start finds what this one has left.
TEST(Start, CanEndInEveryFrame) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Run(1);
    game.Kill();
    for (int frames = 0; frames < 13; ++frames) {
        game.Start();
        for (int frame = 0; frame < frames; ++frame) {
            game.ServeAll();
            game.app.Step();
        }
        game.Kill();
    }
    game.Start();
    EXPECT_TRUE(game.ComesToLobby());
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST(Start, FindsWhatWasWrittenAsTheLastTravelEnded) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Run(1);
    using Arrival = Events::AppLifeCycleTravelCompletedEvent;
    const auto keep = [](const Arrival& travel) { Prefs::Set("arrival", travel.NewScene); };
    Events::GlobalEventManager::AddListener(Events::EventDelegate<Arrival>{game, keep});
    game.SitDown();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); }));
    game.Kill();
    game.Start();
    EXPECT_EQ(Prefs::Get("arrival", std::string()), "GameScene");
}

TEST(Start, TakesAKnownGuestStraightToTheLobby) {
    StartedGame game;
    game.Start();
    bool hasSeenLogin = false;
    UIAnalyticsEventBuilder entry;
    ASSERT_TRUE(game.Until([&] {
        hasSeenLogin |= game.IsIn("LoginScene");
        if (game.IsIn("EntryScene") && CurrentScene::Get()) CurrentScene::Get()->AddEventSceneNameParameter(entry);
        return game.IsIn("LobbyScene") && !SplashScreen::IsSplashVisible();
    }));
    EXPECT_FALSE(hasSeenLogin);
    EXPECT_EQ(entry.WidgetName, "entry") << "the name by which players are counted there";
    EXPECT_EQ(game.app->Get<engine::Preferences>().GetInt("num_sessions"), 1);
    EXPECT_THAT(game.app.errors, IsEmpty());
}

/// On the first start the country is asked for beside the global properties. Whoever opens the shop then reads nothing
/// of a store that can't be reached.
TEST(Start, OpensTheStoreWhicheverAnswerComesFirst) {
    for (const int late : {0, 10, 20, 30, 40}) {
        SCOPED_TRACE(late);
        StartedGame game;
        game.backend.Options().mishap = [late](const BackendCall& call) {
            return CallMishap{.delay = std::chrono::milliseconds(call.path == "/country" ? late : 0)};
        };
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        EXPECT_TRUE(game.Until([] { return StartedGame::Get<Services::InApps::IInAppsService>().IsReady(); }, 3));
    }
}

/// What can be wrong with the first answer of a server. Each is told, and the next try works.
TEST(Start, TellsOfEveryFailureOnTheWayInAndTriesAgain) {
    const struct {
        const char* name;
        const char* path;
        CallMishap mishap;
    } cases[] = {
        {"settings refused", "/api/globalProperties", {.kind = CallMishap::Kind::Refused, .status = 500}},
        {"settings never come", "/api/globalProperties", {.kind = CallMishap::Kind::Dropped}},
        {"a web page in their place", "/api/globalProperties", {.kind = CallMishap::Kind::WebPage}},
        {"device refused", "/web/device/refresh", {.kind = CallMishap::Kind::Refused, .status = 500}},
        {"no game server", "/web/game/server", {.kind = CallMishap::Kind::Refused, .status = 503}},
    };
    for (const auto& [name, path, mishap] : cases) {
        SCOPED_TRACE(name);
        StartedGame game;
        bool isBroken = true;
        game.backend.Options().mishap = [&, path = std::string(path), mishap = mishap](const BackendCall& call) {
            return isBroken && call.path == path ? mishap : CallMishap();
        };
        game.Start();
        ASSERT_TRUE(game.Until([&] { return !game.player->question.empty(); }, 40));
        EXPECT_FALSE(game.IsIn("LobbyScene"));
        isBroken = false;
        game.player->Answer(0);
        EXPECT_TRUE(game.ComesToLobby());
        EXPECT_THAT(game.player->question, IsEmpty());
    }
}

/// Their comparison goes on beside the way to the lobby, and is made again with the next change.
TEST(Start, AsksNothingInTheLobbyForThePlayersSettings) {
    StartedGame game;
    game.backend.Options().mishap = [](const BackendCall& call) {
        return CallMishap{.kind = call.path.starts_with("/web/user/config/") ? CallMishap::Kind::Refused
                                                                             : CallMishap::Kind::None};
    };
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Run(3);
    EXPECT_THAT(game.player->question, IsEmpty());
}

TEST(Start, DoesNotGoOnWithoutTheAddressesOfTheServers) {
    StartedGame game;
    const std::string data = game.app.folder / "server";
    std::filesystem::create_directories(data);
    test_support::WriteFile(data + "/global_properties.json", R"({"endpoints": {"mc-pets": "http://127.0.0.1:1"}})");
    const std::string whole = std::exchange(game.backend.Options().data, data);
    game.Start();
    ASSERT_TRUE(game.Until([&] { return !game.player->question.empty(); }));
    EXPECT_EQ(game.player->answers.size(), 1u) << "nothing to go on with";
    game.backend.Options().data = whole;
    game.player->Answer(0);
    EXPECT_TRUE(game.ComesToLobby());
}

TEST(Start, WaitsForSpaceOnTheDisk) {
    StartedGame game;
    game.ChangeProjectSettings("\"requiredDiskSpace\": 50", "\"requiredDiskSpace\": 1000000000");
    game.Start();
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(game.Until([&] { return !game.player->question.empty(); }));
        EXPECT_TRUE(game.IsIn("StartupScene"));
        game.player->Answer(0);
    }
}

/// Nothing that somebody reaches there would be kept.
TEST(Start, NeedsAFolderThatItCanWriteTo) {
    test_support::TestApplication app;
    const std::filesystem::path data = app->Settings().data;
    EXPECT_TRUE(ApplicationHelpers::CheckAvailableDiskSpace(1));
    EXPECT_FALSE(std::filesystem::exists(data / "space_checker.dat"));
    std::filesystem::remove_all(data);
    test_support::WriteFile(data, "a file in its place");
    EXPECT_FALSE(ApplicationHelpers::CheckAvailableDiskSpace(1));
}

/// Content whose first two downloads are cancelled.
struct FickleContent : IStartContent {
    bool HasMasterBundle(const std::string& name) const override { return name == "initial"; }
    void PreloadMasterBundle(const std::string&, engine::Delegate<void(float)> onProgress,
                             engine::Delegate<void(const std::string&, bool)> onFinished) override {
        onProgress(0.5f);
        onFinished({}, ++downloads <= 2);
    }
    int downloads = 0;
};

TEST(Start, OffersACancelledBundleAgainAndTellsOnlyTestersWhy) {
    StartedGame game;
    const auto content = std::make_shared<FickleContent>();
    game.ChangeServerProperties(R"("configuration": {)", R"("load_initial_bundle_in_entry": true,)");
    game.content = content;
    game.Start();
    ASSERT_TRUE(game.Until([&] { return !game.player->question.empty(); }));
    EXPECT_EQ(game.player->question, ILocales::Current().Get("PopupGeneric.FailedToLoadRequiredContent"));
    KWLog::EnableLogCat("kestrowlib.commonlogcategories.httpverbose");
    game.player->Answer(0);
    EXPECT_EQ(game.player->question, "cancelled");
    game.player->Answer(0);
    EXPECT_EQ(content->downloads, 3);
    EXPECT_TRUE(game.ComesToLobby());
}

TEST(Start, LeadsThroughTheOlderScenesWhereTheSettingsNameThem) {
    StartedGame game(false);
    const std::string scenes = game.app.folder / "assets/scenes";
    const auto packaged = std::filesystem::read_symlink(scenes);
    std::filesystem::remove(scenes);
    std::filesystem::copy(packaged, scenes);
    const char* const buttons = R"(, "LoginButtons": "/Usual", "LoginButtonsGuestPrimary": "/Guests")";
    for (const auto& [name, fields] : {std::pair("EntryScene", ""), {"LoginScene", buttons}}) {
        const std::string older = std::string("Older") + name;
        game.app.AddAsset("scenes/" + older + ".json",
                          R"({"objects": [{"name": "Camera", "tag": "MainCamera", "components": [{"class": "Camera"}]},
                              {"name": "Usual"}, {"name": "Guests"},
                              {"name": "Scene", "components": [{"class": "KestrowLib.)" +
                              std::string(name) + "\"" + fields + "}]}]}");
        game.ChangeProjectSettings("{\"name\": \"" + std::string(name), "{\"name\": \"" + older, "project.json");
    }
    game.ChangeServerProperties("\"features\": [", R"({"name": "GuestIsPrimaryLogin", "enabled": [true]},)");
    game.ChangeServerProperties(R"("authentications": {"enabled": )", "false", 4);
    game.Start();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("OlderLoginScene") && !Traveler::IsTraveling(); }));
    const auto& login = game.app->Scenes().Active();
    EXPECT_TRUE(login.Find("Guests")->IsActive() && !login.Find("Usual")->IsActive());
    dynamic_cast<LoginScene&>(*CurrentScene::Get()).OnLoginSelected(LoginPlatform::Guest);
    EXPECT_TRUE(game.ComesToLobby());
    EXPECT_THAT(game.app.errors, IsEmpty());
}

}  // namespace
}  // namespace KestrowLib

#include "client/shell/travel/traveler.h"

#include <gmock/gmock.h>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/settings/project_settings_manager.h"
#include "client/servers/settings/server/room_bundle_settings.h"
#include "client/servers/settings/server/room_settings.h"
#include "client/servers/settings/server/server_settings_manager.h"
#include "client/servers/settings/travel_blocks.h"
#include "client/shell/neighbours/i_travel_popup.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/scenes/scene.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "client/shell/waiting/splash_screen.h"
#include "engine/data/json.h"
#include "tests/support/client_without_screen.h"

namespace KestrowLib {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// Runs a scene of any sort.
class PlainScene : public Core::ScenesLogic::Scene {
public:
    static void Describe(engine::ClassBuilder<PlainScene>& type) {
        type.Base<Scene>().Field("type", &PlainScene::type_);
    }
    SceneType GetSceneType() const override { return type_; }
    void TravelTransitionFinished() override {
        if (isBroken) throw engine::EngineException("no welcome");
    }
    static inline bool isBroken = false;
    std::vector<engine::Routine> GetTravelCompleteTasks() override {
        std::vector<engine::Routine> tasks;
        tasks.push_back(SetUp());
        return tasks;
    }
    static inline bool isSlow = false;

private:
    static engine::Routine SetUp() {
        co_await engine::Until([] { return !isSlow; });
    }

    SceneType type_ = SceneType::Test;
};

/// Bundles that arrive or fail as a test says, and who has to decide what then.
struct Content : ITravelContent, INativeDialogs {
    Names BundlesOf(const std::string& master) const override { return {master + ".a", master + ".b"}; }
    engine::Task<std::string> LoadBundles(Names bundles, Progress progress) override {
        for (const std::string& bundle : bundles) log.push_back("load " + bundle);
        if (failures-- > 0) return engine::Task<std::string>::Done("no answer");
        if (isSlow) {
            onProgress = progress.onProgress;
            return (arrival = {}).Task();
        }
        for (std::size_t i = 0; i < bundles.size(); ++i) progress.onBundle();
        return engine::Task<std::string>::Done({});
    }
    engine::Task<Locations> LoadResources(std::vector<TravelResources> resources) override {
        for (const TravelResources& wanted : resources) log.push_back("look for " + wanted.tags.at(0));
        return engine::Task<Locations>::Done({});
    }
    void UnloadBundles(const Names& bundles) override {
        for (const std::string& bundle : bundles) log.push_back("unload " + bundle);
    }
    void Ask(const std::string&, const std::string& message, const std::vector<std::string>&,
             engine::Delegate<void(int)> onAnswer) override {
        log.push_back(message);
        if (isSlow)
            question = std::move(onAnswer);
        else
            onAnswer(triesAgain ? 0 : 1);
    }

    std::vector<std::string> log;
    int failures = 0;
    bool triesAgain = true;

    bool isSlow = false;  ///< the rest is up to the test
    engine::Delegate<void(float)> onProgress;
    engine::CompletionSource<std::string> arrival;
    engine::Delegate<void(int)> question;
};

struct Disconnections : IConnectionStateService {
    void FullDisconnect(bool) override { ++count; }
    int count = 0;
};

class TravelTest : public testing::Test, public virtual engine::Tracked {
protected:
    TravelTest() : client({}, {&Subsystems::Settings, &Subsystems::Match, &Subsystems::Shell}) {
        RegisterTypes();
        engine::TypeRegistry::Instance().Add<PlainScene>();
        client.app.AddAsset("settings/project.json", R"({"Scenes": {
            "scene_transition": {"name": "TransitionScene"}, "lobby_scene_name": "Lobby", "game_scene_name": "Game",
            "scenes": [{"name": "Game", "additivescenes": [{"name": "Board"}, {"name": "Missing"}]}]}})");
        client.app.AddAsset("settings/ProjectSettingsRuntimeAsset.json", R"({"class": "ProjectSettingsRuntimeAsset"})");
        client.app.AddAsset("settings/ProjectSettings.json", R"({"class": "ProjectSettings"})");
        client.app.AddAsset("templates/loading_screen.json", R"({"objects": [
            {"name": "Loading", "components": [{"class": "LoadingScreen"}]}]})");
        client.app.AddAsset("Prefabs/Scenes/SplashScreen.json", R"({"objects": [{"name": "Splash"}]})");
        client.app.AddAsset("scenes/TransitionScene.json", R"({"objects": []})");
        client.app.AddAsset("scenes/Board.json", R"({"objects": []})");
        client.app.AddAsset("scenes/Empty.json", R"({"objects": []})");
        for (const std::string name : {"Lobby", "Game", "Entry"})
            client.app.AddAsset("scenes/" + name + ".json", R"({"objects": [{"name": "Scene", "components": [
                {"class": "PlainScene", "type": ")" + name + R"("}]}]})");
        IOC::ActiveContainer::Inject<IConnectionDataProvider>(std::make_shared<test_support::FixedConnectionData>());
        client.Get<IProjectSettingsManager>().InitializeSettings();
        ITravelContent::SetCurrent(content.get());
        IOC::ActiveContainer::Inject<INativeDialogs>(content);
        IOC::ActiveContainer::Inject<IConnectionStateService>(disconnections);
        KWLog::DisableAll();
        Traveler::Instance();
        client.LogIn();
        EXPECT_TRUE(client.Until([&] { return Scene() == "Lobby"; })) << "where the server has put the player";
        EXPECT_TRUE(Arrive());
    }
    ~TravelTest() override { client.app->Scenes().Clear(); }

    static void Go(const std::string& scene) { Traveler::TravelToScene(TravelConfig::Default(scene)); }
    bool Arrive() {
        return client.Until([] { return !Traveler::IsTraveling(); });
    }
    std::string Scene() { return client.app->Scenes().Active().Name(); }

    template <class Event>
    void Log(const char* name) {
        Events::GlobalEventManager::AddListener(
            Events::EventDelegate<Event>{*this, [this, name](const Event& event) {
                                             stages.push_back(name + (" " + event.OldScene + ">" + event.NewScene));
                                         }});
    }

    test_support::ClientWithoutScreen client;
    std::shared_ptr<Content> content = std::make_shared<Content>();
    std::shared_ptr<Disconnections> disconnections = std::make_shared<Disconnections>();
    std::vector<std::string> stages;
};

TEST_F(TravelTest, BringsWhatTheServerSaysThatASceneNeeds) {
    client.Get<Settings::IServerSettingsManager>();
    const auto say = [](auto* settings, const char* json) {
        settings->Deserialize(*engine::ParseJson(json)->If<engine::Table>());
    };
    say(Settings::RoomBundleSettings::Instance(), R"({"available_scenes": [
        {"name": "game", "scene_bundle_names": ["older"]}, {"name": "Entry", "scene_bundle_names": ["entry"]}],
        "available_rooms": [{"name": "quick", "secondary_name": ["Quick2"], "room_bundle_names": ["room"]}]})");
    say(TandrelRudivirod::Domain::RoomSettings::Instance(), R"({"available_scenes": [
        {"name": "game", "loading_bundle_name": "wait", "scene_bundle_names": ["board"],
         "resources": {"locations": [{"tags": ["pawns"]}]}}]})");
    Go("Game");
    ASSERT_TRUE(Arrive());
    EXPECT_THAT(content->log, ElementsAre("load wait.a", "load wait.b", "look for pawns", "load board.a",
                                          "load board.b", "unload wait.a", "unload wait.b"));
    content->log.clear();
    Go("Entry");
    ASSERT_TRUE(Arrive());
    EXPECT_THAT(content->log, testing::Contains("load entry.a"));
    auto& network = client.server.Network();
    network.SetRoomVariables(*network.FindRoom(client.Get<IGameServerClient>().GetLastJoinedRoom()->name),
                             {{"r", engine::GameServerObject{{"roomName", "quick2"}}}});
    ASSERT_TRUE(client.Until([] { return RoomInfo::Current().Name == "quick2"; }));
    Go("Lobby");
    ASSERT_TRUE(Arrive());
    EXPECT_THAT(content->log, testing::Contains("load room.a"));
}

TEST_F(TravelTest, IsToldStageByStageAndLeadsToASceneThatIsReady) {
    using namespace Events;
    Log<AppLifeCycleTravelStartedEvent>("start");
    Log<AppLifeCycleTravelPreLoadSceneEvent>("pre load");
    Log<AppLifeCycleTravelTransitionEvent>("transition");
    Log<AppLifeCycleTravelNewSceneLoadedEvent>("loaded");
    Log<AppLifeCycleTravelCompletedEvent>("complete");
    Log<AppLifeCycleTravelOutroCompletedEvent>("outro");
    TravelConfig travel = TravelConfig::Default("Game", {*this, [this] { stages.push_back("finished"); }});
    Traveler::TravelToScene(travel.AddMasterBundle("game"));
    EXPECT_TRUE(Traveler::IsTraveling());
    ASSERT_TRUE(Arrive());
    EXPECT_THAT(stages, ElementsAre("start Lobby>Game", "pre load Lobby>Game", "transition Lobby>Game",
                                    "loaded Lobby>Game", "complete Lobby>Game", "outro Lobby>Game", "finished"));
    EXPECT_TRUE(CurrentScene::Get()->BaseScene().IsSceneReady);
    EXPECT_EQ(CurrentScene::PreviousType(), Kestrow::SDK::Scenes::SceneType::Lobby);
    EXPECT_TRUE(client.app->Scenes().Find("Board")) << "added to the scene by the settings";
    EXPECT_THAT(client.app.errors, testing::Contains(HasSubstr("Missing"))) << "and the rest comes without it";

    Go("Lobby");
    ASSERT_TRUE(Arrive());
    EXPECT_THAT(content->log, ElementsAre("load game.a", "load game.b", "unload game.a", "unload game.b"));
}

TEST_F(TravelTest, GivesWayToTheNewestWish) {
    std::vector<std::string> finished;
    const auto go = [&](const std::string& scene) {
        Traveler::TravelToScene(TravelConfig::Default(scene, {*this, [&, scene] { finished.push_back(scene); }}));
    };
    go("Entry");
    go("Game");
    go("Lobby");
    Traveler::TravelToScene(TravelConfig::Default(""));
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(Scene(), "Lobby");
    EXPECT_THAT(finished, ElementsAre("Lobby"));

    go("Game");
    ASSERT_TRUE(client.Until([&] { return Scene() == "Game" && CurrentScene::Get()->BaseScene().IsSceneReady; }));
    go("Lobby");
    EXPECT_FALSE(client.Until([&] { return Scene() == "Lobby"; }, 0.5)) << "the screen is covered anew";
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(Scene(), "Lobby");
}

/// A seat may be there before the lobby is.
TEST_F(TravelTest, ShowsMinigamesAgainAfterAWayThroughSeveralScenes) {
    const auto& minigames = SceneMutexes::Current().MiniGame;
    PlainScene::isSlow = true;
    Go("Game");
    ASSERT_TRUE(client.Until([] { return Traveler::IsPreparingScene(); }));
    EXPECT_FALSE(minigames.IsOpen());
    PlainScene::isSlow = false;
    Go("Lobby");
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(Scene(), "Lobby");
    EXPECT_TRUE(minigames.IsOpen());
}

TEST_F(TravelTest, WaitsForWhoeverIsNotReadyToLeave) {
    bool isBusy = true;
    TravelBlocks::Add({*this, [&] { return isBusy; }});
    Go("Game");
    EXPECT_FALSE(client.Until([&] { return Scene() != "Lobby"; }, 3));
    isBusy = false;
    EXPECT_TRUE(Arrive());
    EXPECT_EQ(Scene(), "Game");
}

TEST_F(TravelTest, AsksWhenContentDoesNotArrive) {
    const auto go = [] {
        TravelConfig travel = TravelConfig::Default("Game");
        Traveler::TravelToScene(travel.AddMasterBundle("game"));
    };
    content->failures = 2;
    go();
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(Scene(), "Game") << "at the third time";
    EXPECT_THAT(content->log,
                ElementsAre("load game.a", "load game.b", "PopupGeneric.FailedToLoadRequiredContent", "load game.a",
                            "load game.b", "PopupGeneric.FailedToLoadRequiredContent", "load game.a", "load game.b"));

    Go("Lobby");
    ASSERT_TRUE(Arrive());
    content->failures = 1;
    content->triesAgain = false;
    go();
    ASSERT_TRUE(client.Until([&] { return Scene() == "TransitionScene"; }));
    ASSERT_TRUE(Arrive()) << "the player may give up";
    Go("Lobby");
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(Scene(), "Lobby") << "the next travel isn't held up";
}

TEST_F(TravelTest, AsksWhetherToWaitWhileNothingComesIn) {
    const auto isAsked = [&] { return content->question && content->question.IsAlive(); };
    content->isSlow = true;
    for (const bool givesUp : {false, true}) {
        SCOPED_TRACE(givesUp);
        TravelConfig travel = TravelConfig::Default("Game");
        Traveler::TravelToScene(travel.AddMasterBundle("game"));
        ASSERT_TRUE(client.Until([&] { return Scene() == "TransitionScene"; }));
        for (int i = 1; i < 4; ++i) {
            EXPECT_FALSE(client.Until(isAsked, 8)) << "it is slow, but it comes";
            content->onProgress(0.2f * float(i));
        }
        ASSERT_TRUE(client.Until(isAsked, 11));
        EXPECT_EQ(content->log.back(), "connection.waiting.settings");
        engine::Take(content->question)(givesUp ? 1 : 0);
        if (givesUp) break;
        ASSERT_TRUE(client.Until(isAsked, 11));
        content->arrival.Complete("");
        ASSERT_TRUE(Arrive());
        EXPECT_FALSE(isAsked()) << "there is nothing left to wait for";
        EXPECT_EQ(Scene(), "Game");
        Go("Lobby");
        ASSERT_TRUE(Arrive());
    }
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(Scene(), "TransitionScene");
}

/// A match whose content doesn't come has ended meanwhile.
TEST_F(TravelTest, KeepsThePlayerWhoGivesUpWhatNobodyWantsAnyMore) {
    content->isSlow = true;
    content->failures = 1;
    TravelConfig travel = TravelConfig::Default("Game");
    Traveler::TravelToScene(travel.AddMasterBundle("game"));
    ASSERT_TRUE(client.Until([&] { return bool(content->question); }));
    Go("Lobby");
    engine::Take(content->question)(1);
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(Scene(), "Lobby");
    EXPECT_EQ(disconnections->count, 0);

    Traveler::TravelToScene(travel);
    ASSERT_TRUE(client.Until([&] { return Scene() == "TransitionScene"; }));
    content->arrival.Complete("no answer");
    ASSERT_TRUE(client.Until([&] { return bool(content->question); }));
    engine::Take(content->question)(1);
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(disconnections->count, 1) << "there is no other way out";
}

/// Such as one whose player has gone.
TEST_F(TravelTest, EndsWithACallThatIsCalledOff) {
    content->isSlow = true;
    TravelConfig travel = TravelConfig::Default("Game");
    Traveler::TravelToScene(travel.AddMasterBundle("game"));
    ASSERT_TRUE(client.Until([&] { return bool(content->onProgress); }));
    content->arrival.Cancel();
    ASSERT_TRUE(Arrive());
    Go("Lobby");
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(Scene(), "Lobby");
}

TEST_F(TravelTest, EndsAlsoWithoutASceneAtItsEnd) {
    for (const char* scene : {"Nowhere", "Empty"}) {
        client.app.errors.clear();
        Go(scene);
        ASSERT_TRUE(Arrive()) << scene;
        EXPECT_THAT(client.app.errors, testing::Contains(HasSubstr(scene)));
    }
    Go("Lobby");
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(Scene(), "Lobby");
}

TEST_F(TravelTest, UncoversAlsoASceneThatFailsToWelcomeThePlayer) {
    SplashScreen::Show();
    ASSERT_TRUE(SplashScreen::IsSplashVisible());
    PlainScene::isBroken = true;
    Go("Game");
    EXPECT_TRUE(Arrive());
    PlainScene::isBroken = false;
    EXPECT_TRUE(CurrentScene::Get()->BaseScene().IsSceneReady);
    EXPECT_FALSE(SplashScreen::IsSplashVisible());
    EXPECT_THAT(client.app.errors, testing::Contains(HasSubstr("Scene travel finished with errors")));
}

/// What may only happen when nothing can be touched any more.
TEST_F(TravelTest, SaysWhenItsCoverIsThere) {
    struct Cover : ITravelPopup {
        engine::Task<> Show(std::string, bool) override { return shown.Task(); }
        engine::CompletionSource<> shown;
    } cover;
    ITravelPopup::SetCurrent(&cover);
    int covered = 0;
    NodePopups::ShowLoading({.onFinished = engine::Delegate<void(PopupLoading*)>::Free([&](auto*) { ++covered; })});
    EXPECT_EQ(covered, 0);
    cover.shown.Complete();
    EXPECT_TRUE(client.Until([&] { return covered == 1; }));
}

TEST_F(TravelTest, LeavesItsCoverToThoseWhoWaitButNeverOverANewScreen) {
    struct Cover : ITravelPopup {
        engine::Task<> Show(std::string, bool) override { return isUp = true, engine::Task<>::Done(); }
        engine::Task<> Hide() override { return isUp = false, engine::Task<>::Done(); }
        bool isUp = false;
    } cover;
    ITravelPopup::SetCurrent(&cover);
    ILoadingPopup& loading = ILoadingPopup::Current();
    loading.ShowLoadingPopup("reconnecting");
    loading.ShowLoadingPopup("call");
    loading.HideLoadingPopup("call");
    EXPECT_TRUE(cover.isUp) << "the line isn't back";
    ITraveler::Current().PerformIntro({});
    ITraveler::Current().ReleaseScreen();
    EXPECT_TRUE(cover.isUp) << "nor is it when a table was full";
    ITraveler::Current().PerformIntro({});
    loading.HideLoadingPopup("reconnecting");
    EXPECT_TRUE(cover.isUp) << "now the player is on the way";
    ITraveler::Current().ReleaseScreen();
    EXPECT_FALSE(cover.isUp);

    loading.ShowLoadingPopup("call");
    Go("Game");
    ASSERT_TRUE(Arrive());
    EXPECT_FALSE(cover.isUp);
    loading.ShowLoadingPopup("call");
    EXPECT_TRUE(cover.isUp);
    loading.HideLoadingPopup();
    EXPECT_FALSE(cover.isUp) << "the player is asked something";
}

TEST_F(TravelTest, LeadsToAWholeGroupOfScenesInThePlayersLanguage) {
    for (const std::string name : {"Game", "Entry", "Rooms", "Nowhere"})
        client.app.AddAsset("groups/" + name + ".json",
                            R"({"class": "SceneAsset", "sceneReference": {"name": ")" + name + R"("}})");
    client.app.AddAsset("scenes/Rooms.json", R"({"objects": []})");
    client.app.AddAsset("groups/all.json", R"({"class": "ScenesGroupAsset",
        "defaultScenesGroupData": {"parentScene": "groups/Game", "childScenes": ["groups/Nowhere", "groups/Rooms"]},
        "scenesGroupDataPerLocale": [{"locale": "es", "group": {}},
                                     {"locale": "es_", "group": {"parentScene": "groups/Entry"}},
                                     {"locale": "ar", "group": {}}]})");
    const auto group = client.app->Assets().Load<Kestrow::SDK::Scenes::ScenesGroupAsset>("groups/all");
    Traveler::TravelToScene(Traveler::SetTravelConfig(group));
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(Scene(), "Game");
    EXPECT_TRUE(client.Until([&] { return client.app->Scenes().Find("Rooms") != nullptr; })) << "added on arrival";

    struct Spanish : ILocales {
        engine::Culture CI() const override { return *engine::Culture::Find("es_ES"); }
    } spanish;
    ILocales::SetCurrent(&spanish);
    EXPECT_EQ(group->ScenesGroupData().ParentSceneName(), "Entry");
}

TEST(TravelProgress, NeverGoesBack) {
    engine::Tracked owner;
    std::vector<float> shown;
    TravelProgress progress({owner, [&](float part) { shown.push_back(part); }});
    progress.Start(4, 0.2f);
    progress.SetProgress(0.5f);
    progress.SetProgress(0.25f);
    progress.NextDownload();
    progress.NextDownload();
    progress.ReturnTo(1);
    progress.SetProgress(0.5f);
    for (int i = 0; i < 9; ++i) progress.NextDownload();
    EXPECT_THAT(shown, testing::Pointwise(testing::FloatNear(0.001f), {0.2f, 0.3f, 0.4f, 0.6f, 0.8f, 1.f}));
}

}  // namespace
}  // namespace KestrowLib

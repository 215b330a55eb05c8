#include "client/base/core/ioc/bucket.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/servers/settings/server/analytics_server_settings.h"
#include "client/servers/settings/server/campaigns_server_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/servers/settings/server/feature_flag_settings.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/servers/settings/server/game_modes_settings.h"
#include "client/servers/settings/server/guest_login_settings.h"
#include "client/servers/settings/server/menu_metro_server_settings.h"
#include "client/servers/settings/server/room_bundle_settings.h"
#include "client/servers/settings/server/theme_settings.h"
#include "client/servers/settings/server/tutorial_server_settings.h"
#include "client/servers/settings/settings_definition.h"
#include "client/servers/settings/settings_manager.h"
#include "engine/data/json.h"
#include "tests/settings/settings_test.h"
#include "tests/support/console_capture.h"

namespace KestrowLib::Settings {
namespace {

class ServerGroupsTest : public test_support::SettingsTest, public IGameClient {
protected:
    ServerGroupsTest() { IGameClient::SetCurrent(this); }
    std::int64_t GetPlayerKestrowId() const override { return account; }

    template <class Group>
    static Group Read(const char* json) {
        Group group;
        group.Deserialize(*engine::ParseJson(json)->If<engine::Table>());
        return group;
    }

    std::int64_t account = 0;
};

TEST_F(ServerGroupsTest, AFeatureFollowsThePlayersGroupOfTheTest) {
    const struct {
        const char* feature;
        std::int64_t account;
        bool isEnabled;
    } cases[] = {
        {R"("enabled":[true])", 2, true},
        {R"("enabled":[true,false])", 7, true},
        {R"("enabled":[true,false])", 8, false},
        {R"("enabled":[true,false])", 0, true},
        {R"("enabled":[])", 7, false},
        {R"("groups":["a","b"],"enabled":[true,false,false,true])", 1, false},
        {R"("groups":["a","b"],"enabled":[true,false,true,true])", 1, true},
        {R"("groups":["a","b"],"enabled":[true,true,false])", 3, true},
        {R"("groups":["a","b"],"enabled":[true])", 1, false},
    };
    for (const auto& [feature, id, isEnabled] : cases) {
        account = id;
        const std::string json = R"({"features":[{"name":"f",)" + std::string(feature) + "}]}";
        EXPECT_EQ(Read<FeatureFlagServerSettings>(json.c_str()).IsEnabled("f"), isEnabled) << feature << id;
    }
}

/// The features of the server and of the device, without a server.
class FeatureDefinition : public SettingsDefinition<ServerSettingsMetaData> {
public:
    std::string SectionName() const override { return "features"; }

protected:
    void InitializeSettings() override {
        RegisterSettingsGroup<FeatureFlagServerSettings>();
        RegisterSettingsGroup<FeatureFlagUserSettings>();
    }
    void StartSync(SyncSettingsState, OnFinished onFinished, const engine::Table&) override { onFinished(true); }
};
using FeatureManager = SettingsManager<FeatureDefinition>;

TEST_F(ServerGroupsTest, TheDeviceOverrulesFeaturesThatTheServerKnows) {
    const auto manager = IOC::ActiveContainer::CreateInstance<FeatureManager>();
    auto& features = IOC::ActiveContainer::Resolve<IFeatureService>().Service();
    const auto say = [](const char* json) {
        FeatureFlagServerSettings::Instance()->Deserialize(*engine::ParseJson(json)->If<engine::Table>());
    };
    say(R"({"features":[{"name":"chat","enabled":[false]},{"name":"chat","enabled":[true]}]})");
    EXPECT_FALSE(features.IsEnabled("chat")) << "the first of two counts";

    features.Enable("chat", true);
    features.Enable("unknown", true);
    EXPECT_TRUE(features.IsEnabled("chat"));
    EXPECT_FALSE(features.IsEnabled("unknown"));
    features.Reset();
    EXPECT_FALSE(features.IsEnabled("chat"));

    say(R"({"features":[{"name":"chat","enabled":[true]}]})");
    EXPECT_FALSE(features.IsEnabled("chat")) << "answers stay until the next synchronisation";
    manager->SyncSettings(SyncSettingsState::CompleteSync);
    Step();
    EXPECT_TRUE(features.IsEnabled("chat"));

    features.Enable("chat", false);
    const engine::Table stored = FeatureFlagUserSettings::Instance()->Serialize();
    say("{}");
    FeatureFlagUserSettings::Instance()->Deserialize(stored);
    EXPECT_FALSE(FeatureFlagUserSettings::Instance()->FeatureExists("chat"));
    EXPECT_TRUE(FeatureFlagUserSettings::Instance()->IsDirty());
}

TEST_F(ServerGroupsTest, RoomsAreFoundByTheirOwnNamesFirst) {
    const auto bundles = Read<RoomBundleSettings>(
        R"({"available_rooms":[{"name":"A","secondary_name":["b","c"]},{"name":"b"}],"available_scenes":[{"name":"Lobby"}]})");
    EXPECT_EQ(bundles.GetRoomByName("B"), &bundles.AvailableRooms[1]);
    EXPECT_EQ(bundles.GetRoomByName("C"), &bundles.AvailableRooms[0]);
    EXPECT_EQ(bundles.GetRoomByName(""), nullptr);
    EXPECT_EQ(bundles.GetSceneByName("lobby"), &bundles.AvailableScenes[0]);
}

TEST_F(ServerGroupsTest, RecordsInsideGroupsComeWithTheirDefaults) {
    test_support::ConsoleCapture console;
    const auto game = Read<DefaultGameServerSettings>(
        R"({"configuration":{"auto_login_config":2,"facebook":{"permissions":{"read":{"scope":"email"}}}},)"
        R"("options":{"initial_sku_regex":"coins_[0-9+"},"sources":{"a":"https://b"},)"
        R"("theme":{"presets":{"night":{"music":"owls"},"day":{}}},"review_version":0})");
    EXPECT_EQ(game.Configuration.AutoLoginConfig, AutoLoginConfiguration::FacebookOrGuest);
    EXPECT_EQ(game.Configuration.Facebook.ReadPermissions.Scope, "email");
    EXPECT_TRUE(game.Configuration.Facebook.PublishPermissions.Enabled);
    EXPECT_EQ(game.Configuration.Chat.QueueRate, 5);
    EXPECT_EQ(game.Sources.at("a"), "https://b");
    EXPECT_EQ(game.ReviewVersion, 0);
    EXPECT_EQ(game.Theme.Presets.GetThemeMusicOrDefault("night", "birds").Music, "owls");
    EXPECT_EQ(game.Theme.Presets.GetThemeMusicOrDefault("day", "birds").Music, "birds");
    EXPECT_EQ(game.Theme.Presets.GetThemeMusicOrDefault("dawn", "birds").Music, "birds");

    EXPECT_EQ(console.Take().size(), 0u);
    EXPECT_EQ(game.Options.InitialSkuRegex(), nullptr);
    EXPECT_EQ(game.Options.InitialSkuRegex(), nullptr);
    EXPECT_EQ(console.Take().size(), 1u) << "a bad expression is told once and stops nothing";

    const auto modes = Read<GameModesSettings>(R"({"available_modes":[{"color":"FF000080"},{}]})");
    EXPECT_EQ(modes.AvailableModes[0].Color.r, 1);
    EXPECT_EQ(modes.AvailableModes[1].Color, engine::Color::White());

    const auto analytics = Read<Kestrow::SDK::Analytics::Settings::AnalyticsServerSettings>(
        R"({"providers":{"playeranalytics":{"enabled":true,"keys":{"dev":"d"}}},"hooks":[{"path":"*"}]})");
    EXPECT_TRUE(analytics.Providers.PlayerAnalytics.Enabled);
    EXPECT_EQ(analytics.Providers.PlayerAnalytics.Keys.Development, "d");
    EXPECT_TRUE(analytics.Hooks.at(0).Active);

    const auto guests = Read<GuestLoginSettings>(
        R"({"hooks":[{"path":"a","hookType":0},{"hooktype":"ButtonRestricted"},{}],"auto_login_behaviour":[0,2]})");
    EXPECT_EQ(guests.Hooks.at(1).HookType, GuestUIHookType::ButtonRestricted);
    EXPECT_EQ(guests.Hooks.at(2).HookType, GuestUIHookType::ActivateWidget);
    EXPECT_EQ(guests.AutoLoginBehaviour.at(1), AutoLoginBehaviourType::Facebook);

    auto tutorial = Read<TutorialServerSettings>(
        R"({"stepconfigs":[{"uid":"u","actions":[{"type":"Wait","maxSeconds":2}]}],"categories":["c"]})");
    EXPECT_TRUE(tutorial.TutorialConfigs.at(0).HashActions.at(0).Find("maxSeconds")) << "in the case of the server";
    EXPECT_EQ(tutorial.TutorialConfigs.at(0).ConditionEvalMethod, "And");
    tutorial.Deserialize({{"categories", engine::ValueList{"d"}}});
    EXPECT_TRUE(tutorial.IsOfTutorial("c") && tutorial.IsOfTutorial("d")) << "a mission that has begun stays one";

    const auto campaigns = Read<CampaignsServerSettings>(
        R"({"unique_decision_points":[{"decision":"A","usages":2},{"decision":"NONE"},{"decision":"A","usages":3}]})");
    EXPECT_EQ(campaigns.UsagesByDecision(), (std::map<std::string, std::int32_t>{{"A", 3}}));
}

TEST_F(ServerGroupsTest, TilesOfTheMenuAppearWhereAndToWhomTheyBelong) {
    struct Lobby : ICurrentScene {
        bool IsLobby() const override { return true; }
    } lobby;
    struct Login : ILoginState {
        bool IsGuest() const override { return isGuest; }
        bool HasValidToken() const override { return hasToken; }
        bool isGuest = false, hasToken = false;
    } login;
    ILoginState::SetCurrent(&login);
    MetroPropertiesCellHash tile;
    EXPECT_FALSE(tile.IsValid()) << "there is no scene";
    ICurrentScene::SetCurrent(&lobby);

    const struct {
        const char* tile;
        bool isGuest, hasToken, isValid;
    } cases[] = {
        {R"({})", true, false, true},
        {R"({"platform":"Mobile","scene":"lobby"})", true, false, true},
        {R"({"platform":"web"})", true, false, false},
        {R"({"scene":"game"})", true, false, false},
        {R"({"admin":true})", true, false, false},
        {R"({"guest":1})", true, false, true},
        {R"({"guest":1})", false, true, false},
        {R"({"guest":2})", false, false, true},
        {R"({"guest":3})", false, false, false},
        {R"({"guest":3})", false, true, true},
        {R"({"guest":3})", true, true, false},
    };
    for (const auto& [json, isGuest, hasToken, isValid] : cases) {
        login.isGuest = isGuest;
        login.hasToken = hasToken;
        tile.FromHash(*engine::ParseJson(json)->If<engine::Table>(), true);
        EXPECT_EQ(tile.IsValid(), isValid) << json << isGuest << hasToken;
    }
}

TEST_F(ServerGroupsTest, ThemeAssetsAreAwaitedWhetherTheyComeOrNot) {
    const auto theme = Read<ThemeSettings>(
        R"({"`startup_blocking_preload":true,"startup_preload":[{"name":"First","preloads":[{"path":"a"},{"path":"b"}]},{"name":"Empty"}]})");
    EXPECT_TRUE(theme.BlockingStartupPreload);
    for (const char* name : {"first", "empty"}) {
        int calls = 0;
        theme.FindPreloadSet(name)->Preload({*this, [&] { ++calls; }});
        EXPECT_EQ(calls, 1) << name;
    }
    EXPECT_EQ(theme.FindPreloadSet(""), nullptr);
}

}  // namespace
}  // namespace KestrowLib::Settings

#include "client/servers/settings/project_settings.h"
#include "client/base/core/diagnostics/log_profiles.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/servers/settings/pass_phrase.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/servers/settings/project/build_time_settings.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/servers/settings/project/ui_settings.h"
#include "client/servers/settings/project_settings_manager.h"
#include "tests/settings/settings_test.h"
#include "tests/support/console_capture.h"

namespace KestrowLib {
namespace {

using namespace Settings;

class ProjectSettingsTest : public test_support::SettingsTest {
protected:
    ProjectSettingsTest() { Build("Production", 1003, "Release"); }

    void Build(const std::string& backOffice, int gameVersion, const std::string& type = "Develop") {
        AddAsset("settings/ProjectSettingsRuntimeAsset.json",
                 R"({"class": "ProjectSettingsRuntimeAsset", "environment": "Amazon", "gameName": "Ludo", "gameId": 7,
                     "version": "1.2.3", "versionCode": 45, "backOfficeEnvironment": ")" +
                     backOffice + R"(", "gameVersion": )" + std::to_string(gameVersion) + "}");
        AddAsset(
            "settings/ProjectSettings.json",
            R"({"class": "ProjectSettings", "defaultAdminEndpoint": "https://admin", "buildType": ")" + type + "\"}");
        Restart();
    }
    /// False when the file can't be loaded.
    bool Load(const std::string& file, const engine::Table& overrides = {}) {
        if (!file.empty()) AddAsset("settings/project.json", file);
        auto manager = std::dynamic_pointer_cast<DefaultProjectSettingsManager>(
            IOC::ActiveContainer::CreateInstance(engine::TypeOf<DefaultProjectSettingsManager>()));
        bool success = false;
        manager->SyncSettings(SyncSettingsState::CompleteSync,
                              ISettingsManager::OnFinished::Free([&](bool result) { success = result; }), overrides);
        managers_.push_back(manager);
        return success;
    }

    test_support::ConsoleCapture console;

private:
    std::vector<std::shared_ptr<DefaultProjectSettingsManager>> managers_;
};

TEST_F(ProjectSettingsTest, GroupsHoldInitialValuesThenThoseOfTheFileThenDefaults) {
    EXPECT_EQ(BaseGameSettings::Current().MinCoinsGame, 5000);
    EXPECT_FALSE(BaseGameSettings::Current().IsHorizontal);
    EXPECT_FALSE(Load("")) << "there is no file";
    EXPECT_FALSE(Load("[1]"));
    EXPECT_TRUE(Load("{}"));
    EXPECT_EQ(BaseGameSettings::Current().MinCoinsGame, 5000) << "an empty file says nothing";
    EXPECT_EQ(SceneSettings::Current().StartupScene.SceneName, "StartupScene");

    EXPECT_TRUE(Load(R"({"UI": {"sorting_layers": ["Default", "Ui", "Top"]},
                         "Game": {"match_max_rounds": 3, "letter_box_color": "#FF0000FF", "automove_func": "bounce",
                                  "default_settings": ["a", "b"], "popup_dim": "much"}})",
                     {{"Game", engine::Table{{"match_max_rounds", 4}}}}));
    const BaseGameSettings& game = BaseGameSettings::Current();
    EXPECT_EQ(game.MaxRounds, 4) << "the override holds";
    EXPECT_EQ(game.LetterBoxColor, engine::Color(1, 0, 0, 1));
    EXPECT_EQ(game.AutoMoveFunction, Tweener::EasingFunction::Bounce);
    EXPECT_THAT(game.DefaultSettings, testing::ElementsAre("a", "b"));
    EXPECT_FLOAT_EQ(game.PopupsDimAmount, 0.8f) << "what makes no sense changes nothing";
    EXPECT_EQ(game.MinCoinsGame, 0);
    EXPECT_TRUE(game.IsHorizontal);
    EXPECT_EQ(SceneSettings::Current().StartupScene.SceneName, "");
    EXPECT_EQ(UISettings::Current().GetLayerIndex("Ui"), 1);
    EXPECT_EQ(UISettings::Current().GetLayerIndex("Bottom"), -1);
    EXPECT_EQ(UISettings::Current().GetLayerName(2), "Top");
}

TEST_F(ProjectSettingsTest, FindsScenesInWhateverCase) {
    ASSERT_TRUE(Load(R"({"Scenes": {"lobby_scene_name": "Lobby", "scenes": [
        {"name": "game", "additivescenes": [{"name": "hud"}, {"name": "chat", "enable": false}]},
        {"name": "GAME", "enable": false, "additivescenes": [{"name": "old"}]},
        {"name": "Game", "bg_vol": 0.5, "additivescenes": [{"name": "fx"}]}]}})"));
    const SceneSettings& scenes = SceneSettings::Current();
    EXPECT_THAT(scenes.GetAdditiveScenesName("GaMe"), testing::ElementsAre("hud", "chat", "fx"));
    EXPECT_EQ(scenes.GetSceneSettings("GAME")->SceneName, "game");
    EXPECT_EQ(scenes.GetSceneSettings("shop"), nullptr);
    EXPECT_EQ(scenes.LobbySceneName(), "Lobby");
}

TEST_F(ProjectSettingsTest, SaysWhoTheGameIs) {
    EXPECT_EQ(ProjectSettings::GetGameVersionLabel(), "v1.2.3.45-0.kw.PRODUCTION");
    ASSERT_TRUE(Load(R"({"Build": {"build_id": "night", "build_number": 6}})"));
    EXPECT_EQ(ProjectSettings::GetGameVersionLabel(), "v1.2.3.45-6.night.PRODUCTION");
    EXPECT_EQ(ProjectSettings::GetPaymentEndpoint(), "payment/amazon");
    EXPECT_EQ(ProjectSettings::GetFacebookAppId(), "") << "the game came without the social network";
    EXPECT_EQ(ProjectSettings::GetCDNIconUrl("Board", "Crown"), "graphicsResources/mobile/board/icons/crown");
    EXPECT_EQ(ProjectSettings::GetCDNItemURL("Gem_Red"), "graphicsResources/mobile/common/items/Gem_Red");

    ProjectSettings::MakeCurrent();
    EXPECT_EQ(KestrowLib::IProjectSettings::Current().GetGameName(), "Ludo");
    EXPECT_EQ(KestrowLib::IProjectSettings::Current().GetDeviceLabel(), "ANDROID");
    EXPECT_TRUE(KestrowLib::IProjectSettings::Current().UsesLetterBox());
    End();
    EXPECT_FALSE(KestrowLib::IProjectSettings::HasCurrent()) << "they belong to the program that has ended";
}

TEST_F(ProjectSettingsTest, NoticesAnUpdateOnce) {
    int previous = 0;
    EXPECT_FALSE(ProjectSettings::HasVersionChanged(previous));
    EXPECT_EQ(previous, -1);
    EXPECT_FALSE(ProjectSettings::HasVersionChanged(previous));
    Prefs::Save();
    Build("Production", 1004);
    EXPECT_TRUE(ProjectSettings::HasVersionChanged(previous));
    EXPECT_EQ(previous, 1003);
    EXPECT_FALSE(ProjectSettings::HasVersionChanged(previous));
}

TEST_F(ProjectSettingsTest, AdministratorsChooseServersForTheNextStart) {
    constexpr const char* File = R"({"backoffice": {"host": "https://live", "host_dev": "https://dev"}})";
    ASSERT_TRUE(Load(File));
    EXPECT_EQ(ProjectSettings::GetGameHost(), "https://live");
    EXPECT_EQ(ProjectSettings::GetAdminHost(), "https://admin");

    Prefs::Set("game.admin.KestrowLib.AdminGameMenu.environment", int(BackOfficeEnvironment::Dev));
    EXPECT_EQ(ProjectSettings::GetGameHost(), "https://live");
    Prefs::Save();
    Restart();
    ASSERT_TRUE(Load(File));
    EXPECT_TRUE(ProjectSettings::IsDev());
    EXPECT_EQ(ProjectSettings::GetBackofficeEnvironmentLabel(), "DEV");
    EXPECT_EQ(ProjectSettings::GetGameHost(), "https://dev");
    EXPECT_EQ(ProjectSettings::GetAdminHost(), "https://dev/admin");

    const std::pair<const char*, const char*> hosts[] = {
        {"https://mine", "https://mine"},
        {"http://127.0.0.1:9", "http://127.0.0.1:9"},
        {"http://mine", "https://dev"}};  // others could read the login
    for (const auto& [chosen, used] : hosts) {
        Prefs::Set("game.admin.KestrowLib.AdminGameMenu.hosturl", chosen);
        Prefs::Save();
        Restart();
        ASSERT_TRUE(Load(File));
        EXPECT_EQ(ProjectSettings::GetGameHost(), used);
    }
    EXPECT_EQ(ProjectSettings::GetGameHost(BackOfficeEnvironment::Production), "https://live");
}

TEST_F(ProjectSettingsTest, OnlyDevelopmentBuildsMakeTheirPassPhrase) {
    EXPECT_THROW(LoadPassPhrase(), engine::EngineException);
    Build("Dev", 1, "Develop");
    const std::string made = LoadPassPhrase().text;
    EXPECT_EQ(made.size(), 64u);
    EXPECT_EQ(LoadPassPhrase().text, made);
    EXPECT_EQ(std::filesystem::status(folder / "data/pass_phrase.txt").permissions(),
              std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    AddAsset("settings/pass_phrase.txt", "the build's\n");
    EXPECT_EQ(LoadPassPhrase().text, "the build's");
}

// A very first start on a full disk, which also leaves an empty file behind. The player can play, and what he did is
// kept as soon as there is room.
TEST_F(ProjectSettingsTest, StartsWhereNoPassPhraseCanBeKept) {
    Build("Dev", 1, "Develop");
    const std::string file = folder / "data/pass_phrase.txt";
    std::filesystem::create_directory(file);  // nothing can be written there
    End();
    device = "data";
    application =
        std::make_unique<engine::Application>(engine::Application::Options{.assets = assets, .data = folder / device});
    ProjectSettings::MakeCurrent();
    Prefs::Init();
    Prefs::Set("login", "token", true);
    Prefs::Set("device", "tablet-17", false, true, true);
    EXPECT_EQ(Prefs::Get("login", "", true), "token");
    EXPECT_FALSE(engine::FileExists(folder / "data/preferences.json")) << "nobody could decipher it";

    std::filesystem::remove(file);
    test_support::WriteFile(file, "");
    Prefs::Save(true);
    application.reset();
    application =
        std::make_unique<engine::Application>(engine::Application::Options{.assets = assets, .data = folder / device});
    ProjectSettings::MakeCurrent();
    EXPECT_EQ(Prefs::Get("login", "", true), "token");
    EXPECT_EQ(Prefs::Get("device", "", false, true), "tablet-17");
}

TEST_F(ProjectSettingsTest, TheGameComesWithAllItsFiles) {
    assets = "assets";
    Restart();
    console.Take();
    EXPECT_TRUE(Load(""));
    EXPECT_NE(ProjectSettings::GetGameName(), "");
    EXPECT_EQ(ProjectSettings::RequiredDiskSpace(), 50);
    EXPECT_NE(ProjectSettings::GetGameHost(), "");
    EXPECT_EQ(ProjectSettings::LogCategories().size(), CommonLogCatProvider::GetCategories().size())
        << "administrators switch all of them on at once";
    EXPECT_TRUE(console.Take().empty());
}

TEST(EnvironmentTest, NamesPlatformsAndStores) {
    using Env = Environment;
    const struct {
        Env environment;
        DeviceType device;
        const char *platform, *payment, *endpoint;
    } cases[] = {
        {Env::Android, DeviceType::Android, "ANDROID", "PLAYSTORE", "payment/android"},
        {Env::Amazon, DeviceType::Android, "AMAZON", "AMAZON", "payment/amazon"},
        {Env::Huawei, DeviceType::Android, "HUAWEI", "HUAWEI", "payment/huawei"},
        {Env::Ios, DeviceType::Ios, "IOS", "ITUNES", "payment/itunes"},
        {Env::Web, DeviceType::HTML5, "WEB", "WEB", "payment/web"},
        {Env::Facebook, DeviceType::HTML5, "FACEBOOK", "FACEBOOK", "payment/facebook"},
    };
    for (const auto& [environment, device, platform, payment, endpoint] : cases) {
        EXPECT_EQ(EnvironmentUtils::ToPlatformString(environment), platform);
        EXPECT_EQ(EnvironmentUtils::GetDeviceType(environment), device) << platform;
        EXPECT_EQ(EnvironmentUtils::ToPaymentPlatformString(environment), payment) << platform;
        EXPECT_EQ(EnvironmentUtils::ToPaymentEndpoint(environment), endpoint) << platform;
    }
    EXPECT_EQ(EnvironmentUtils::GetDeviceType(Env::WebGL), DeviceType::HTML5);
    EXPECT_THROW(EnvironmentUtils::ToPaymentEndpoint(Env::WebGL), UnknownPlatformException);
    EXPECT_THROW(EnvironmentUtils::GetDeviceType(Env::Unsupported), UnknownPlatformException);
}

}  // namespace
}  // namespace KestrowLib

#include "client/features/options/game_settings_popup.h"

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_messages.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/options/settings_corner_menu_button.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "client/screens/fx/sound/sound_manager.h"
#include "client/servers/settings/records/audio_user_settings.h"
#include "client/servers/settings/records/buttons_configuration.h"
#include "client/servers/settings/server/server_settings_manager.h"
#include "client/servers/settings/server/tandrel_rudivirod_game_settings.h"
#include "client/servers/settings/user_settings_manager.h"
#include "engine/data/json.h"
#include "engine/files/preferences.h"
#include "tests/settings/settings_test.h"
#include "tests/support/texts.h"

namespace TandrelRudivirod::Presentation {
namespace {

using engine::SceneObject;
using KestrowLib::AudioManager;

/// The options as the game shows them.
class OptionsTest : public test_support::SettingsTest {
protected:
    OptionsTest() {
        RegisterTypes();
        assets = "assets";
        Restart();
    }
    void Open(const char* name = "options") {
        KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IUserSettingsManager>({}, false);
        test_support::ShowTexts();
        scene = application->Scenes().LoadNow(name);
        Step();
    }
    void OpenWithButtons() {
        Say(R"({"topsettings":[{"uid":"sound","enabled":true},{"uid":"music","enabled":true}],)"
            R"("mainsettings":[{"uid":"facebook","enabled":true}]})");
        Open();
    }
    /// What the server has chosen for the game.
    static void Say(const char* settings) {
        KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::Settings::IServerSettingsManager>({}, false);
        const auto values = engine::ParseJson(settings);
        Domain::TandrelRudivirodGameSettings::Instance()->Deserialize(*values->If<engine::Table>());
    }
    void Tap(const std::string& button) { Find(button).Get<engine::TapButton>()->Tap(); }
    SceneObject& Find(const std::string& path) { return *scene->Find("Options/Card/" + path); }
    bool IsOpen(const char* name = "options") {
        for (int i = 0; i < 30; ++i) application->Step(0.02);
        return application->Scenes().Find(name);
    }
    std::string TextOf(const std::string& path) { return Find(path).Get<engine::TextRenderer>()->Text(); }

    engine::Scene* scene = nullptr;
};

TEST_F(OptionsTest, SwitchesActAtOnceAndAreStillThereAtTheNextStart) {
    AudioManager::Instance();
    OpenWithButtons();
    EXPECT_EQ(TextOf("Top/sound/Label"), "Sound on");
    Tap("Top/sound");
    Tap("Top/music");
    Tap("Top/music");
    EXPECT_EQ(TextOf("Top/sound/Label"), "Sound off");
    EXPECT_EQ(TextOf("Top/music/Label"), "Music on");
    Step();
    EXPECT_FALSE(AudioManager::Instance()->IsSfxEnabled());
    KestrowLib::Settings::AudioUserSettings::Instance()->SetMusicEnabled(false);
    Step();
    EXPECT_EQ(TextOf("Top/music/Label"), "Music off") << "as the copy of another device says";
    Tap("Top/music");

    Restart();
    EXPECT_FALSE(AudioManager::Instance()->IsSfxEnabled()) << "before the settings are loaded";
    OpenWithButtons();
    EXPECT_FALSE(AudioManager::Instance()->IsSfxEnabled());
    EXPECT_TRUE(AudioManager::Instance()->IsMusicEnabled());
    EXPECT_EQ(TextOf("Top/sound/Label"), "Sound off");
}

TEST_F(OptionsTest, TheServerChoosesAndOrdersTheButtons) {
    Say(R"({"topsettings":[{"uid":"music","enabled":true},{"uid":"radio","enabled":true},{"uid":"sound"}],)"
        R"("mainsettings":[{"uid":"tos","enabled":true}]})");
    Open();
    EXPECT_EQ(Find("Top").Children().front()->Name(), "music");
    EXPECT_TRUE(Find("Top/music").IsActive());
    EXPECT_FALSE(Find("Top/sound").IsActive());
    EXPECT_TRUE(Find("Main/tos").IsActive());
    EXPECT_FALSE(Find("Main/privacy").IsActive());

    Tap("Close");
    EXPECT_FALSE(IsOpen());
}

TEST_F(OptionsTest, OnlySoundsThatTheServerListsArePlayed) {
    using Application::Shouter::SoundManager;
    using Application::Shouter::ZuruvevShouterKeys;
    SoundManager sounds;
    EXPECT_FALSE(sounds.IsSoundAvailable(ZuruvevShouterKeys::Victory)) << "no server has spoken";
    Say(R"({"sounds":[{"uid":"DiceRoll"},{"uid":"TurnStart","enabled":false}]})");
    EXPECT_TRUE(sounds.IsSoundAvailable(ZuruvevShouterKeys::DiceRoll));
    EXPECT_FALSE(sounds.IsSoundAvailable(ZuruvevShouterKeys::TurnStart));
    EXPECT_FALSE(sounds.IsSoundAvailable(ZuruvevShouterKeys::Victory));
}

/// What the options lead to, as far as the servers are concerned.
struct Connection : KestrowLib::IConnectionStateService, KestrowLib::IPopups, KestrowLib::IMessages {
    Connection() {
        IPopups::SetCurrent(this);
        IMessages::SetCurrent(this);
    }
    static std::shared_ptr<Connection> Make() {
        using namespace KestrowLib::IOC;
        const auto connection = std::make_shared<Connection>();
        ActiveContainer::Push(std::make_shared<DependencyContainer>(Bucket()));
        ActiveContainer::Inject<KestrowLib::IConnectionStateService>(connection);
        return connection;
    }
    bool HasAccounts() const override { return true; }
    void Merge(KestrowLib::LoginPlatform, engine::Delegate<void()> onMerged, OnFailed onFailed) override {
        merged = onMerged;
        mergeFailed = onFailed;
    }
    void NotifyError(const KestrowLib::RequestError& error) override { messages.push_back(error.ErrorMessage); }
    std::vector<KestrowLib::HostItem> GetAvailableHosts() const override { return hosts; }
    bool IsOnHost(const KestrowLib::HostItem& host) const override { return host.Id == 1; }
    void MigrateHost(std::int32_t id, engine::Delegate<void(bool)> onMigrated) override { onMigrated(id == 2); }
    void ShowMessage(const std::string& text, KestrowLib::FeedbackType) override { messages.push_back(text); }

    std::vector<KestrowLib::HostItem> hosts{
        {.Name = "Here", .Id = 1}, {.Name = "There", .Id = 2}, {.Name = "Nowhere", .Id = 3}};
    engine::Delegate<void()> merged;
    OnFailed mergeFailed;
    std::vector<std::string> messages;
};

TEST_F(OptionsTest, AnotherGameServerIsOfferedWhereThereIsOne) {
    Open("configuration");
    EXPECT_FALSE(Find("OptionButtonChangeRoom").IsActive());
    EXPECT_FALSE(Find("Buttons/ButtonLogout").IsActive());

    const auto made = Connection::Make();
    Connection& connection = *made;
    const auto choose = [&](std::size_t host) {
        Open("configuration");
        Find("OptionButtonChangeRoom").Children().at(1 + host)->Get<engine::TapButton>()->Tap();
        return IsOpen("configuration");
    };
    EXPECT_TRUE(choose(0));
    EXPECT_EQ(connection.messages, std::vector<std::string>{"You’re already on Here."});
    EXPECT_FALSE(choose(1));
    EXPECT_EQ(connection.messages.size(), 1u);
    EXPECT_FALSE(choose(2));
    EXPECT_EQ(connection.messages.size(), 2u) << "the player must know that it didn't work";
}

TEST_F(OptionsTest, AFailedMergeOfAccountsGivesTheButtonsBack) {
    const auto made = Connection::Make();
    Connection& connection = *made;
    OpenWithButtons();
    Tap("Main/facebook");
    Tap("Top/sound");
    EXPECT_EQ(TextOf("Top/sound/Label"), "Sound on") << "not while the account changes";
    connection.mergeFailed({.ErrorMessage = "no"});
    EXPECT_EQ(connection.messages, std::vector<std::string>{"no"});
    Tap("Top/sound");
    EXPECT_EQ(TextOf("Top/sound/Label"), "Sound off");

    Tap("Main/facebook");
    connection.merged();
    EXPECT_FALSE(IsOpen());

    OpenWithButtons();
    Tap("Main/facebook");
    Tap("Close");
    EXPECT_FALSE(IsOpen());
    connection.mergeFailed({.ErrorMessage = "late"});
    EXPECT_EQ(connection.messages.back(), "late") << "also when the options are closed";
}

TEST_F(OptionsTest, OptionsOfTheDeviceAreFoundWhereEarlierVersionsKeptThem) {
    const auto open = [this]() -> SettingsCornerMenuButton& {
        assets = folder / "assets";
        AddAsset("scenes/corner.json", R"({"objects": [{"name": "b", "components": [
            {"class": "TapButton"}, {"class": "SettingsCornerMenuButton", "settingsKey": "hints"}]}]})");
        Restart();
        SceneObject& object = *application->Scenes().LoadNow("corner")->Find("b");
        Step();
        return *object.Get<SettingsCornerMenuButton>();
    };
    SettingsCornerMenuButton& button = open();
    EXPECT_TRUE(button.SettingsValue());
    button.Get<engine::TapButton>()->Tap();
    EXPECT_EQ(application->Get<engine::Preferences>().GetInt("game.conf.settings.{0}hints", 1), 0);
    KestrowLib::Prefs::Save();
    EXPECT_FALSE(open().SettingsValue());
}

TEST(ButtonsConfiguration, KeepsWhatTheBackendSaysOfEachButton) {
    using namespace KestrowLib::Settings;
    const auto buttons = ButtonsConfiguration::CreateOrEmpty(KestrowLib::ServerObject::FromJson(
        R"({"components":[{"gameUIComponentActionType":"COMMAND",)"
        R"("content":"{\"specialOffer\":{\"title\":{\"scale\":2,\"color\":\"#FF0000FF\"}}}"},)"
        R"({"gameUIComponentActionType":"DANCE","content":"no table"}]})"));
    ASSERT_EQ(buttons.Components.size(), 2u);
    EXPECT_EQ(buttons.Components[0].GameUIComponentActionType, ButtonComponent::ActionType::COMMAND);
    EXPECT_EQ(buttons.Components[1].GameUIComponentActionType, ButtonComponent::ActionType::UNKNOWN);
    EXPECT_EQ(buttons.Components[1].CampaignDecisionPoint, "NONE");
    const KestrowLib::ServerObject looks(buttons.Components[0].JsonHash);
    const auto title = TitleConfig::CreateOrNull<TitleConfig>(looks.GetHash("specialOffer.title"), true);
    EXPECT_EQ(title.Scale, 2);
    EXPECT_EQ(title.Color, "#FF0000FF");
    EXPECT_EQ(title.ShadowColor, "#000000FF");
    EXPECT_TRUE(ButtonsConfiguration::CreateOrEmpty({}).Components.empty());
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/base/core/neighbours/i_game_controller.h"
#include "client/base/core/neighbours/i_sprite_toolkit.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/features/admin/account_menus.h"
#include "client/features/admin/admin_menu.h"
#include "client/features/admin/debug_user_settings.h"
#include "client/features/admin/general_menu.h"
#include "client/features/admin/integration_settings.h"
#include "client/features/admin/net/net_admin_server.h"
#include "client/features/admin/pawn_labels.h"
#include "client/features/admin/remote_menu.h"
#include "client/features/admin/server_choice.h"
#include "client/features/admin/tester_menus.h"
#include "client/features/admin/tool_choices.h"
#include "client/features/game_client/game_client.h"
#include "client/features/tutorial/tutorial_user_settings.h"
#include "client/match/board/pawns/pawn_view.h"
#include "client/servers/settings/server/feature.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "client/shell/travel/traveler.h"
#include "engine/files/preferences.h"
#include "engine/input/input.h"
#include "sandbox/device/admin_peer.h"
#include "tests/support/fake_command_service.h"
#include "tests/support/pretend_web.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using testing::HasSubstr;
using testing::Not;

class AdminWindowTest : public testing::Test {
protected:
    void Enter(bool isAdmin) {
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        auto& me = *game.server.People().Find(IGameClient::Current().GetPlayerKestrowId());
        me.isAdmin = isAdmin;
        GameClient::Get()->Reconnect();
        ASSERT_TRUE(game.Until([isAdmin] { return IGameClient::Current().IsPlayerAdmin() == isAdmin; }));
        game.Until([] { return !Traveler::IsTraveling(); });
    }
    void Open(const std::string& title) {
        auto& all = AdminMenu::Categories();
        const auto category = std::ranges::find(all, title, &AdminMenu::Category::Title);
        ASSERT_NE(category, all.end());
        ASSERT_TRUE(category->CategoryButton);
        category->CategoryButton->Click();
        game.app.Step(2);
    }
    AdminRow* Row(const std::string& label) {
        for (AdminRow* row : game.app->Scenes().FindAll<AdminRow>())
            if (row->Label().find(label) != std::string::npos) return row;
        return nullptr;
    }
    static void Press(AdminRow& row, const char* what) {
        row.Object().FindDescendant(what)->Get<Kestrow::SDK::UI::Button>()->Click();
    }
    void PressButton(const std::string& text) {
        for (AdminRow* const row : game.app->Scenes().FindAll<AdminRow>())
            if (row->Object().FindDescendant("Button")->FindChild("Label")->Get<engine::TextRenderer>()->Text() == text)
                Press(*row, "Button");
    }

    test_support::StartedGame game;
};

TEST_F(AdminWindowTest, DoesntExistForPlayers) {
    Enter(false);
    Prefs::Set(AdminStoreMenu::GetPropKey(AdminStoreMenu::TEST_PURCHASE_KEY), true);
    AdminStoreMenu::FailPurchases(true);
    IAdminMenu::Current().Open(true, true);
    EXPECT_FALSE(AdminMenu::IsOpen());
    const bool isChanged = IAdminMenu::Current().UsePurchaseFailed() || IAdminMenu::Current().UseTestPurchase();
    EXPECT_FALSE(isChanged) << "left behind by somebody else on this device";
}

TEST_F(AdminWindowTest, OpensEveryPanelAndGivesEverythingBack) {
    Enter(true);
    IAdminMenu::Current().Open(true);
    IAdminMenu::Current().Open(true);
    EXPECT_EQ(game.app->Scenes().FindAll<AdminMenu>().size(), 1u);
    EXPECT_FALSE(SceneMutexes::Current().MiniGame.IsOpen());
    for (const AdminMenu::Category& category : std::vector(AdminMenu::Categories())) {
        Open(category.Title);
        EXPECT_TRUE(game.app->Scenes().FindObject("AdminMenu")->Get<AdminMenu>()->CurrentPanel()) << category.Title;
        EXPECT_FALSE(game.app->Scenes().FindAll<AdminRow>().empty()) << category.Title;
        game.Run(0.3);
    }
    AdminMenu::Close();
    game.app.Step(2);
    EXPECT_TRUE(SceneMutexes::Current().MiniGame.IsOpen());
    EXPECT_TRUE(AdminMenu::CanOpen());
    EXPECT_THAT(game.app.errors, testing::IsEmpty());
}

/// Also when it is closed at once, and whatever was begun has nobody to come back to.
TEST_F(AdminWindowTest, SurvivesEveryButton) {
    const std::set<std::string> leadOut{"Which",
                                        "Address",
                                        "Log out",
                                        "The line to the game server",
                                        "The player begins anew",
                                        "The last login was never"};
    constexpr std::size_t Most = 7;  ///< of a panel; long lists have the same ones again and again
    engine::WebEngine::SetCurrent(std::make_shared<test_support::PretendWeb>());
    Enter(true);
    const auto buttonsOf = [&](const std::string& category) {
        IAdminMenu::Current().Open(true, true);
        Open(category);
        std::vector<Kestrow::SDK::UI::Button*> buttons;
        for (const AdminRow* const row : game.app->Scenes().FindAll<AdminRow>())
            for (auto* const button : row->Object().GetAllInTree<Kestrow::SDK::UI::Button>())
                if (!leadOut.contains(row->Label()) && button->IsActiveAndInteractable()) buttons.push_back(button);
        buttons.resize(std::min(buttons.size(), Most));
        return buttons;
    };
    for (const AdminMenu::Category& category : std::vector(AdminMenu::Categories()))
        for (std::size_t place = 0;; ++place) {
            const auto buttons = buttonsOf(category.Title);
            if (place >= buttons.size()) break;
            buttons[place]->Click();
            game.app.Step(2);
            AdminMenu::Close();
            game.app.Step(2);
            while (!game.player->question.empty()) game.player->Answer(1);
        }
    game.Run(6);
    EXPECT_TRUE(game.IsConnected());
    engine::WebEngine::SetCurrent(nullptr);
}

TEST_F(AdminWindowTest, SwitchesFeaturesHereUntilEverythingIsReset) {
    Enter(true);
    IAdminMenu::Current().Open(true);
    Open("Features");
    auto& features = game.Get<Settings::IFeatureService>();
    const std::string name = features.Features().front().FeatureName();
    const bool before = features.IsEnabled(name);
    Press(*Row(name), "Switch");
    EXPECT_EQ(features.IsEnabled(name), !before);
    EXPECT_THAT(ToolChoices::Describe(), HasSubstr("features"));
    ToolChoices::Reset();
    EXPECT_EQ(features.IsEnabled(name), before);
    EXPECT_EQ(ToolChoices::Describe(), "All is as it was delivered");
}

TEST_F(AdminWindowTest, ForgetsProfilesOfTheLogWithAllSettings) {
    Enter(true);
    auto& settings = *Settings::DebugUserSettings::Instance();
    settings.EnableLog("kestrowlib.commonlogcategories.chat", true);
    settings.NewProfile("Mine", {"kestrowlib.commonlogcategories.ui"});
    IAdminMenu::Current().Open(true);
    Open("Remote Prefs");
    Press(*Row("All settings as they were delivered"), "Button");
    EXPECT_TRUE(game.Until([this] { return Row("Reset All: success"); }));
    EXPECT_FALSE(settings.FindProfile("Mine"));
    EXPECT_FALSE(settings.FindProfile("Custom")->IsLogEnabled("kestrowlib.commonlogcategories.chat"));
}

/// As after each login, on a slow line.
TEST_F(AdminWindowTest, ResetsSettingsWhileOthersAreBeingSaved) {
    Enter(true);
    game.backend.Faults().Set("*", {.delay = std::chrono::seconds(4)});
    IAdminMenu::Current().Open(true);
    Open("Remote Prefs");
    for (const char* const row : {"All settings as they were delivered", "The tutorial begins anew"}) {
        Settings::TutorialUserSettings::Instance()->NotifyPropertyChanged("Step");
        IGameClient::Current().SaveUserSettings();
        Press(*Row(row), "Button");
        EXPECT_TRUE(game.Until([this] { return !Row("Resetting"); }, 30));
        EXPECT_FALSE(Row("failed")) << row;
    }
}

TEST_F(AdminWindowTest, LetsThePlayerBeginAnewAfterANewLogin) {
    Enter(true);
    auto& me = *game.server.People().Find(IGameClient::Current().GetPlayerKestrowId());
    const std::int64_t atFirst = sandbox::Account().coins;
    me.coins = atFirst + 1;
    IAdminMenu::Current().Open(true);
    Open("Remote Prefs");
    Press(*Row("The player begins anew"), "Button");
    EXPECT_TRUE(game.Until([this] { return !game.IsConnected(); })) << "the row says so";
    EXPECT_TRUE(game.ComesBack());
    EXPECT_EQ(me.coins, atFirst);
}

TEST_F(AdminWindowTest, KeepsSwitchesOfIntegrationsThatStartLater) {
    game.Start();
    IntegrationSettings::Add("early");
    IntegrationSettings::Add("late");
    IntegrationSettings::SetEnabled("late", false);
    game.Run(0.5);
    game.Kill();
    game.Start();
    IntegrationSettings::Add("early");
    IntegrationSettings::SetEnabled("early", false);
    IntegrationSettings::Add("late");
    EXPECT_FALSE(IntegrationSettings::IsEnabled("late"));
}

TEST_F(AdminWindowTest, GivesWayToTheBackKeyAndToOtherPlayers) {
    Enter(true);
    IAdminMenu::Current().Open(true);
    game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
    game.app.Step(2);
    EXPECT_TRUE(AdminMenu::IsHidden());
    EXPECT_TRUE(game.player->question.empty()) << "what lies behind it got the key, too";
    for (const bool isAdmin : {true, false}) {
        game.server.People().Find(IGameClient::Current().GetPlayerKestrowId())->isAdmin = isAdmin;
        GameClient::Get()->KillConnection();
        ASSERT_TRUE(game.Until([this] { return !game.IsConnected(); }) && game.ComesBack());
        game.Run(1);
        EXPECT_EQ(AdminMenu::IsOpen(), isAdmin);
    }
}

/// Networks of hotels answer everything.
TEST(AdminWindow, OpensByItselfOnlyWhereTestServersAreListed) {
    for (const bool isList : {false, true}) {
        test_support::StartedGame game;
        const std::string address = game.backend.Url(isList ? "/sandbox/servers" : "/sandbox/echo");
        game.ChangeProjectSettings("\"Admin\": {", "\"Admin\": {\"build_server\": \"" + address + "\",",
                                   "project.json");
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        EXPECT_EQ(AdminMenu::IsHidden(), isList);
    }
    const auto known = ServerChoice::Read(R"([{"name": "demo 1", "description": " new ", "web": "https://a.example"},
        {"name": "Demo 2", "description": "", "web": "https://b.example"}, {"name": "3", "web": "http://c.example"}, 4])");
    ASSERT_EQ(known.size(), 2u) << "nobody logs in where others can listen";
    EXPECT_EQ(known[0].name, "demo 1 (new)");
    EXPECT_EQ(known[0].environment, int(BackOfficeEnvironment::Demo));
    EXPECT_EQ(known[1].environment, int(BackOfficeEnvironment::Production));
}

TEST_F(AdminWindowTest, TakesNoLoginToAnotherServer) {
    Enter(true);
    AdminGameMenu::SetSpritePlatform(AdminGameMenu::PlatformResolution::RES_1x);
    EXPECT_EQ(ISpriteToolkit::Current().CurrentPlatform(), "1x");
    ASSERT_TRUE(Prefs::HasKey("kestrowToken", true));
    ServerChoice::ForgetLoginOfFormerServer();
    ASSERT_TRUE(Prefs::HasKey("kestrowToken", true));
    ToolChoices::Reset();
    EXPECT_EQ(ISpriteToolkit::Current().CurrentPlatform(), ScreenUtils::ResolveScreenSpritePlatform());
    ServerChoice::ForgetLoginOfFormerServer();  // as the next start does
    EXPECT_FALSE(Prefs::HasKey("kestrowToken", true));
}

/// The next start would end at the one that was chosen.
TEST_F(AdminWindowTest, LeavesForAnotherServerOnlyWhenItAnswers) {
    Enter(true);
    IAdminMenu::Current().Open(true);
    Open("General");
    const auto save = [this](const std::string& address) {
        AdminRow* const field = Row("Address") ? Row("Address") : Row("No server of the game answers there");
        field->Field().SetText(address);
        Press(*Row("Which"), "Button");
        game.Run(1);
        return !game.IsConnected();
    };
    EXPECT_FALSE(save("https://127.0.0.1:1"));
    game.backend.Faults().Set("/api/globalProperties", {.kind = sandbox::CallMishap::Kind::WebPage}, 1);
    EXPECT_FALSE(save(game.backend.Url(""))) << "networks of hotels answer everything";
    EXPECT_TRUE(save(game.backend.Url("")));
}

TEST_F(AdminWindowTest, ShowsTestersWhatTheGameDoes) {
    Enter(true);
    IAdminMenu::Current().Open(true);
    Open("QA");
    for (const bool isShown : {true, false, true}) {
        Press(*Row("Show what the game does"), "Switch");
        game.app.Step(3);
        EXPECT_EQ(game.app->Scenes().FindObject("DebugInfo")->FindChild("Panel")->IsActive(), isShown);
    }
}

TEST_F(AdminWindowTest, ListsWhatCameWithTheGame) {
    Enter(true);
    IAdminMenu::Current().Open(true);
    Open("Performance");
    ASSERT_TRUE(Row("Resources Count:"));
    EXPECT_TRUE(Row(" - scenes/LobbyScene.json\n"));
}

/// From the second start on the server says only that nothing has changed.
TEST_F(AdminWindowTest, ShowsThePropertiesOfAnEarlierRun) {
    Enter(true);
    IGameController::Current().ServerSettingsLastReceivedProperties = {};
    IAdminMenu::Current().Open(true);
    Open("Global Properties Viewer");
    EXPECT_TRUE(Row("<b>tutorial_settings</b> {"));
}

TEST_F(AdminWindowTest, HasPawnsSayWhichTheyAre) {
    using TandrelRudivirod::Presentation::Helpers::PawnLabels;
    Enter(true);
    const auto label = [this] {
        const auto pawns = game.app->Scenes().FindAll<TandrelRudivirod::Presentation::PawnView>();
        const auto* const object = pawns.empty() ? nullptr : pawns.front()->Object().FindChild("TesterLabel");
        return object ? object->Get<engine::TextRenderer>()->Text() : std::string();
    };
    game.SitDown();
    game.app->Get<engine::Preferences>().Set(PawnLabels::PawnId, 1);
    PawnLabels::MakeReady();
    EXPECT_TRUE(game.Until([&] { return label().starts_with("Pawn["); }, 30));
    AdminQaMenu::ResetChoices();
    EXPECT_TRUE(game.Until([&] { return label().empty(); }));
}

TEST_F(AdminWindowTest, TellsNothingThatSomebodyCouldLogInWith) {
    Enter(true);
    const std::string info = AdminGameMenu::GenerateInfoText();
    EXPECT_THAT(info, HasSubstr(std::to_string(IGameClient::Current().GetPlayerKestrowId())));
    EXPECT_THAT(info, Not(HasSubstr(game.backend.Players().Find("guest of the test").token)));
}

/// A program of administrators, as the bytes on the line are.
struct Peer {
    explicit Peer(int port) : stream(engine::ByteStream::Connect("127.0.0.1", port)) {}
    void SendFrame(const std::string& json, std::int32_t length = -1, std::int32_t kind = 2) {
        const std::int32_t head[] = {kind, length < 0 ? std::int32_t(json.size()) : length};
        const auto* raw = reinterpret_cast<const std::uint8_t*>(head);
        std::vector<std::uint8_t> bytes(raw, raw + sizeof(head));
        bytes.insert(bytes.end(), json.begin(), json.end());
        stream->Send(bytes);
    }
    std::unique_ptr<engine::ByteStream> stream;
};

TEST_F(AdminWindowTest, HearsProgramsOfAdministratorsOnly) {
    Enter(true);
    NetAdminServer server("AdminServer", 0);
    server.Init();
    const auto answer = [&](Peer& peer, const char* json) {
        peer.SendFrame(json);
        std::string text;
        game.Until(
            [&] {
                peer.stream->Update();
                text.assign(peer.stream->Received().begin(), peer.stream->Received().end());
                return text.ends_with("}");
            },
            2);
        peer.stream->Received().clear();
        return text.size() > 8 ? text.substr(8) : text;
    };
    Peer peer(server.Port());
    const struct {
        const char *message, *answer;
    } cases[] = {{R"({"type": 7, "data": {"type": 2, "data": {}}, "id": 12})", R"({"type":2,"data":{},"id":12})"},
                 {R"({"type": 7, "data": {"type": -1}, "id": 3})", R"({"type":8,"data":{},"id":3})"},
                 {R"({"type": 4, "data": {"type": 3, "message": "m", "trace": "t"}, "id": 5})",
                  R"({"type":0,"data":{},"id":5})"},
                 {R"({"type": 9, "id": 1})", R"({"type":3,"data":{},"id":1})"},
                 {"no json", R"({"type":3,"data":{},"id":-1})"}};
    for (const auto& each : cases) EXPECT_EQ(answer(peer, each.message), each.answer) << each.message;

    const auto isThrownOut = [&](Peer& rude) {
        return game.Until(
            [&] {
                rude.stream->Update();
                return rude.stream->GetState() == engine::ByteStream::State::Closed;
            },
            3);
    };
    Peer greedy(server.Port()), newer(server.Port());
    greedy.SendFrame("half", 2'000'000'000);
    EXPECT_TRUE(isThrownOut(greedy));
    EXPECT_EQ(answer(newer, cases[0].message), cases[0].answer);
    newer.SendFrame("", 0, 77);
    EXPECT_EQ(answer(newer, cases[0].message), cases[0].answer) << "it may know more kinds of frames";
    EXPECT_EQ(server.ConnectedClients(), 2);

    constexpr int Flood = 20'000;
    std::vector<std::uint8_t> bytes;
    for (int i = 0; i < Flood; ++i)
        for (const std::uint8_t byte : {2, 0, 0, 0, 2, 0, 0, 0, int('{'), int('}')}) bytes.push_back(byte);
    Peer flooding(server.Port());
    game.Until(
        [&] { return flooding.stream->Update(), flooding.stream->GetState() == engine::ByteStream::State::Open; });
    flooding.stream->Send(bytes);
    EXPECT_EQ(answer(peer, cases[0].message), cases[0].answer) << "the others have their turn";

    game.server.People().Find(IGameClient::Current().GetPlayerKestrowId())->isAdmin = false;
    GameClient::Get()->Reconnect();
    ASSERT_TRUE(game.Until([] { return !IGameClient::Current().IsPlayerAdmin(); }));
    Peer late(server.Port());
    EXPECT_TRUE(isThrownOut(late));
    EXPECT_THAT(answer(peer, cases[0].message), HasSubstr(R"("type":1)"));
    server.Close();
    EXPECT_FALSE(server.IsListening());
}

TEST_F(AdminWindowTest, TellsItsLogToTheProgramThatWasChosen) {
    Enter(true);
    sandbox::AdminPeer peer(0);
    IAdminMenu::Current().Open(true);
    Open("Remote admin client");
    Row("Address")->Field().SetText("127.0.0.1");
    Row("Port")->Field().SetText("");
    PressButton("Connect");
    EXPECT_TRUE(Row("Empty connection parameters provided"));
    PressButton("Leave");
    EXPECT_TRUE(Row("Not connected"));
    Row("Port")->Field().SetText(std::to_string(peer.Port()));
    PressButton("Connect");
    std::vector<std::string> heard;
    const auto hears = [&](const char* text) {
        return game.Until(
            [&] {
                engine::Log(text);
                for (const auto& message : peer.Update())
                    if (const auto* const line = message.data["message"].If<std::string>()) heard.push_back(*line);
                return std::ranges::count(heard, text) > 0;
            },
            2);
    };
    EXPECT_TRUE(hears("hello"));
    EXPECT_TRUE(Row("Connected"));
    auto& settings = *Settings::DebugUserSettings::Instance();
    settings.AdminServerRemoteLog = false;
    EXPECT_FALSE(hears("a secret of this device"));
    settings.AdminServerRemoteLog = true;
    EXPECT_TRUE(hears("hello again"));
    AdminRemoteClientMenu::Disconnect();
    EXPECT_TRUE(Row("Not connected"));
    EXPECT_TRUE(game.Until([&] { return peer.Update(), peer.HasEnded(); }));
}

/// Whoever tells others something must not wait for them.
TEST(CommandService, IsMissedByNobodyOnTheWayToTheLobby) {
    test_support::StartedGame game;
    const auto usual = test_support::StandIns::inject;
    test_support::StandIns::inject = [usual] {
        usual();
        IOC::ActiveContainer::Inject<Events::ICommandService>(
            std::make_shared<Kestrow::SDK::Services::Command::FakeCommandService>());
    };
    game.Start();
    EXPECT_TRUE(game.ComesToLobby());
    EXPECT_THAT(game.app.errors, testing::IsEmpty());
}

TEST(DebugUserSettingsTest, KeepProfilesInAnyLetterCase) {
    Settings::DebugUserSettings settings;
    settings.Deserialize({});
    EXPECT_EQ(settings.Profile()->profileName, "Custom");
    EXPECT_EQ(settings.ProfileNames().front(), "Custom");
    Settings::DebugUserSettings untouched;
    untouched.Deserialize(settings.Serialize(true));
    EXPECT_EQ(untouched.Profile()->profileName, "Custom") << "in every run before the first choice";
    settings.EnableLog("kestrowlib.commonlogcategories.chat", true);
    Settings::DebugUserSettings next;
    next.Deserialize(settings.Serialize(false));
    next.UseLastProfile();
    EXPECT_TRUE(KWLog::IsEnabled("kestrowlib.commonlogcategories.chat")) << "switched on by hand in the last run";
    next.ChangeProfile("HTTP");
    next.EnableLog("kestrowlib.commonlogcategories.chat", true);
    Settings::DebugUserSettings third;
    third.Deserialize(next.Serialize(true));
    third.UseLastProfile();
    EXPECT_TRUE(KWLog::IsEnabled("kestrowlib.commonlogcategories.chat")) << "beside what the game has ready";
    EXPECT_TRUE(KWLog::IsEnabled("kestrowlib.commonlogcategories.http"));
    ASSERT_TRUE(settings.FindProfile("ALL"));
    settings.NewProfile("Mine", {"kestrowlib.commonlogcategories.http"});
    settings.NewProfile("mine", {});
    settings.EnableLog("kestrowlib.commonlogcategories.ui", true);
    const engine::Table kept = settings.Serialize(false);
    Settings::DebugUserSettings later;
    later.Deserialize(kept);
    later.Deserialize(kept);
    EXPECT_EQ(std::ranges::count(later.ProfileNames(), "Mine"), 1);
    ASSERT_TRUE(later.FindProfile("MINE"));
    EXPECT_TRUE(later.FindProfile("mine")->IsLogEnabled("KestrowLib.CommonLogCategories.HTTP"));
    EXPECT_EQ(later.Profile()->profileName, "Mine");
    EXPECT_TRUE(later.FindProfile("Custom")->IsLogEnabled("kestrowlib.commonlogcategories.ui"));
    later.EnableLog("kestrowlib.commonlogcategories.ui", false);
    KWLog::DisableAll();
    later.UseLastProfile();
    EXPECT_EQ(KWLog::EnabledCategories().size(), 1u) << "the log goes on with what was chosen";
    later.DeleteProfile();
    EXPECT_FALSE(later.FindProfile("Mine"));
    later.ForgetProfile();
    later.UseLastProfile();
    EXPECT_TRUE(KWLog::EnabledCategories().empty());
}

}  // namespace
}  // namespace KestrowLib

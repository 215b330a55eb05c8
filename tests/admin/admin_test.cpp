#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/features/admin/admin_line.h"
#include "client/features/admin/admin_menu.h"
#include "client/features/admin/debug_user_settings.h"
#include "client/features/admin/general_menu.h"
#include "client/features/admin/tester_menus.h"
#include "client/features/game_client/game_client.h"
#include "client/servers/settings/server/feature.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "client/shell/travel/traveler.h"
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

    test_support::StartedGame game;
};

TEST_F(AdminWindowTest, DoesntExistForPlayers) {
    Enter(false);
    Prefs::Set(AdminStoreMenu::GetPropKey(AdminStoreMenu::FAIL_PURCHASE_KEY), true);
    IAdminMenu::Current().Open(true, true);
    EXPECT_FALSE(AdminMenu::IsOpen());
    EXPECT_FALSE(IAdminMenu::Current().UsePurchaseFailed()) << "left behind by somebody else on this device";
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
        game.Until([] { return false; }, 0.3);
    }
    AdminMenu::Close();
    game.app.Step(2);
    EXPECT_TRUE(SceneMutexes::Current().MiniGame.IsOpen());
    EXPECT_TRUE(AdminMenu::CanOpen());
    EXPECT_THAT(game.app.errors, testing::IsEmpty());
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
    AdminGameMenu::ResetAll();
    EXPECT_EQ(features.IsEnabled(name), before);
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
    NetAdminServer server(0, "127.0.0.1");
    server.Init("AdminServer");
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
    Peer greedy(server.Port()), strange(server.Port());
    greedy.SendFrame("half", 2'000'000'000);
    strange.SendFrame("", 0, 77);
    EXPECT_TRUE(isThrownOut(greedy) && isThrownOut(strange));
    EXPECT_EQ(server.ConnectedClients(), 1u);

    game.server.People().Find(IGameClient::Current().GetPlayerKestrowId())->isAdmin = false;
    GameClient::Get()->Reconnect();
    ASSERT_TRUE(game.Until([] { return !IGameClient::Current().IsPlayerAdmin(); }));
    Peer late(server.Port());
    EXPECT_TRUE(isThrownOut(late));
    EXPECT_THAT(answer(peer, cases[0].message), HasSubstr(R"("type":1)"));
    server.Close();
    EXPECT_FALSE(server.IsListening());
}

TEST(DebugUserSettingsTest, KeepProfilesInAnyLetterCase) {
    Settings::DebugUserSettings settings;
    settings.Deserialize({});
    EXPECT_EQ(settings.Profile()->profileName, "Custom");
    EXPECT_EQ(settings.ProfileNames().front(), "Custom");
    ASSERT_TRUE(settings.FindProfile("ALL"));
    settings.NewProfile("Mine", {"kestrowlib.commonlogcategories.http"});
    settings.NewProfile("mine", {});
    const engine::Table kept = settings.Serialize(false);
    Settings::DebugUserSettings later;
    later.Deserialize(kept);
    later.Deserialize(kept);
    EXPECT_EQ(std::ranges::count(later.ProfileNames(), "Mine"), 1);
    ASSERT_TRUE(later.FindProfile("MINE"));
    EXPECT_TRUE(later.FindProfile("mine")->IsLogEnabled("KestrowLib.CommonLogCategories.HTTP"));
    EXPECT_EQ(later.Profile()->profileName, "Mine");
    later.DeleteProfile();
    EXPECT_FALSE(later.FindProfile("Mine"));
}

}  // namespace
}  // namespace KestrowLib

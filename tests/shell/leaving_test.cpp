#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_game_client.h"
#include "client/screens/views/kit/button.h"
#include "client/servers/settings/records/audio_user_settings.h"
#include "client/shell/travel/traveler.h"
#include "engine/input/button.h"
#include "engine/input/input.h"
#include "engine/render/text_renderer.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using engine::SceneObject;
using sandbox::Mishap;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// A guest in the lobby who is about to go.
class Leaving : public testing::Test {
protected:
    Leaving() {
        game.Start();
        EXPECT_TRUE(ComesTo("LobbyScene"));
        account = IGameClient::Current().GetPlayerKestrowId();
    }
    bool ComesTo(const std::string& scene, double seconds = 30) {
        return game.Until([&] { return game.IsIn(scene) && !Traveler::IsTraveling(); }, seconds);
    }
    void Wait(double seconds) { game.Run(seconds); }
    bool Press(const char* path, const char* scene = "match") {
        Wait(0.5);
        const SceneObject* const part = Part(path, scene);
        if (!part) return false;
        if (auto* const button = part->Get<engine::TapButton>())
            button->Tap();
        else
            part->Get<Kestrow::SDK::UI::Button>()->Click();
        return true;
    }
    void PressBack() {
        game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
        Wait(0.5);
    }
    SceneObject* Part(const char* path, const char* scene = "match") {
        const engine::Scene* const found = game.app->Scenes().Find(scene);
        return found ? found->Find(path) : nullptr;
    }
    bool IsShown(const char* path, const char* scene = "match") {
        const SceneObject* const part = Part(path, scene);
        return part && part->IsActiveInHierarchy();
    }
    void Answer(const std::string& command, Mishap mishap) {
        game.server.Options().mishap = [=](const std::string& asked) {
            return asked == command ? mishap : Mishap::None;
        };
    }
    void SitDown() {
        game.SitDown();
        ASSERT_TRUE(ComesTo("GameScene"));
    }
    /// At the server.
    bool HasSeat() { return game.server.FindMatch(*game.server.People().Find(account)) != nullptr; }

    test_support::StartedGame game;
    std::int64_t account = 0;
};

TEST_F(Leaving, TheAccountIsAskedForAndSavesWhatWasSet) {
    const auto isSaved = [this] {
        return std::ranges::any_of(game.backend.Calls(), [](const sandbox::BackendCall& call) {
            return call.method == "POST" && call.path.starts_with("/web/user/config") &&
                   call.query["property"] == engine::Value("prefs#2");
        });
    };
    Wait(1);
    ASSERT_TRUE(Press("Front/Safe/Header/Options", "LobbyScene"));
    Settings::AudioUserSettings::Instance()->SetMusicEnabled(false);
    ASSERT_TRUE(Press("Options/Card/Account/logout", "options"));
    EXPECT_THAT(game.player->answers, ElementsAre("Log out", "Cancel"));
    game.player->Answer(1);
    Wait(1);
    EXPECT_TRUE(game.IsIn("LobbyScene") && game.IsConnected());
    EXPECT_FALSE(isSaved());

    ASSERT_TRUE(Press("Options/Card/Account/logout", "options"));
    game.player->Answer(0);
    EXPECT_TRUE(ComesTo("LoginScene"));
    EXPECT_TRUE(isSaved()) << "the next one to play may be somebody else";
    EXPECT_THAT(game.player->question, testing::Not(HasSubstr("server"))) << "nothing is wrong with it";
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST_F(Leaving, AMatchForAnotherAccountCostsTheStake) {
    SitDown();
    ASSERT_TRUE(Press("Front/Top/Menu/Open"));
    ASSERT_TRUE(Press("Front/Top/Menu/Panel/Lines/Options"));
    ASSERT_TRUE(Press("Options/Card/Buttons/ButtonLogout", "configuration"));
    ASSERT_TRUE(game.Until([this] { return IsShown("Front/ExitQuestion/Panel"); }));
    const auto* const cost = Part("Front/ExitQuestion/Panel/Card/Cost")->Get<engine::TextRenderer>();
    EXPECT_THAT(cost->Text(), HasSubstr("100 coins"));
    EXPECT_TRUE(HasSeat()) << "until the player has agreed";
    ASSERT_TRUE(Press("Front/ExitQuestion/Panel/Card/Leave"));
    EXPECT_TRUE(ComesTo("LoginScene"));
    EXPECT_FALSE(HasSeat());
}

/// The server may refuse, or say nothing at all.
TEST_F(Leaving, TheWaitingRoomIsPossibleInTheEnd) {
    game.server.Options().botDelay = std::chrono::hours(1);
    SitDown();
    ASSERT_TRUE(game.Until([this] { return IsShown("Root/Ground/View/Exit", "MatchmakingPopup"); }));
    Answer("room.lobby", Mishap::Refused);
    PressBack();
    EXPECT_TRUE(game.IsIn("GameScene"));
    EXPECT_TRUE(game.app->Scenes().FindObject("Toast")) << "the player is told";

    Answer("room.lobby", Mishap::Ignored);
    ASSERT_TRUE(Press("Root/Ground/View/Exit", "MatchmakingPopup"));
    EXPECT_TRUE(ComesTo("LobbyScene", 10));
    EXPECT_TRUE(HasSeat());
    Answer("", Mishap::None);
    EXPECT_TRUE(game.Until([this] { return !HasSeat(); }, 20)) << "it is told again";
    Wait(5);
    EXPECT_TRUE(game.IsIn("LobbyScene"));
}

/// The line is dead, or stands still, and the opponent comes before it is back.
TEST_F(Leaving, TheWaitingRoomCostsNothingThoughTheMatchBegins) {
    const sandbox::Account& player = *game.server.People().Find(account);
    auto& network = game.server.Network();
    for (const bool isDead : {true, false}) {
        SCOPED_TRACE(isDead);
        game.server.Options().botDelay = std::chrono::seconds(isDead ? 12 : 6);
        SitDown();
        ASSERT_TRUE(game.Until([this] { return IsShown("Root/Ground/View/Exit", "MatchmakingPopup"); }));
        Wait(2);
        game.server.Options().mishap = [&, isDead, user = network.FindUser(player.nickname)](const std::string& asked) {
            const bool isLost = isDead && asked == "room.lobby" && network.FindUser(player.nickname) == user;
            return isLost ? Mishap::Ignored : Mishap::None;
        };
        network.faults.isStalled = true;
        PressBack();
        ASSERT_TRUE(ComesTo("LobbyScene", 10));
        ASSERT_TRUE(
            game.Until([&] { return game.server.FindMatch(player)->IsRunning() && game.IsConnected() != isDead; }));
        EXPECT_EQ(player.coins, 9'900);

        network.faults.isStalled = false;
        EXPECT_TRUE(game.Until([this] { return !HasSeat(); }, 20));
        EXPECT_FALSE(game.Until([this] { return game.IsIn("GameScene"); }, 3)) << "nobody is led back to the table";
        EXPECT_EQ(player.coins, 10'000);
    }
}

/// The server has heard nothing, and the line breaks right after it was told again; or the player wants to play after
/// all.
TEST_F(Leaving, TheWaitingRoomIsForgottenOnlyByWhoeverSitsDownAgain) {
    for (const bool sitsDownAgain : {false, true}) {
        SCOPED_TRACE(sitsDownAgain);
        game.server.Options().botDelay = std::chrono::hours(1);
        SitDown();
        ASSERT_TRUE(game.Until([this] { return IsShown("Root/Ground/View/Exit", "MatchmakingPopup"); }));
        int told = 0;
        game.server.Options().mishap = [&](const std::string& asked) {
            return asked == "room.lobby" && ++told ? Mishap::Ignored : Mishap::None;
        };
        PressBack();
        ASSERT_TRUE(ComesTo("LobbyScene", 10));
        if (sitsDownAgain) {
            Answer("", Mishap::None);
            SitDown();
            Wait(60);
            EXPECT_TRUE(HasSeat() && game.IsIn("GameScene"));
        } else {
            ASSERT_TRUE(game.Until([&] { return told == 2; }, 20));
            Answer("", Mishap::None);
            game.server.Network().Cut(*game.server.Network().FindUser(IGameClient::Current().MySelf()->name));
            EXPECT_TRUE(game.Until([this] { return !HasSeat(); }, 4));
            EXPECT_TRUE(ComesTo("LobbyScene"));
        }
    }
}

/// Nobody is told that their match has ended who left it, or for whom it never began.
TEST_F(Leaving, IsNoNewsForWhoeverWantedIt) {
    for (const bool hasBegun : {true, false}) {
        game.server.Options().botDelay = std::chrono::seconds(hasBegun ? 0 : 3600);
        SitDown();
        ASSERT_TRUE(game.Until([&] { return (game.app->Scenes().Find("MatchmakingPopup") == nullptr) == hasBegun; }));
        if (hasBegun) {
            PressBack();
            ASSERT_TRUE(Press("Front/ExitQuestion/Panel/Card/Leave"));
        }
        game.app->Pause(true);  // the phone is put away at once, and the line lost
        game.PassTime(40);
        game.app->Pause(false);
        ASSERT_TRUE(ComesTo("LobbyScene"));
        Wait(3);
        const SceneObject* const news = game.app->Scenes().FindObject("News");
        EXPECT_FALSE(news && news->IsActiveInHierarchy()) << hasBegun;
    }
}

/// It is still seen for a moment then.
TEST_F(Leaving, TheWaitingRoomEndsWithTheStartOfTheMatch) {
    SitDown();
    const auto hasBegun = [this] {
        auto* const match = game.server.FindMatch(*game.server.People().Find(account));
        return match && match->TheMatch().Current().state != sandbox::rules::State::NewGame;
    };
    ASSERT_TRUE(game.Until(hasBegun));
    for (int i = 0; i < 8; ++i) {
        PressBack();
        ASSERT_TRUE(HasSeat()) << "nobody was asked";
    }
    EXPECT_TRUE(game.IsIn("GameScene"));
}

/// From silence to a line that is lost, and back.
TEST_F(Leaving, TheLineTellsThePlayerWhy) {
    SitDown();
    Wait(3);
    EXPECT_FALSE(IsShown("Front/Safe/Silence/Notice"));
    game.server.Network().faults.isStalled = true;
    EXPECT_TRUE(game.Until([this] { return IsShown("Front/Safe/Silence/Notice"); }, 5));
    game.server.Network().faults.isStalled = false;
    EXPECT_TRUE(game.Until([this] { return !IsShown("Front/Safe/Silence/Notice"); }, 5));

    game.server.Network().faults.isStalled = true;
    ASSERT_TRUE(game.Until([] { return !test_support::StartedGame::IsConnected(); }, 20));
    const SceneObject* const loading = game.app->Scenes().FindObject("LoadingScreen");
    ASSERT_TRUE(loading && loading->IsActive());
    EXPECT_EQ(loading->FindChild("LoadingText")->FindChild("Text")->Get<engine::TextRenderer>()->Text(),
              "The connection is lost. Trying again…");
    PressBack();
    EXPECT_FALSE(IsShown("Front/ExitQuestion/Panel")) << "nothing opens behind it";
    ASSERT_TRUE(game.Until([this] { return !game.player->question.empty(); }, 60));
    EXPECT_THAT(game.player->answers, ElementsAre("OK", "Cancel"));
}

}  // namespace
}  // namespace KestrowLib

#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_loading_popup.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/accounts/login_popups.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/rewards/chests/chests_manager.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/settings/prefs.h"
#include "client/shell/travel/traveler.h"
#include "engine/files/program_folders.h"
#include "sandbox/goods/goods.h"
#include "sandbox/rewards/chests.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using sandbox::BackendCall;
using sandbox::CallMishap;
using test_support::StartedGame;
using testing::HasSubstr;
using testing::IsEmpty;

class Logins : public testing::Test {
protected:
    bool Arrives(StartedGame& game, const std::string& scene, double seconds = 20) {
        return game.Until([&] { return game.IsIn(scene) && !Traveler::IsTraveling(); }, seconds);
    }
    static sandbox::Account& Me(StartedGame& game) {
        return *game.server.People().Find(IGameClient::Current().GetPlayerKestrowId());
    }
    /// The session can't go on: the player has to log in again.
    static void ThrowOut(StartedGame& game) {
        auto& network = game.server.Network();
        network.RemoveUser(*network.FindUser(IGameClient::Current().MySelf()->name));
    }
    /// For whom the backend takes the player.
    static std::int64_t AccountOfToken(StartedGame& game) {
        const auto* const player = game.backend.Players().FindByToken(ConnectionHelpers::GetAuthTokenString());
        return player ? player->account : 0;
    }
    static std::ptrdiff_t CountCalls(StartedGame& game, const std::string& path) {
        return std::ranges::count_if(game.backend.Calls(),
                                     [&](const BackendCall& call) { return call.path.starts_with(path); });
    }
};

/// The game server's password isn't the player's, who needn't hear of a new one.
TEST_F(Logins, TakeNewCredentialsWhenTheGameServerRefusesTheOldOnes) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(Arrives(game, "LobbyScene"));
    Me(game).password = "another one";
    ThrowOut(game);
    ASSERT_TRUE(game.Until([] { return !StartedGame::IsConnected(); }));
    EXPECT_TRUE(game.Until(StartedGame::IsConnected));
    game.Run(1);
    EXPECT_TRUE(ConnectionHelpers::IsConnectedAndLoggedInToGameServer());
    EXPECT_THAT(game.player->question, IsEmpty());
}

/// Credentials that never fit lead to the login, not to a thousand tries.
TEST_F(Logins, EndWhenTheGameServerRefusesAlsoTheNewCredentials) {
    StartedGame game;
    int passwords = 0;
    const auto changePassword = [&] {
        if (auto* me = game.server.People().Find(1)) me->password = "number " + std::to_string(++passwords);
        return false;
    };
    game.Start();
    ASSERT_TRUE(game.Until([&] { return changePassword() || game.IsIn("LoginScene"); }));
    EXPECT_LE(CountCalls(game, "/web/login/session"), 2);
    ASSERT_TRUE(Arrives(game, "LoginScene"));
    ASSERT_TRUE(game.Tap("Guest"));
    EXPECT_TRUE(Arrives(game, "LobbyScene"));
}

/// As when the player has deleted the account, or changed the password, elsewhere.
TEST_F(Logins, EndWhereverThePlayerIsWhenTheyAreWithdrawn) {
    for (const bool isPlaying : {false, true}) {
        SCOPED_TRACE(isPlaying);
        StartedGame game;
        game.Start();
        ASSERT_TRUE(Arrives(game, "LobbyScene"));
        if (isPlaying) StartedGame::SitDown();
        ASSERT_TRUE(!isPlaying || Arrives(game, "GameScene"));
        game.backend.Players().Rename("guest of the test", "somebody else");  // and the token with it
        Me(game).password = "another one";
        const auto before = CountCalls(game, "/web/login/session");
        ThrowOut(game);
        ASSERT_TRUE(Arrives(game, "LoginScene"));
        EXPECT_LE(CountCalls(game, "/web/login/session") - before, 2);
        EXPECT_FALSE(ConnectionHelpers::IsValidKwToken());
        ASSERT_TRUE(
            game.Until([&] { return game.player->question.find("isn't valid any more") != std::string::npos; }));
        game.player->Answer(0);
        game.player->Answer(0);  // the terms
        ASSERT_TRUE(game.Tap("Guest"));
        EXPECT_TRUE(Arrives(game, "LobbyScene"));
    }
}

/// Nobody who has played for years may find the door of new players because the backend stumbles.
TEST_F(Logins, OfKnownPlayersOutliveWhatTheBackendSaysByMistake) {
    using Kind = CallMishap::Kind;
    for (const CallMishap& mishap : {CallMishap{.kind = Kind::Dropped}, CallMishap{.kind = Kind::WebPage},
                                     CallMishap{.kind = Kind::RefusedWithoutBody, .status = 500},
                                     CallMishap{.kind = Kind::Refused, .status = 404}}) {
        SCOPED_TRACE(int(mishap.kind));
        StartedGame game;
        bool isBroken = true;
        game.backend.Options().mishap = [&](const BackendCall& call) {
            return isBroken && call.path.starts_with("/web/login/session") ? mishap : CallMishap();
        };
        game.Start();
        for (int tries = 0; tries < 3; ++tries) {
            ASSERT_TRUE(game.Until([&] { return !game.player->question.empty(); }));
            EXPECT_TRUE(game.IsIn("EntryScene"));
            isBroken = tries < 2;
            game.player->Answer(0);
        }
        EXPECT_TRUE(Arrives(game, "LobbyScene"));
        EXPECT_EQ(IGameClient::Current().GetPlayerKestrowId(), 1);
    }
}

/// The login has been left already when the player changes their mind.
TEST_F(Logins, CanBeTakenBackAtEachMoment) {
    for (int frames = 1; frames < 60; frames += 4) {
        SCOPED_TRACE(frames);
        StartedGame game(false);
        game.Start();
        ASSERT_TRUE(Arrives(game, "LoginScene"));
        game.player->Answer(0);
        ASSERT_TRUE(game.Tap("Guest"));
        game.Run(frames * 0.02);
        ConnectionHelpers::ForceDisconnect(false);
        game.Run(5);
        ASSERT_TRUE(Arrives(game, "LoginScene"));
        EXPECT_THAT(game.player->question, testing::Not(HasSubstr("login didn't work")));
        if (!game.player->question.empty()) game.player->Answer(0);
        ASSERT_TRUE(game.Tap("Guest"));
        EXPECT_TRUE(Arrives(game, "LobbyScene"));
    }
}

TEST_F(Logins, AreTriedAgainWhenThePlayerWantsThat) {
    StartedGame game(false);
    game.backend.Faults().Set("/web/login/guest/token", {.kind = CallMishap::Kind::Refused, .status = 500});
    game.Start();
    ASSERT_TRUE(Arrives(game, "LoginScene"));
    game.player->Answer(0);
    const auto fails = [&] {
        return game.Until([&] { return game.player->question.find("didn't work") != std::string::npos; });
    };
    ASSERT_TRUE(game.Tap("Guest"));
    ASSERT_TRUE(fails());
    EXPECT_THAT(game.player->answers, testing::ElementsAre("Reconnect", "Cancel", "Help"));
    game.player->Answer(1);
    const auto tries = CountCalls(game, "/web/login/guest");
    game.Run(1);
    EXPECT_EQ(CountCalls(game, "/web/login/guest"), tries);
    ASSERT_TRUE(game.Tap("Guest"));
    ASSERT_TRUE(fails());
    game.backend.Faults().Clear();
    game.player->Answer(0);
    EXPECT_TRUE(Arrives(game, "LobbyScene"));
}

TEST_F(Logins, WorkAgainAfterAnyAnswer) {
    for (const char* const body : {"null", "[]", "true", "\"OK\""}) {
        SCOPED_TRACE(body);
        StartedGame game(false);
        game.backend.Faults().Set("/web/login/session/new", {.kind = CallMishap::Kind::Odd, .body = body}, 1);
        game.Start();
        ASSERT_TRUE(Arrives(game, "LoginScene"));
        game.player->Answer(0);
        ASSERT_TRUE(game.Tap("Guest"));
        ASSERT_TRUE(game.Until([&] { return game.player->question.find("didn't work") != std::string::npos; }));
        game.player->Answer(0);
        EXPECT_TRUE(Arrives(game, "LobbyScene"));
    }
}

/// Where the server wants guests to hear first what an account would give them.
TEST_F(Logins, OfGuestsBeginWithAnAdvice) {
    StartedGame game(false);
    game.ChangeServerProperties(R"("guest_login": {)", R"("show_initial_login_confirmation": true, )");
    game.backend.Faults().Set("/web/login/guest/token", {.kind = CallMishap::Kind::Refused, .status = 500});
    game.Start();
    ASSERT_TRUE(Arrives(game, "LoginScene"));
    game.player->Answer(0);
    const auto tap = [&](const char* name) {
        auto* const advice = Node::FindPopup<PopupLoginGuestAdvice>();
        Button* const button = advice ? advice->GetChildButton(name) : nullptr;
        if (button) button->OnTouched(*button);
        return button != nullptr;
    };
    for (const bool isClosed : {true, false}) {
        ASSERT_TRUE(game.Tap("Guest"));
        ASSERT_TRUE(game.Until([] { return Node::IsPopupOpen<PopupLoginGuestAdvice>(); }));
        game.Run(1);
        if (isClosed) Node::FindPopup<PopupLoginGuestAdvice>()->Close();
        game.Run(1);
    }
    ASSERT_TRUE(tap("ButtonGuestLogin"));
    ASSERT_TRUE(game.Until([&] { return game.player->question.find("didn't work") != std::string::npos; }));
    game.player->Answer(1);
    game.Run(1);
    game.backend.Faults().Clear();
    ASSERT_TRUE(tap("ButtonGuestLogin")) << "it is still there";
    EXPECT_TRUE(Arrives(game, "LobbyScene"));
    EXPECT_FALSE(Node::IsPopupOpen<PopupLoginGuestAdvice>());
    EXPECT_THAT(game.player->question, IsEmpty());
}

/// Where the server tries that out. Whoever reviews the game for a store is offered every login.
TEST_F(Logins, OfGuestsAreKeptFromHalfOfTheDevices) {
    for (const auto& [reviewed, isOffered] : {std::pair("-1", false), {"100000", true}, {"99000000", false}}) {
        StartedGame game(false);
        game.ChangeServerProperties(R"("guest_login": {)", R"("enable_guest_button_abtest": true, )");
        game.ChangeServerProperties(R"("game": {)", R"("review_version": )" + std::string(reviewed) + ", ");
        game.Start();
        ASSERT_TRUE(Arrives(game, "LoginScene"));
        EXPECT_EQ(game.Tap("Guest"), isOffered) << reviewed;
    }
}

TEST_F(Logins, BelongToTheFirstOfTwoFingers) {
    StartedGame game(false);
    game.Start();
    ASSERT_TRUE(Arrives(game, "LoginScene"));
    game.player->Answer(0);
    ASSERT_TRUE(game.Tap("Guest"));
    game.Tap("Facebook");
    // The other finger may be slow.
    ASSERT_TRUE(game.Until([] { return ConnectionHelpers::IsConnectedAndLoggedInToGameServer(); }));
    if (game.IsIn("LoginScene")) game.Tap("Facebook");
    EXPECT_TRUE(Arrives(game, "LobbyScene"));
    EXPECT_THAT(game.player->question, IsEmpty());
}

/// The backend may be gone at the very moment when a new player agrees. Known players don't see the terms again.
TEST_F(Logins, TellTheBackendThatTheTermsAreAcceptedUntilItHasHeard) {
    StartedGame game(false);
    game.backend.Faults().Set("*/accept", {.kind = CallMishap::Kind::Refused, .status = 500});
    game.Start();
    ASSERT_TRUE(Arrives(game, "LoginScene"));
    game.player->Answer(0);
    ASSERT_TRUE(game.Tap("Guest"));
    ASSERT_TRUE(Arrives(game, "LobbyScene"));
    const auto refused = CountCalls(game, "/web/user/tos/");
    game.backend.Faults().Clear();
    for (int logins = 0; logins < 2; ++logins) {
        ThrowOut(game);
        ASSERT_TRUE(game.Until([] { return !StartedGame::IsConnected(); }));
        ASSERT_TRUE(game.Until(StartedGame::IsConnected));
        game.Run(1);
        EXPECT_EQ(CountCalls(game, "/web/user/tos/"), refused + 1);
    }
}

/// The device's calendar may be wrong, and who plays on for months is asked for nothing.
TEST_F(Logins, EndByTheServersWordAlone) {
    StartedGame game(false);
    game.Start();
    ASSERT_TRUE(Arrives(game, "LoginScene"));
    game.player->Answer(0);
    ASSERT_TRUE(game.Tap("Guest"));
    ASSERT_TRUE(Arrives(game, "LobbyScene"));
    const std::int64_t account = IGameClient::Current().GetPlayerKestrowId();
    const auto logins = CountCalls(game, "/web/login/guest/token");
    game.app.wallClock->now += std::int64_t(60) * 86'400'000;
    StartedGame::SitDown();
    ASSERT_TRUE(Arrives(game, "GameScene"));
    auto& network = game.server.Network();
    network.faults.refusesConnections = true;
    network.Cut(*network.FindUser(IGameClient::Current().MySelf()->name));
    game.Run(8);
    network.faults.refusesConnections = false;
    ASSERT_TRUE(game.ComesBack());
    EXPECT_FALSE(game.IsIn("LoginScene"));
    game.Run(2);
    EXPECT_GT(CountCalls(game, "/web/login/guest/token"), logins) << "a fresh one, before the old one is refused";
    Prefs::Save(true);

    game.Kill();
    game.app.wallClock->now += std::int64_t(60) * 86'400'000;
    game.Start();
    ASSERT_TRUE(game.Until(StartedGame::IsConnected, 20));
    EXPECT_EQ(IGameClient::Current().GetPlayerKestrowId(), account);
}

/// The next player's own may not come: the backend is away for a moment.
TEST_F(Logins, BringNothingOfThePlayerBefore) {
    StartedGame game;
    game.backend.Goods().Grant(game.backend.Players().Find("guest of the test"), {sandbox::ChestItem});
    game.Start();
    ASSERT_TRUE(Arrives(game, "LobbyScene"));
    ASSERT_TRUE(game.Until([] { return ChestsManager::Current().Count() == 1; }));
    const std::string path = "/web/game/*/equipmentType";
    game.backend.Faults().Set(path, {.delay = std::chrono::seconds(20)}, 1);
    ChestsManager::Current().GetChests();
    game.Run(1);
    game.backend.Faults().Set(path, {.kind = CallMishap::Kind::Refused, .status = 500});
    ConnectionHelpers::ForceDisconnect(false);
    ASSERT_TRUE(Arrives(game, "LoginScene"));
    ASSERT_TRUE(game.Tap("Guest"));
    ASSERT_TRUE(Arrives(game, "LobbyScene"));
    EXPECT_EQ(ChestsManager::Current().Count(), 0);
    game.Run(20);
    EXPECT_EQ(ChestsManager::Current().Count(), 0);
}

/// Nobody reads them at each change of players, but the backend hears that each of them goes by them.
TEST_F(Logins, AskForTheTermsOnceOnEachDevice) {
    StartedGame game(false);
    game.Start();
    ASSERT_TRUE(Arrives(game, "LoginScene"));
    EXPECT_EQ(game.player->question, ILocales::Current().Get("system.tos.message"));
    game.player->Answer(0);
    for (std::size_t logins = 1; logins <= 2; ++logins) {
        ASSERT_TRUE(game.Tap("Guest"));
        ASSERT_TRUE(Arrives(game, "LobbyScene"));
        game.Run(1);
        EXPECT_EQ(std::size_t(CountCalls(game, "/web/user/tos/")), logins);
        ConnectionHelpers::ForceDisconnect(false);
        ASSERT_TRUE(Arrives(game, "LoginScene"));
        EXPECT_THAT(game.player->question, IsEmpty());
    }
}

/// Some kits of social networks never tell that their pages were left, and others do when the player is somebody else
/// already.
TEST_F(Logins, EndWithTheNetworksPages) {
    enum class End { Return, LogOut };
    for (const End end : {End::Return, End::LogOut}) {
        SCOPED_TRACE(int(end));
        StartedGame game(false);
        game.Start();
        ASSERT_TRUE(Arrives(game, "LoginScene"));
        game.player->Answer(0);
        ASSERT_TRUE(game.Tap("Facebook"));
        const auto isAsked = [&] { return game.player->question == ILocales::Current().Get("Social.StandIn.Network"); };
        ASSERT_TRUE(game.Until(isAsked));
        if (end == End::Return) {
            game.app->Pause(true);
            game.PassTime(20);
            game.app->Pause(false);
        } else {
            ConnectionHelpers::ForceDisconnect(false);
            game.Run(3);
        }
        ASSERT_TRUE(game.Until([] { return !ILoadingPopup::Current().IsLoadingShown(); }, 15));
        ASSERT_TRUE(game.Tap("Guest"));
        ASSERT_TRUE(Arrives(game, "LobbyScene"));
        ASSERT_TRUE(isAsked());
        game.player->Answer(0);
        game.Run(2);
        EXPECT_EQ(AccountOfToken(game), IGameClient::Current().GetPlayerKestrowId());
    }
}

/// Whom the network knows may be somebody else: a guest who shows them their friends, or another member of the family.
TEST_F(Logins, StayWhenTheNetworkIsNeededForSomethingElse) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(Arrives(game, "LobbyScene"));
    const auto isUnderstood = [&](int& answers) {
        return game.Until([&] {
            if (!game.player->question.empty()) game.player->Answer(0);
            return answers > 0;
        });
    };
    int lists = 0;
    FacebookController::Current().ListInvitableFriends(
        FacebookController::OnResult::Free([&](const SocialResult&) { ++lists; }), {});
    ASSERT_TRUE(isUnderstood(lists));
    EXPECT_EQ(AccountOfToken(game), IGameClient::Current().GetPlayerKestrowId());

    int merges = 0, logins = 0;
    ConnectionHelpers::MergeToFacebook(engine::Delegate<void()>::Free([&] { ++merges; }));
    ASSERT_TRUE(isUnderstood(merges));
    IOC::ActiveContainer::Resolve<IFacebookSigningService>()->Logout();
    game.backend.Players().Rename(game.backend.Players().FindByToken(ConnectionHelpers::GetAuthTokenString())->secret,
                                  "facebook:somebody else", true);
    FacebookController::Current().EnsureLoggedIn(FacebookController::OnDone::Free([&] { ++logins; }), "", "");
    ASSERT_TRUE(isUnderstood(logins));
    EXPECT_EQ(AccountOfToken(game), IGameClient::Current().GetPlayerKestrowId());
}

/// A language that has some of their texts has all of them.
TEST(Terms, SpeakOneLanguage) {
    for (const auto& file : std::filesystem::directory_iterator(engine::DefaultAssetsFolder() + "/texts")) {
        const std::string texts = "\n" + test_support::ReadFile(file.path());
        int known = 0;
        for (const char* const key : {"system.tos.title", "system.tos.message", "system.tos.button",
                                      "system.privacy.button", "System.Buttons.Accept"})
            known += texts.find("\n" + std::string(key) + "=") != texts.npos;
        EXPECT_TRUE(known == 0 || known == 5) << file.path() << " has " << known;
    }
}

/// What somebody asked for isn't done when another server has the player in the end.
TEST_F(Logins, StayOnTheirServerWhenAnotherOneIsRefused) {
    StartedGame game;
    game.backend.Options().mishap = [](const BackendCall& call) {
        const bool isRefused = call.query["forceServer"] == engine::Value("7");
        return isRefused ? CallMishap{.kind = CallMishap::Kind::Refused, .status = 404} : CallMishap();
    };
    game.Start();
    ASSERT_TRUE(Arrives(game, "LobbyScene"));
    for (const auto& [host, isThere] : {std::pair(7, false), std::pair(1, true)}) {
        std::optional<bool> success;
        IConnectionStateService::Current().MigrateHost(
            host, engine::Delegate<void(bool)>::Free([&](bool isMoved) { success = isMoved; }));
        ASSERT_TRUE(game.Until([&] { return success.has_value(); }));
        EXPECT_EQ(*success, isThere);
        EXPECT_TRUE(game.Until(StartedGame::IsConnected));
        EXPECT_THAT(game.player->question, IsEmpty());
    }
}

/// Else what was meant for the other server would go along with the next player's login.
TEST_F(Logins, TellThatNobodyComesToAnotherServerWhoHasLoggedOutMeanwhile) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(Arrives(game, "LobbyScene"));
    game.backend.Faults().Set("*/game/server", {.delay = std::chrono::seconds(2)}, 1);
    std::optional<bool> success;
    IConnectionStateService::Current().MigrateHost(
        1, engine::Delegate<void(bool)>::Free([&](bool isMoved) { success = isMoved; }));
    IConnectionStateService::Current().FullDisconnect(false);
    EXPECT_TRUE(game.Until([&] { return success.has_value(); }));
    EXPECT_FALSE(success.value_or(true));
}

}  // namespace
}  // namespace KestrowLib

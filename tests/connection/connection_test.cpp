#include <gmock/gmock.h>

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/accounts/nickname.h"
#include "client/features/accounts/nickname_view.h"
#include "client/features/accounts/popup_change_nick.h"
#include "client/screens/legacy_ui/popups/popup_generic.h"
#include "client/screens/legacy_ui/texts/text_field.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/connection/social/social_logins.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/users/user_variables.h"
#include "engine/base/random.h"
#include "engine/net/multiplayer_client.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using sandbox::BackendCall;
using sandbox::CallMishap;
using test_support::StartedGame;

/// Wherever it stands, a tap leads on: on the login scene to be a guest, in a dialog to its first answer.
bool GetsIn(StartedGame& game, double seconds = 240) {
    return game.Until(
        [&] {
            if (!game.player->question.empty()) game.player->Answer(0);
            if (game.IsIn("LoginScene")) game.Tap("Guest");
            return game.IsIn("LobbyScene") && StartedGame::IsConnected();
        },
        seconds);
}

/// Servers that fail, lines that break, players who say yes or no, pauses in between. Whatever happened, once the
/// servers work the player gets in.
TEST(Connection, NeverEndsNowhere) {
    for (const std::uint64_t seed : {1, 3, 8, 11}) {
        SCOPED_TRACE(seed);
        engine::Random random(seed);
        StartedGame game(seed % 2 == 0);
        bool isFaulty = true;
        game.backend.Options().mishap = [&](const BackendCall&) {
            if (!isFaulty || random.Below(3) > 0) return CallMishap();
            const int status[] = {401, 404, 500, 503};
            return CallMishap{.kind = CallMishap::Kind::Refused, .status = status[random.Below(4)]};
        };
        game.Start();
        for (int i = 0; i < 40; ++i) {
            game.Run(0.2 + random.Below(20) * 0.2);
            if (!game.player->question.empty()) game.player->Answer(random.Below(int(game.player->answers.size())));
            auto& network = game.server.Network();
            switch (random.Below(6)) {
                case 0:
                    game.Tap("Guest");
                    break;
                case 1:
                    network.faults.refusesConnections = !network.faults.refusesConnections;
                    break;
                case 2:
                    if (const auto me = IGameClient::Current().MySelf())
                        if (const auto user = network.FindUser(me->name)) network.Cut(*user);
                    break;
                case 3:
                    game.app->Pause(true);
                    game.app->Pause(false);
                    break;
                default:
                    break;
            }
        }
        isFaulty = false;
        game.server.Network().faults = {};
        EXPECT_TRUE(GetsIn(game)) << game.app->Scenes().Active().Name() << " " << game.player->question;
    }
}

TEST(Connection, EndsWhereTheLobbyCantBeLoadedAndThePlayerGivesUp) {
    StartedGame game(false);
    bool isFaulty = true;
    game.backend.Options().mishap = [&](const BackendCall& call) {
        const bool isRefused = isFaulty && call.path.ends_with(".bundle");
        return isRefused ? CallMishap{.kind = CallMishap::Kind::Refused, .status = 401} : CallMishap();
    };
    game.Start();
    const auto isAsked = [&] { return game.player->question.find("be loaded") != std::string::npos; };
    ASSERT_TRUE(game.Until([&] {
        if (!isAsked() && !game.player->question.empty()) game.player->Answer(0);
        if (game.IsIn("LoginScene")) game.Tap("Guest");
        return isAsked();
    }));
    game.player->Answer(1);
    isFaulty = false;
    EXPECT_TRUE(game.Until([&] {
        if (!game.player->question.empty()) game.player->Answer(0);
        return !StartedGame::IsConnected() && game.IsIn("LoginScene");
    }));
    EXPECT_TRUE(GetsIn(game));
}

/// Who closes the game because nothing works has one that ends.
TEST(Connection, CanBeGivenUpWhileItAsksWhetherTheServersAreClosed) {
    StartedGame game;
    bool isAsked = false;
    game.backend.Options().mishap = [&](const BackendCall& call) {
        isAsked = isAsked || call.path.ends_with("/maintenance");
        return CallMishap{.kind = isAsked ? CallMishap::Kind::Stalled : CallMishap::Kind::Refused};
    };
    game.Start();
    ASSERT_TRUE(game.Until([&] { return isAsked; }));
    game.Kill();
}

/// The line still looks whole, but nobody knows what became of it meanwhile. Also at the table the player goes on.
TEST(Connection, IsMadeAnewAfterALongPause) {
    StartedGame game;
    game.ChangeServerProperties(R"("game": {)", R"("reconnect_after_pause_ms": 10000,)");
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    int losses = 0;
    ConnectionEvents::OnLostConnection.AddListener({game, [&losses] { ++losses; }});
    for (const char* const scene : {"LobbyScene", "GameScene"}) {
        SCOPED_TRACE(scene);
        if (!game.IsIn(scene)) game.SitDown();
        ASSERT_TRUE(game.Until([&] { return game.IsIn(scene) && game.Get<IGameServerClient>().GetLastJoinedRoom(); }));
        for (const auto& [seconds, expected] : {std::pair(5, 0), {20, 1}}) {
            losses = 0;
            game.app->Pause(true);
            game.PassTime(seconds);
            game.app->Pause(false);
            EXPECT_EQ(losses, expected);
            ASSERT_TRUE(game.ComesBack());
        }
        EXPECT_TRUE(game.Until([&] { return game.IsIn(scene) && game.Get<IGameServerClient>().GetLastJoinedRoom(); }));
    }
}

/// A session is over after ten minutes. The login isn't, and nobody is asked anything unless the backend minds.
TEST(Connection, OutlivesTheSession) {
    for (const bool isMinded : {false, true}) {
        SCOPED_TRACE(isMinded);
        StartedGame game;
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        game.backend.Options().mishap = [isMinded](const BackendCall& call) {
            const bool isRefused = isMinded && call.path == "/web/game/server";
            return isRefused ? CallMishap{.kind = CallMishap::Kind::Refused, .status = 401} : CallMishap();
        };
        game.app->Pause(true);
        game.PassTime(900);
        game.app->Pause(false);
        EXPECT_EQ(game.Until([&] { return !game.player->question.empty(); }, 5), isMinded);
        game.backend.Options().mishap = {};
        // That the answer is an odd one first changes nothing.
        const CallMishap odd{.kind = CallMishap::Kind::Odd, .body = "null"};
        if (isMinded) game.backend.Faults().Set("/web/login/session/new", odd, 1);
        EXPECT_TRUE(game.ComesBack(5));
        EXPECT_TRUE(game.IsIn("LobbyScene"));
    }
}

/// The rest of the game may notice late that nobody answers.
TEST(Connection, IsMadeAnewUndisturbedByWhoeverMissesIt) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Run(1);
    auto& network = game.server.Network();
    network.RemoveUser(*network.FindUser(IGameClient::Current().MySelf()->name));
    network.faults.isStalled = true;
    ASSERT_TRUE(game.Until([] { return !StartedGame::IsConnected(); }));
    game.Run(1);
    for (int hints = 0; hints < 3; ++hints) {
        IConnectionStateService::Current().CheckMaintenance();
        game.Run(1);
    }
    network.faults.isStalled = false;
    EXPECT_TRUE(game.Until(StartedGame::IsConnected, 3));
    EXPECT_EQ(game.player->question, "");
    EXPECT_THAT(game.app.errors, testing::IsEmpty());
}

/// The silent line breaks before it counts as dead, and the next one is there soon.
TEST(Connection, IsNotEndedByWhatTheLastOneLeftUnanswered) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Run(1);
    auto& network = game.server.Network();
    network.faults.isStalled = true;
    IConnectionStateService::Current().CheckMaintenance();
    game.Run(1);
    network.RemoveUser(*network.FindUser(IGameClient::Current().MySelf()->name));
    ASSERT_TRUE(game.Until([] { return !StartedGame::IsConnected(); }));
    network.faults.isStalled = false;
    ASSERT_TRUE(game.Until(StartedGame::IsConnected, 3));
    EXPECT_FALSE(game.Until([] { return !StartedGame::IsConnected(); }, 8));
}

TEST(Connection, ForgetsAPlayerWhoLogsOutAndLetsTheNextOneIn) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    const std::int64_t first = IGameClient::Current().GetPlayerKestrowId();
    EXPECT_GT(first, 0);
    ConnectionHelpers::ForceDisconnect(false);
    ASSERT_TRUE(game.Until([&] { return game.IsIn("LoginScene"); }));
    EXPECT_FALSE(ConnectionHelpers::IsValidKwToken());
    EXPECT_EQ(ConnectionHelpers::GetAuthTokenString(), "");
    ASSERT_TRUE(GetsIn(game));
    EXPECT_NE(IGameClient::Current().GetPlayerKestrowId(), first) << "the device's own guest, not the stored login";
}

/// A new name and a new picture want it at the same time, while the lobby goes on asking for things.
TEST(Connection, LogsInAnewOnceForAllWhoAsk) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    int losses = 0, logins = 0;
    ConnectionEvents::OnLostConnection.AddListener({game, [&losses] { ++losses; }});
    ConnectionEvents::OnReloginComplete.AddListener({game, [&logins] { ++logins; }});
    ConnectionHelpers::ReloginToGameServer();
    const engine::GameServerObject nothing;
    StartedGame::Get<IGameServerClient>().Ask("lobby.timeserver", nothing);
    ConnectionHelpers::ReloginToGameServer();
    game.Run(2);
    EXPECT_EQ(logins, 1);
    EXPECT_EQ(losses, 0);
}

/// Each login puts the other device out. The one that nobody looks at gives in.
TEST(Connection, IsLeftToAnotherDeviceOfThePlayerUntilTheySayOtherwise) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    for (const bool isPaused : {true, false}) game.app->Pause(isPaused);
    game.Run(3);  // since they have looked at it, to take up the other one then
    const auto& me = *game.server.People().Find(IGameClient::Current().GetPlayerKestrowId());
    engine::MultiplayerClientFactory clients(
        {.open = game.server.Network().MemoryConnector(), .clock = game.server.Options().clock});
    std::shared_ptr<engine::IMultiplayerClient> other;
    int visits = 0;
    const auto playThereToo = [&] {
        if (!other || (visits > 0 && !other->IsConnected())) {
            other = clients.Create();
            other->Connect("sandbox", 1);
            while (!other->IsConnected()) game.ServeAll(), other->ProcessEvents();
            other->Send(engine::LoginRequest{me.user, me.password, "Rudivirod", {}});
            ++visits;
        }
        other->ProcessEvents();
        return false;
    };
    game.Until(playThereToo, 20);
    EXPECT_LE(visits, 4);
    EXPECT_TRUE(other->MySelf());
    ASSERT_THAT(game.player->answers, testing::SizeIs(2));
    other.reset();
    game.player->Answer(0);
    EXPECT_TRUE(game.ComesToLobby());
    EXPECT_EQ(game.player->question, "");
}

/// The screen never sleeps while the game is open: the device that was laid aside wants back in, three times as this
/// one would. The player has just started the game here, comes back to it, or says so.
TEST(Connection, BelongsToTheDeviceThatThePlayerTookUpLast) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    const auto& me = *game.server.People().Find(IGameClient::Current().GetPlayerKestrowId());
    engine::MultiplayerClientFactory clients(
        {.open = game.server.Network().MemoryConnector(), .clock = game.server.Options().clock});
    std::shared_ptr<engine::IMultiplayerClient> other;
    const auto comeThere = [&] {
        other = clients.Create();
        other->Connect("sandbox", 1);
        while (!other->IsConnected()) game.ServeAll(), other->ProcessEvents();
        other->Send(engine::LoginRequest{me.user, me.password, "Rudivirod", {}});
        while (!other->MySelf()) game.ServeAll(), other->ProcessEvents();
    };
    const auto isOut = [&] {
        other->ProcessEvents();
        return !other->IsConnected();
    };
    const auto staysHere = [&] {
        for (int i = 0; i < 3; ++i) {
            comeThere();
            if (!game.Until(isOut, 5)) return false;
        }
        return game.ComesToLobby() && game.player->question.empty();
    };
    EXPECT_TRUE(staysHere()) << "started";
    constexpr double LongVisit = 12;
    game.Run(LongVisit);
    game.app->Pause(true);
    comeThere();
    game.app->Pause(false);
    ASSERT_TRUE(game.Until(isOut, 5));
    EXPECT_TRUE(staysHere()) << "came back";
    while (game.player->question.empty()) {
        comeThere();
        game.Until(isOut, 5);
    }
    game.player->Answer(0);
    ASSERT_TRUE(game.Until(isOut, 5));
    EXPECT_TRUE(staysHere()) << "said so";
}

/// Else the old session would come back once the line does, on the login scene.
TEST(Connection, LetsGoOfABrokenLineWhenThePlayerLogsOut) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    auto& network = game.server.Network();
    const auto user = network.FindUser(IGameClient::Current().MySelf()->name);
    ASSERT_TRUE(user);
    network.faults.refusesConnections = true;
    network.Cut(*user);
    ASSERT_TRUE(game.Until([] { return !ConnectionHelpers::IsConnectedAndLoggedInToGameServer(); }));
    ConnectionHelpers::ForceDisconnect(false);
    network.faults = {};
    ASSERT_TRUE(game.Until([&] { return game.IsIn("LoginScene"); }));
    game.Run(2);
    EXPECT_FALSE(ConnectionHelpers::IsConnectedAndLoggedInToGameServer());
    EXPECT_TRUE(GetsIn(game, 20));
}

/// The question goes with the line, and with it the player.
TEST(Connection, LogsOutWhenTheLineIsLostBeforeThePlayerHasReadWhy) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ConnectionHelpers::ForceDisconnect(true);
    ASSERT_TRUE(game.Until([&] { return !game.player->question.empty(); }));
    auto& network = game.server.Network();
    network.faults.refusesConnections = true;
    network.Cut(*network.FindUser(IGameClient::Current().MySelf()->name));
    ASSERT_TRUE(game.Until([&] { return game.IsIn("LoginScene"); }));
    network.faults = {};
    EXPECT_TRUE(GetsIn(game, 20));
}

TEST(Connection, LinksAGuestWithAnAccountAndFindsItAgain) {
    StartedGame game(false);
    game.Start();
    ASSERT_TRUE(GetsIn(game));
    const std::int64_t guest = IGameClient::Current().GetPlayerKestrowId();
    int merged = 0, failed = 0;
    ConnectionHelpers::MergeToFacebook(engine::Delegate<void()>::Free([&] { ++merged; }),
                                       IConnectionStateService::OnFailed::Free([&](const RequestError&) { ++failed; }));
    ASSERT_TRUE(game.Until([&] {
        if (!game.player->question.empty()) game.player->Answer(0);
        return merged + failed > 0;
    }));
    EXPECT_EQ(merged, 1);
    EXPECT_TRUE(ConnectionHelpers::IsLoggedWithFacebook());
    EXPECT_EQ(IGameClient::Current().GetPlayerKestrowId(), guest) << "coins and friends stay";
}

/// The account is the person's by then, and only the game doesn't know. Each time the network asks who it is: somebody
/// else may hold the device now.
TEST(Connection, LinksAGuestAtTheNextTryWhenTheAnswerGotLost) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.backend.Faults().Set("/web/login/facebook/merge", {.kind = sandbox::CallMishap::Kind::Dropped}, 1);
    for (const bool isLost : {true, false}) {
        int merged = 0, failed = 0;
        bool isAsked = false;
        ConnectionHelpers::MergeToFacebook(
            engine::Delegate<void()>::Free([&] { ++merged; }),
            IConnectionStateService::OnFailed::Free([&](const RequestError&) { ++failed; }));
        ASSERT_TRUE(game.Until([&] {
            isAsked = isAsked || game.player->question == ILocales::Current().Get("Social.StandIn.Network");
            if (!game.player->question.empty()) game.player->Answer(0);
            return merged + failed > 0;
        }));
        EXPECT_TRUE(isAsked);
        EXPECT_EQ(failed, isLost);
        const auto friends = Backend::Get<engine::Table>("/user/friend");
        ASSERT_TRUE(game.Until([&] { return friends.IsDone(); }));
        EXPECT_EQ(friends.Status(), engine::TaskStatus::Succeeded) << "the login is as good as before";
    }
    EXPECT_TRUE(ConnectionHelpers::IsLoggedWithFacebook());
}

/// Whatever the backend says of the two accounts, and whatever the player says to that, the game goes on.
TEST(Connection, EndsMergesWithEachVerdict) {
    const struct {
        const char* verdict;
        int answer;  ///< to the question whether the accounts become one
        bool isMerged;
    } cases[] = {{"NOTHING_TO_MERGE", 0, true}, {"NEW_USER", 0, true},  {"NEW_USER", 1, false},
                 {"EXIST_USER", 0, true},       {"NONSENSE", 0, false}, {"EXIST_USER_VIDEOGAME", 0, true},
                 {"EXIST_USER_MERGED", 0, true}};
    for (const auto& [verdict, answer, isMerged] : cases) {
        SCOPED_TRACE(std::string(verdict) + " " + std::to_string(answer));
        StartedGame game(false);
        game.backend.Options().mergeVerdict = verdict;
        game.Start();
        ASSERT_TRUE(GetsIn(game));
        game.Run(3);
        game.player->Answer(0);  // What the taps during the login left behind.
        int merged = 0, failed = 0, questions = 0;
        ConnectionHelpers::MergeToFacebook(
            engine::Delegate<void()>::Free([&] { ++merged; }),
            IConnectionStateService::OnFailed::Free([&](const RequestError&) { ++failed; }));
        ASSERT_TRUE(game.Until([&] {
            // The first question is the social network's.
            if (!game.player->question.empty()) game.player->Answer(questions++ == 0 ? 0 : answer);
            return merged + failed > 0;
        }));
        EXPECT_EQ(merged, isMerged);
        EXPECT_EQ(failed, !isMerged);
        EXPECT_EQ(questions, std::string(verdict) == "NEW_USER" ? 2 : 1);
        EXPECT_TRUE(GetsIn(game)) << "it goes on";
        EXPECT_EQ(ConnectionHelpers::IsLoggedWithFacebook(), isMerged);
    }
}

/// The stake would be lost without a word. Whoever makes a new account of the guest keeps the seat.
TEST(Connection, AsksBeforeAMergeThatCostsTheMatch) {
    const struct {
        bool hasPlayed;  ///< the account that the guest links
        int answer;
        bool staysAtTable;
        const char* table = "GameScene";
    } cases[] = {{true, 1, true}, {true, 0, false}, {false, 0, true}, {true, 1, true, "OlderGameScene"}};
    for (const auto& [hasPlayed, answer, staysAtTable, table] : cases) {
        SCOPED_TRACE(std::string(table) + " " + std::to_string(hasPlayed) + " " + std::to_string(answer));
        StartedGame game;
        if (table == std::string("OlderGameScene")) game.ChooseOlderTable();
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        if (hasPlayed) game.backend.Players().Find("facebook:" + StartedGame::Get<IDeviceIdentification>().PublicTag());
        const std::int64_t guest = IGameClient::Current().GetPlayerKestrowId();
        StartedGame::SitDown();
        ASSERT_TRUE(game.Until([&] {
            const auto* const match = game.server.FindMatch(*game.server.People().Find(guest));
            return match && match->IsRunning() && game.IsIn(table);
        }));
        ConnectionHelpers::MergeToFacebook();
        ASSERT_TRUE(game.Until([&] { return !game.player->question.empty(); }));
        game.player->Answer(0);  // the network's own question
        const auto* const question = hasPlayed ? "connection.error.merge.match" : "connection.error.merge";
        ASSERT_TRUE(game.Until([&] { return game.player->question == ILocales::Current().Get(question); }));
        game.player->Answer(answer);
        game.Run(5);
        EXPECT_TRUE(game.IsIn(staysAtTable ? table : "LobbyScene"));
        EXPECT_EQ(IGameClient::Current().GetPlayerKestrowId() == guest, staysAtTable);
    }
}

/// It ends while the player logs in with the network.
TEST(Connection, AsksNothingBeforeAMergeWhenTheMatchIsOver) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.backend.Players().Find("facebook:" + StartedGame::Get<IDeviceIdentification>().PublicTag());
    const std::int64_t guest = IGameClient::Current().GetPlayerKestrowId();
    const auto match = [&] { return game.server.FindMatch(*game.server.People().Find(guest)); };
    StartedGame::SitDown();
    ASSERT_TRUE(game.Until([&] { return match() && match()->IsRunning() && game.IsIn("GameScene"); }));
    ConnectionHelpers::MergeToFacebook();
    ASSERT_TRUE(game.Until([&] { return !game.player->question.empty(); }));
    match()->LetBotLeave();
    ASSERT_TRUE(game.Until([&] { return game.app->Scenes().Find("EndGamePopup") != nullptr; }));
    game.player->Answer(0);
    EXPECT_TRUE(game.Until([&] { return game.IsConnected() && IGameClient::Current().GetPlayerKestrowId() != guest; }));
    EXPECT_EQ(game.player->question, "");
}

/// The next sign of life from the game server has nothing to do with it.
TEST(Connection, TellsOfAFailedMergeUntilThePlayerHasReadIt) {
    StartedGame game;
    game.backend.Options().mergeVerdict = "NONSENSE";
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Run(3);
    ConnectionHelpers::MergeToFacebook();
    ASSERT_TRUE(game.Until([&] { return !game.player->question.empty(); }));
    game.player->Answer(0);  // the network's own question
    ASSERT_TRUE(game.Until([&] { return !game.player->question.empty(); }));
    game.Run(5);
    EXPECT_TRUE(game.player->answer.IsAlive());
    EXPECT_TRUE(StartedGame::IsConnected());
}

/// Whoever says no, to the network or to the new account, knows it.
TEST(Connection, SaysNothingOfAMergeThatThePlayerDeclines) {
    for (const int declined : {0, 1}) {
        SCOPED_TRACE(declined);
        StartedGame game;
        game.backend.Options().mergeVerdict = "NEW_USER";
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        game.Run(3);
        ConnectionHelpers::MergeToFacebook();
        for (int question = 0; question <= declined; ++question) {
            ASSERT_TRUE(game.Until([&] { return !game.player->question.empty(); }));
            game.player->Answer(question == declined ? 1 : 0);
        }
        game.Run(5);
        EXPECT_EQ(game.player->question, "");
        EXPECT_TRUE(StartedGame::IsConnected());
    }
}

TEST(Names, OfGuestsAreChangedByTheBackendAndKnownAfterTheNextLogin) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    const auto change = [&](const char* name) {
        const auto answer = ChangeNicknameGuestManager::ChangeGuestNickname(name);
        game.Until([&] { return answer.IsDone(); });
        return answer.Result().Valid;
    };
    game.server.People().Add("Maria", "");
    EXPECT_FALSE(change("Maria")) << "somebody else's";
    EXPECT_TRUE(change("Ada.L"));
    ConnectionHelpers::ReloginToGameServer();
    EXPECT_TRUE(game.Until([] { return IGameClient::Current().PlayerVariables()->RealName == "Ada.L"; }));
}

TEST(Names, AreAskedForByAView) {
    using Kestrow::SDK::Views::NicknamePopup;
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    auto& views = StartedGame::Get<Kestrow::SDK::Views::IUIViewService>();
    const auto request = views.CreateViewRequest<NicknamePopup>();
    request->AddViewParameter(NicknamePopup::CLOSE_BUTTON, false);
    const engine::Task<> open = request->Execute(views);
    ASSERT_TRUE(game.Until([&] { return open.IsDone(); }));
    engine::SceneObject& view = dynamic_cast<NicknamePopup&>(*request->View()).Object();
    auto& confirm = *view.FindChild("Confirm")->Get<Kestrow::SDK::UI::Button>();
    const auto type = [&](const char* name) {
        view.FindChild("Input")->Get<engine::TextField>()->SetText(name);
        confirm.ToggleInteractable(true);
        confirm.Click();
        game.Run(1);
    };
    type("Ada");
    EXPECT_FALSE(confirm.IsInteractable()) << "too short";
    const auto said = [&] { return view.FindChild("Info")->Get<engine::TextRenderer>()->Text(); };
    game.server.People().Add("Maria", "");
    type("Maria");
    EXPECT_EQ(said(), "Maria is already taken.");
    game.backend.Faults().Set("*/changenicknameguest/*", {.kind = sandbox::CallMishap::Kind::Refused, .status = 403},
                              1);
    type("Ada.L");
    EXPECT_EQ(said(), "Names can't be changed at the moment.");
    EXPECT_TRUE(confirm.IsInteractable()) << "the same name may do later";
    using sandbox::CallMishap;
    game.backend.Faults().Set("*/changenicknameguest/*", {.kind = CallMishap::Kind::Refused, .status = 503}, 2);
    type("Ada.L");
    EXPECT_EQ(said(), "No answer came. You'll soon see how it went.");
    game.backend.Faults().Set("*/changenicknameguest/*", {.kind = CallMishap::Kind::Dropped}, 1);
    type("Ada.L");
    EXPECT_EQ(game.server.People().Find(IGameClient::Current().GetPlayerKestrowId())->nickname, "Ada.L");
    confirm.Click();
    EXPECT_TRUE(game.Until([&] { return !views.IsViewOpen<NicknamePopup>(); }));
    EXPECT_TRUE(game.Until([] { return IGameClient::Current().PlayerVariables()->RealName == "Ada.L"; }));
}

/// Also for who has closed the window that asks for it.
TEST(Names, AreBoughtCheckedAndChangedAfterTheFirstOne) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Run(2);
    const auto opens = [&] {
        const auto init = [](PopupChangeNick& popup) { popup.Init(PopupChangeNick::Unknown); };
        Node::OpenPopup<PopupChangeNick>(engine::Delegate<void(PopupChangeNick&)>::Free(init));
        game.Run(2);
        return Node::FindPopup<PopupChangeNick>();
    };
    const auto tap = [&](Popup& where, const char* name) {
        Button& button = *where.GetChildButton(name);
        EXPECT_FALSE(button.Disabled()) << name;
        button.OnTouched(button);
        game.Run(2);
    };
    const auto isSold = [](const Popup& popup) { return popup.GetChildSceneObject("BuyItemLayout")->IsActive(); };
    const auto change = [&](PopupChangeNick& popup, const char* name) {
        popup.GetChildWidget<InputField>("TextField")->SetText(name);
        popup.GetChildWidget<InputField>("TextField")->Submit();  // the keyboard's own "Done"
        game.Run(3);                                              // it is checked when the player has looked at it
        tap(popup, "ButtonConfirm");
    };
    auto& account = *game.server.People().Find(IGameClient::Current().GetPlayerKestrowId());
    PopupChangeNick* popup = opens();
    ASSERT_TRUE(popup);
    ASSERT_FALSE(isSold(*popup));
    change(*popup, "Lovelace");
    EXPECT_EQ(account.nickname, "Lovelace");
    EXPECT_EQ(account.coins, 10'000);

    popup = opens();
    ASSERT_TRUE(popup);
    ASSERT_TRUE(isSold(*popup));
    tap(*popup, "ButtonBuyCoins");
    ASSERT_TRUE(Node::FindPopup<PopupGeneric>());
    tap(*Node::FindPopup<PopupGeneric>(), "ButtonAccept");
    EXPECT_EQ(account.nameChanges, 1);
    EXPECT_EQ(account.coins, 9'500);

    popup->GetChildWidget<InputField>("TextField")->SetText("Ada.Lovelace");
    game.Run(3);
    EXPECT_EQ(popup->GetChildLabel("LabelInfo")->Text(), "A name has at most 11 characters.");
    change(*popup, "Ada.L");
    EXPECT_EQ(account.nickname, "Ada.L");
    EXPECT_EQ(account.nameChanges, 0);
    EXPECT_FALSE(Node::FindPopup<PopupChangeNick>());
    EXPECT_THAT(game.app.errors, testing::IsEmpty());
}

TEST(Names, CostOnceAlsoWhenTheAnswersGetLost) {
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Run(2);
    auto& account = *game.server.People().Find(IGameClient::Current().GetPlayerKestrowId());
    account.nickname = "Lovelace";
    const auto lose = [&](const std::string& lostAnswer) {
        game.server.Network().faults.delay = [lostAnswer](const auto&, const std::string& answer) {
            return answer == lostAnswer ? std::nullopt : std::optional(std::chrono::milliseconds(0));
        };
    };
    const auto opens = [&] {
        const auto init = [](PopupChangeNick& popup) { popup.Init(PopupChangeNick::Unknown); };
        Node::OpenPopup<PopupChangeNick>(engine::Delegate<void(PopupChangeNick&)>::Free(init));
        game.Run(8);
        return Node::FindPopup<PopupChangeNick>() != nullptr;
    };
    lose("store.inventory");
    EXPECT_FALSE(opens()) << "the player may have one already";
    lose("");
    ASSERT_TRUE(opens());
    auto* const popup = Node::FindPopup<PopupChangeNick>();
    const auto tap = [&](Popup& where, const char* name, const std::string& lostAnswer = "") {
        lose(lostAnswer);
        where.GetChildButton(name)->OnTouched(*where.GetChildButton(name));
        game.Run(12);
    };
    account.nameChanges = 1;
    tap(*popup, "ButtonBuyCoins");
    tap(*Node::FindPopup<PopupGeneric>(), "ButtonAccept", "store.buy");
    EXPECT_EQ(account.coins, 9'500);
    EXPECT_TRUE(popup->GetChildSceneObject("HasItemLayout")->IsActive()) << "nothing to pay for any more";
    popup->GetChildWidget<InputField>("TextField")->SetText("Ada.L");
    game.Run(3);
    tap(*popup, "ButtonConfirm", "lobby.changeNickname");
    EXPECT_EQ(account.nickname, "Ada.L");
    EXPECT_EQ(account.nameChanges, 1);
    EXPECT_FALSE(Node::FindPopup<PopupChangeNick>()) << "a second try would use up another one";
}

}  // namespace
}  // namespace KestrowLib

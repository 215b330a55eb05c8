#include <gmock/gmock.h>

#include "client/match/model/requests/i_game_room_requests.h"
#include "tests/match/match_services.h"
#include "tests/support/client_without_screen.h"
#include "tests/support/match_screen.h"
#include "tests/support/troubles.h"

namespace TandrelRudivirod::Domain {
namespace {

using GameFramework::GameMode;
using testing::IsEmpty;

/// Whole matches against the game server, with a screen and a player that take no time or a little.
class TurnFlow : public testing::Test {
protected:
    explicit TurnFlow(sandbox::GameServerOptions options = {.botDelay = {}, .botPace = 0})
        : client(std::move(options), {&Subsystems::Match, &Subsystems::Turn}) {
        KestrowLib::IOC::ActiveContainer::Inject<KestrowLib::IConnectionDataProvider>(
            std::make_shared<test_support::FixedConnectionData>());
        KestrowLib::IOC::ActiveContainer::Inject<StateMachines::Pawns::IPawnsPositionSync>(screen);
        client.LogIn();
    }

    bool IsInMatch() {
        const auto room = client.Get<KestrowLib::IGameServerClient>().GetLastJoinedRoom();
        return room && room->isGame;
    }
    void SitDown(const std::string& token, GameMode mode, MatchScreen::Options options) {
        client.player->Rooms().PlayAtTable({token, mode});
        ASSERT_TRUE(client.Until([&] { return IsInMatch(); }));
        screen->Open(options);
    }
    void PlayToTheEnd(double seconds = 3600) {
        ASSERT_TRUE(client.Until([&] { return screen->IsFinished(); }, seconds));
        EXPECT_THAT(screen->misplaced, IsEmpty());
        EXPECT_THAT(client.app.errors, IsEmpty());
    }
    /// In the player's first turn of a new match, as the screen has it when the game comes back from the background.
    float SecondsLeftAfterFive() {
        Heard<Signals::RoomVars::LastTimerChangedSignal> timer;
        SitDown("TWO", GameMode::Rudivirod, {.seconds = 0.1f});
        screen->SetAsleep(true);
        EXPECT_TRUE(client.Until([&] { return screen->localTurns > 0; }));
        client.Run(5);
        Signals::Game::GamePauseChangeSignal resumed;
        client.Get<Kestrow::SDK::React::ISignalBus>().Publish(resumed);
        client.Run(0.1);
        return timer.last.TimerSeconds;
    }
    void GoToLobby() {
        client.Get<Requests::IExitGameRequest>().SendAsync(false);
        ASSERT_TRUE(client.Until([&] { return !IsInMatch(); }));
        client.Get<GameFramework::IGameModeLoader>().GetGameModeProvider().Delete();
    }

    test_support::ClientWithoutScreen client;
    std::shared_ptr<MatchScreen> screen = std::make_shared<MatchScreen>();
};

TEST_F(TurnFlow, PlaysEveryKindOfMatchToItsEnd) {
    std::uint64_t seed = 0;
    for (const float seconds : {0.f, 0.1f}) {
        client.server.Options().botPace = seconds + 0.05f;  // about as fast as the screen
        for (const GameMode mode : {GameMode::Rudivirod, GameMode::Ludo}) {
            for (const char* token : {"TWO", "THREE", "FOUR", "PAIRS"}) {
                SCOPED_TRACE(std::string(token) + (mode == GameMode::Ludo ? " Ludo " : " ") + std::to_string(seconds));
                client.server.Options().firstSeat = int(++seed) % 4;
                SitDown(token, mode, {.seed = seed, .seconds = seconds});
                PlayToTheEnd();
                if (HasFatalFailure()) return;
                EXPECT_GT(screen->localMovements, 10);
                EXPECT_EQ(screen->movements, screen->movementsTold) << "each is shown once";
                EXPECT_EQ(screen->recoveries, 0);
                EXPECT_EQ(screen->absences, 0);
                GoToLobby();
            }
        }
    }
}

TEST_F(TurnFlow, LetsThePlayerPayForAnotherRoll) {
    client.server.Options().tables["TWO"].rerollPrices = {10, 20, 30};
    client.server.People().Find("ada")->credits = 1'000;
    client.server.Options().botPace = 0.15f;
    for (const GameMode mode : {GameMode::Rudivirod, GameMode::Ludo}) {
        SitDown("TWO", mode, {.seed = 2, .seconds = 0.1f});
        PlayToTheEnd();
        EXPECT_GT(screen->reRolls, 0);
        EXPECT_EQ(screen->recoveries, 0);
        EXPECT_EQ(screen->absences, 0);
        GoToLobby();
    }
}

TEST_F(TurnFlow, EndsWhenTheOpponentLeaves) {
    int moves = 0;
    client.server.Options().mishap = [&](const std::string& command) {
        const bool isTime = command == "tandrelRudivirod.move" && ++moves == 5;
        return isTime ? sandbox::Mishap::OpponentLeaves : sandbox::Mishap::None;
    };
    SitDown("TWO", GameMode::Rudivirod, {.seconds = 0.1f});
    PlayToTheEnd();
    EXPECT_LT(moves, 10);
}

// A device whose clock is wrong still shows how much time is left.
TEST_F(TurnFlow, CountsTheTimeByTheServersClock) {
    client.app.wallClock->now += 3'600'000;
    auto& network = client.server.Network();
    network.Cut(*network.FindUser("ada"));
    client.Run(0.1);
    client.LogIn();  // each login compares the clocks
    EXPECT_NEAR(SecondsLeftAfterFive(), 15, 0.5);
}

// The server tells its time once a minute, and to whoever comes back to the game.
TEST_F(TurnFlow, CountsTheTimeByTheServersClockAlsoWhenTheDevicesWasSet) {
    for (const auto& [change, wasAway] :
         {std::pair(30'000, false), {-60'000, false}, {30'000, true}, {-60'000, true}}) {
        client.app->Pause(wasAway);
        client.app.wallClock->now += change;
        client.app->Pause(false);
        client.Run(wasAway ? 1 : 65);
        EXPECT_NEAR(SecondsLeftAfterFive(), 15, 0.5) << change << (wasAway ? " while away" : "");
        GoToLobby();
    }
}

/// Matches in which something goes wrong all the time.
class TroubledTurnFlow : public TurnFlow {
protected:
    /// Plays a match of both games; `trouble` is asked once a frame.
    void Play(const std::function<void()>& trouble) {
        for (const GameMode mode : {GameMode::Rudivirod, GameMode::Ludo}) {
            SCOPED_TRACE(mode == GameMode::Ludo ? "Ludo" : "Rudivirod");
            SitDown("FOUR", mode, {.seed = 5, .seconds = 0.1f});
            ASSERT_TRUE(client.Until(
                [&] {
                    trouble();
                    return screen->IsFinished();
                },
                20000));
            EXPECT_THAT(screen->misplaced, IsEmpty());
            EXPECT_LE(screen->absences, absencesAllowed);
            GoToLobby();
        }
    }
    test_support::Troubles troubles{client, 3};
    /// Whether a turn may run out of time.
    int absencesAllowed = 0;
};

TEST_F(TroubledTurnFlow, GoesOnWhenTheServerRefusesOrDoesNotAnswer) {
    troubles.RefuseRequests(8);
    Play([] {});
}

TEST_F(TroubledTurnFlow, GoesOnAfterAPause) {
    Play([this] {
        if (troubles.IsTime(100)) troubles.Pause(2);
    });
}

TEST_F(TroubledTurnFlow, GoesOnAfterALostConnection) {
    Play([this] {
        if (!troubles.IsTime(300)) return;
        troubles.LoseConnection(3);
        if (troubles.IsTime(2)) {
            screen->Open({.seed = 6, .seconds = 0.1f});  // the match's scene is loaded anew
        } else {
            KestrowLib::ConnectionEvents::OnRecoveredConnection.InvokeSafe();
        }
    });
}

TEST_F(TroubledTurnFlow, LetsTheServerPlayForAPlayerWhoSleeps) {
    client.server.Options().turnTime = std::chrono::seconds(2);
    absencesAllowed = 1000;
    Play([this] {
        if (!troubles.IsTime(200)) return;
        screen->SetAsleep(true);
        troubles.Sleep(15);
        screen->SetAsleep(false);
    });
}

}  // namespace
}  // namespace TandrelRudivirod::Domain

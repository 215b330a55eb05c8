#include <gmock/gmock.h>

#include "client/match/register_services.h"
#include "client/match/requests/i_game_room_requests.h"
#include "client/turn/register_turn.h"
#include "tests/support/client_without_screen.h"
#include "tests/support/match_screen.h"

namespace TandrelRudivirod::Domain {
namespace {

using GameFramework::GameMode;
using testing::IsEmpty;

/// Whole matches against the game server, with a screen and a player that take no time or a little.
class TurnFlow : public testing::Test {
protected:
    explicit TurnFlow(sandbox::GameServerOptions options = {.botDelay = {}, .botPace = 0})
        : client(std::move(options), AddServices) {
        RegisterTurnTypes();
        KestrowLib::IOC::ActiveContainer::Inject<KestrowLib::IConnectionDataProvider>(
            std::make_shared<test_support::FixedConnectionData>());
        KestrowLib::IOC::ActiveContainer::Inject<StateMachines::Pawns::IPawnsPositionSync>(screen);
        client.LogIn();
    }
    static void AddServices(KestrowLib::IOC::BucketBuilder& services) {
        RegisterMatchServices(services);
        RegisterTurnServices(services);
    }

    bool IsInMatch() {
        const auto room = client.Get<KestrowLib::IGameServerClient>().GetLastJoinedRoom();
        return room && room->isGame;
    }
    void SitDown(const std::string& token, GameMode mode, MatchScreen::Options options) {
        client.Get<Requests::IPlayGameRequest>().SendAsync({token, mode});
        ASSERT_TRUE(client.Until([&] { return IsInMatch(); }));
        screen->Open(options);
    }
    void PlayToTheEnd(double seconds = 3600) {
        ASSERT_TRUE(client.Until([&] { return screen->IsFinished(); }, seconds));
        EXPECT_THAT(screen->misplaced, IsEmpty());
        EXPECT_THAT(client.app.errors, IsEmpty());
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
        for (const GameMode mode : {GameMode::Rudivirod, GameMode::Ludo}) {
            for (const char* token : {"TWO", "THREE", "FOUR", "PAIRS"}) {
                SCOPED_TRACE(std::string(token) + (mode == GameMode::Ludo ? " Ludo " : " ") + std::to_string(seconds));
                SitDown(token, mode, {.seed = ++seed, .seconds = seconds});
                PlayToTheEnd();
                if (HasFatalFailure()) return;
                EXPECT_GT(screen->localMovements, 10);
                GoToLobby();
            }
        }
    }
}

}  // namespace
}  // namespace TandrelRudivirod::Domain

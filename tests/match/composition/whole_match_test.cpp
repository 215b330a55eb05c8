#include "client/match/model/composition/game_mode_controller.h"
#include "tests/support/client_without_screen.h"
#include "tests/support/console_capture.h"
#include "tests/support/match_player.h"

namespace TandrelRudivirod::Domain::GameFramework {
namespace {

struct FinishedCounter : virtual engine::Tracked {
    void OnFinished(const Signals::Game::FinishedGameSignal&) { ++count; }
    int count = 0;
};

// From the table to the results and back to another table, against the server and its bots.
TEST(WholeMatch, IsFollowedFromItsStartToItsEnd) {
    const test_support::ConsoleCapture quiet;
    test_support::ClientWithoutScreen client({.botDelay = {}, .botPace = 0}, {&Subsystems::Match});
    KestrowLib::IOC::ActiveContainer::Inject<KestrowLib::IConnectionDataProvider>(
        std::make_shared<test_support::FixedConnectionData>());
    FinishedCounter finished;
    client.Get<Kestrow::SDK::React::ISignalBus>().Subscribe<&FinishedCounter::OnFinished>(&finished);
    client.LogIn();
    MatchPlayer player(1);
    for (const GameMode mode : {GameMode::Ludo, GameMode::Rudivirod}) {
        finished.count = 0;
        player.SitDown("TWO", mode);
        ASSERT_TRUE(client.Until([&] { return player.IsInMatch(); }));
        ASSERT_EQ(client.Get<IGameModeLoader>().SelectedGameMode(), mode);

        auto& matches = client.Get<IGameModeLoader>().GetGameModeProvider();
        matches.Init();
        auto& match = client.Get<IGameModeController>();
        match.PawnsCreatedCompletionSource.Complete();
        match.PlayersCreatedCompletionSource.Complete();
        EXPECT_EQ(match.GetCurrentGameType(), "TWOPLAYERS");
        ASSERT_TRUE(client.Until(
            [&] {
                player.Act();
                return player.GetResults() || finished.count > 0;
            },
            10'000));
        EXPECT_EQ(finished.count, 0) << "the last pawn is still on its way";
        EXPECT_TRUE(client.Until([&] { return finished.count > 0; }, 12));
        matches.Delete();
        player.GoToLobby();
        ASSERT_TRUE(client.Until([&] { return !player.IsInMatch(); }));
        EXPECT_TRUE(player.IsAnswered());
        EXPECT_EQ(finished.count, 1);
    }
    EXPECT_TRUE(client.app.errors.empty());
}

}  // namespace
}  // namespace TandrelRudivirod::Domain::GameFramework

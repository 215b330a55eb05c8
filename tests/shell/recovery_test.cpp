#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/shell/travel/traveler.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

class Recovery : public testing::Test {
protected:
    Recovery() {
        game.Start();
        EXPECT_TRUE(game.ComesToLobby());
        EXPECT_TRUE(Arrives("LobbyScene"));
    }
    bool Arrives(const std::string& scene, double seconds = 10) {
        return game.Until([&] { return game.IsIn(scene) && !Traveler::IsTraveling(); }, seconds);
    }
    /// As the rest of the game does it: without a travel.
    bool LeadsFrom(const std::string& recovery, const std::string& to) {
        game.app->Scenes().Load(recovery);
        return game.Until([&] { return game.IsIn(recovery); }) && Arrives(to);
    }
    /// Until the test lets the game connect again.
    void LoseLine() {
        auto& network = game.server.Network();
        network.faults.refusesConnections = true;
        network.Cut(*network.FindUser(IGameClient::Current().MySelf()->name));
    }
    /// In the scene that leads back, with nobody who knows where to.
    bool WaitsForAServer() {
        LoseLine();
        if (!game.Until([&] { return !game.Get<IGameServerClient>().GetLastJoinedRoom(); }, 60)) return false;
        game.app->Scenes().Load("RecoveredConnectionScene");
        return game.Until([&] { return game.IsIn("RecoveredConnectionScene"); });
    }
    test_support::StartedGame game;
};

TEST_F(Recovery, LeadsToWhereThePlayerBelongs) {
    EXPECT_TRUE(LeadsFrom("RecoverLobbyHelper", "LobbyScene"));
    EXPECT_TRUE(LeadsFrom("RecoveredConnectionScene", "LobbyScene"));
    game.SitDown();
    ASSERT_TRUE(Arrives("GameScene"));
    EXPECT_TRUE(LeadsFrom("RecoveredConnectionScene", "GameScene"));
    EXPECT_THAT(game.app.errors, testing::IsEmpty());
}

/// The recovery may itself be interrupted.
TEST_F(Recovery, FollowsTheRoomOfTheNextLogin) {
    game.SitDown();
    ASSERT_TRUE(Arrives("GameScene"));
    ASSERT_TRUE(WaitsForAServer());
    EXPECT_FALSE(game.Until([&] { return !game.IsIn("RecoveredConnectionScene"); }, 1)) << "nobody knows where to";
    const auto saysSo = [&] {
        const auto* const words = game.app->Scenes().FindObject("Recovery/Waiting");
        return words && words->IsActiveInHierarchy();
    };
    EXPECT_TRUE(saysSo());
    game.server.Network().faults.refusesConnections = false;
    ASSERT_TRUE(game.ComesBack());
    EXPECT_FALSE(game.Until([&] { return Traveler::IsTraveling() && saysSo(); }, 2)) << "the way has words of its own";
    EXPECT_TRUE(Arrives("GameScene", 90));
}

/// The line breaks for a moment just when the game has something to say to the server.
TEST_F(Recovery, KeepsASeatWhereOthersAreAwaited) {
    game.server.Options().botDelay = std::chrono::seconds(4);
    game.SitDown();
    ASSERT_TRUE(game.Until([&] { return game.app->Scenes().Find("MatchmakingPopup") != nullptr; }));
    auto& network = game.server.Network();
    network.Cut(*network.FindUser(IGameClient::Current().MySelf()->name));
    const auto& seats = game.Get<TandrelRudivirod::Domain::Providers::IPlayerStatusProvider>();
    EXPECT_TRUE(game.Until([&] { return seats.IsLocalTurn(); }, 30)) << "the match begins";
    EXPECT_TRUE(game.IsIn("GameScene"));
}

/// The server plays on, and takes its time. Whoever is back can take over at once.
TEST_F(Recovery, GivesBackATurnThatTheServerPlays) {
    game.SitDown();
    ASSERT_TRUE(Arrives("GameScene"));
    const auto& seats = game.Get<TandrelRudivirod::Domain::Providers::IPlayerStatusProvider>();
    ASSERT_TRUE(game.Until([&] { return seats.IsLocalTurn(); }, 60));
    game.server.Options().botPace = 30;
    const auto room = game.server.FindMatch(*game.server.People().Find(seats.Status()->Players[0].KestrowId))->Room();
    LoseLine();
    ASSERT_TRUE(game.Until([&] { return room->variables.GetBool("autoMove"); }, 60));
    game.server.Network().faults.refusesConnections = false;
    ASSERT_TRUE(game.ComesBack());
    EXPECT_TRUE(game.Until([&] {
        game.Tap("Front/Safe/TakeBack");
        return !room->variables.GetBool("autoMove");
    }));
}

/// Somebody who waits there for a server may have enough of it.
TEST_F(Recovery, EndsAtTheLoginWhenThePlayerLogsOut) {
    game.SitDown();
    ASSERT_TRUE(Arrives("GameScene"));
    ASSERT_TRUE(WaitsForAServer());
    IConnectionStateService::Current().FullDisconnect(false);
    EXPECT_TRUE(Arrives("LoginScene"));
}

}  // namespace
}  // namespace KestrowLib

#include <gmock/gmock.h>

#include "client/base/core/neighbours/connection_events.h"
#include "client/features/game_client/game_client.h"
#include "client/match/model/composition/i_game_mode_loader.h"
#include "client/match/turn/signals/turn_signals.h"
#include "client/servers/net/facade/kill_connection_signal.h"
#include "client/servers/settings/records/audio_user_settings.h"
#include "client/servers/settings/travel_blocks.h"
#include "client/shell/travel/traveler.h"
#include "tests/support/started_game.h"

namespace TandrelRudivirod::Application {
namespace {

using test_support::StartedGame;
using testing::IsEmpty;

/// A guest in the lobby.
class GuestSessionTest : public testing::Test, public virtual engine::Tracked {
protected:
    void SetUp() override {
        game_.Start();
        Signals().Subscribe<&GuestSessionTest::OnStartedTurn>(this);
        ASSERT_TRUE(game_.ComesToLobby());
        ASSERT_TRUE(Until([] { return !KestrowLib::Traveler::IsTraveling(); }));
    }

    static Kestrow::SDK::React::ISignalBus& Signals() { return StartedGame::Get<Kestrow::SDK::React::ISignalBus>(); }
    static bool IsConnected() { return StartedGame::IsConnected(); }
    static bool IsLost() { return !IsConnected(); }
    bool ComesBack() { return game_.ComesBack(); }
    bool Until(const std::function<bool()>& condition, double seconds = 10) { return game_.Until(condition, seconds); }
    bool IsIn(const std::string& scene) { return game_.IsIn(scene); }

    StartedGame game_;
    test_support::TestApplication& app_ = game_.app;
    sandbox::GameServer& server_ = game_.server;
    sandbox::Backend& backend_ = game_.backend;
    int turns_ = 0;

private:
    void OnStartedTurn(const Domain::Signals::Game::StartedTurnSignal&) { ++turns_; }
};

TEST_F(GuestSessionTest, LetsAGuestInAndBackIntoTheMatchAfterTheServerFellSilent) {
    StartedGame::SitDown();
    ASSERT_TRUE(Until([this] { return IsIn("GameScene"); }));
    EXPECT_EQ(server_.Matches(), 1u);

    server_.Network().faults.isStalled = true;
    ASSERT_TRUE(Until(IsLost, 90)) << "a player who does nothing asks for a sign of life once a minute";
    server_.Network().faults.isStalled = false;
    ASSERT_TRUE(ComesBack());
    Until([] { return false; }, 1);
    EXPECT_TRUE(IsIn("GameScene"));
    EXPECT_EQ(server_.Matches(), 1u);
    EXPECT_THAT(app_.errors, IsEmpty());
}

TEST_F(GuestSessionTest, LeavesAMatchThatEndedWithoutThePlayer) {
    StartedGame::SitDown();
    ASSERT_TRUE(Until([this] { return turns_ > 0; }));
    server_.Network().faults.refusesConnections = true;
    server_.Network().Cut(*server_.Network().FindUser(KestrowLib::IGameClient::Current().GetPlayerName()));
    ASSERT_TRUE(Until([this] { return server_.Matches() == 0; }, 3600));
    server_.Network().faults.refusesConnections = false;
    ASSERT_TRUE(ComesBack());
    EXPECT_TRUE(Until([this] { return IsIn("LobbyScene"); }));
    EXPECT_FALSE(Until([this] { return !IsIn("LobbyScene"); }, 1));
    EXPECT_THAT(app_.errors, IsEmpty());
}

TEST_F(GuestSessionTest, GoesOnWithTheMatchOverAnotherLine) {
    std::string events;
    using KestrowLib::ConnectionEvents;
    ConnectionEvents::OnLoginComplete.AddListener({*this, [&] { events += "login "; }});
    ConnectionEvents::OnLostConnection.AddListener({*this, [&] { events += "lost "; }});
    ConnectionEvents::OnRecoveredConnection.AddListener({*this, [&] { events += "recovered "; }});
    StartedGame::SitDown();
    ASSERT_TRUE(Until([this] { return turns_ > 0; }));
    const auto& match = app_->Scenes().Active();
    server_.Network().Cut(*server_.Network().FindUser(KestrowLib::IGameClient::Current().GetPlayerName()));
    ASSERT_TRUE(Until(IsLost));
    ASSERT_TRUE(Until(IsConnected));
    EXPECT_EQ(events, "lost recovered ");
    EXPECT_EQ(&match, &app_->Scenes().Active());
    EXPECT_TRUE(Until([this, turns = turns_] { return turns_ > turns + 2; }, 90)) << "the match goes on";
    EXPECT_THAT(app_.errors, IsEmpty());
}

TEST_F(GuestSessionTest, EndsAPauseWhenTheLineIsMendedAfterIt) {
    ASSERT_TRUE(Until(IsConnected));
    server_.Network().Cut(*server_.Network().FindUser(KestrowLib::IGameClient::Current().GetPlayerName()));
    ASSERT_TRUE(Until(IsLost));
    app_->Pause(true);
    app_->Pause(false);
    StartedGame::SitDown();
    ASSERT_TRUE(ComesBack());
    EXPECT_TRUE(Until([this] { return IsIn("GameScene"); })) << "what was asked meanwhile is sent";
    server_.Network().faults.isStalled = true;
    EXPECT_TRUE(Until(IsLost, 90)) << "silence means something again";
}

TEST_F(GuestSessionTest, ComesBackWhenATesterBreaksTheConnection) {
    ASSERT_TRUE(Until(IsConnected));
    Signals().Publish(KestrowLib::KillConnectionSignal());
    ASSERT_TRUE(Until(IsLost));
    EXPECT_TRUE(Until(IsConnected));
}

TEST_F(GuestSessionTest, KnowsWhatThePlayerOwnsAndTheTimeOfTheServer) {
    ASSERT_TRUE(Until(IsConnected));
    const auto& game = KestrowLib::IGameClient::Current();
    auto* player = game.PlayerVariables();
    ASSERT_TRUE(Until([&] { return player->Coins > 0; }));
    sandbox::Account& account = *server_.People().Find(game.GetPlayerKestrowId());
    EXPECT_EQ(player->Coins, account.coins);
    std::int64_t gain = 0;
    player->OnCurrencyUpdated.AddListener({*this, [&](auto, std::int64_t more, auto) { gain = more; }});
    account.credits += 50;
    EXPECT_TRUE(Until([&] { return gain == 50; }));
    EXPECT_EQ(player->Credits, account.credits);
    const auto& ranges = KestrowLib::GameClient::Get()->Player().LoyaltyRanges;
    ASSERT_EQ(ranges.size(), 2u);
    EXPECT_EQ(ranges[1].SpecialGameMult, 1.5);
    ASSERT_TRUE(Until([&] { return game.TimeOffset() != 0; }));
    EXPECT_NEAR(double(game.TimeOffset()), double(StartedGame::DeviceIsAhead), 100);
}

TEST_F(GuestSessionTest, PutsTheMatchTogetherAnewAfterAPause) {
    StartedGame::SitDown();
    ASSERT_TRUE(Until([this] { return turns_ > 0; }));
    app_->Pause(true);
    Until([] { return false; }, 1);
    turns_ = 0;
    app_->Pause(false);
    EXPECT_TRUE(Until([this] { return IsIn("RecoveredConnectionScene"); }));
    EXPECT_TRUE(Until([this] { return turns_ > 0; })) << "the turn is taken up again";
    EXPECT_TRUE(IsIn("GameScene"));
    const auto* match = &app_->Scenes().Active();
    EXPECT_FALSE(Until([&] { return match != &app_->Scenes().Active(); }, 3)) << "once is enough";
    EXPECT_EQ(server_.Matches(), 1u);
    EXPECT_THAT(app_.errors, IsEmpty());
}

TEST_F(GuestSessionTest, EndsTheMatchAlsoWhenAnotherGameHasBeenSelected) {
    using namespace Domain::GameFramework;
    StartedGame::SitDown();
    ASSERT_TRUE(Until([this] { return turns_ > 0; }));
    auto& modes = StartedGame::Get<IGameModeLoader>();
    const auto& match = modes.GetGameModeProvider();
    ASSERT_TRUE(match.CurrentGameMode());
    modes.SetSelectedGameMode(GameMode::Rudivirod);
    StartedGame::Get<Domain::Requests::IExitGameRequest>().SendAsync(false);
    EXPECT_TRUE(Until([&] { return !match.CurrentGameMode(); }));
    EXPECT_TRUE(Until([this] { return IsIn("LobbyScene"); }));
}

TEST_F(GuestSessionTest, TakesTheSettingsOfThePlayerToTheBackend) {
    ASSERT_TRUE(Until(IsConnected));
    const auto countStored = [this] {
        return std::count_if(backend_.Calls().begin(), backend_.Calls().end(), [](const sandbox::BackendCall& call) {
            const bool isOfDevice = call.query["property"] == engine::Value("prefs#2");
            return call.method == "POST" && call.path.starts_with("/web/user/config") && isOfDevice;
        });
    };
    ASSERT_TRUE(Until([] { return !KestrowLib::TravelBlocks::IsAny(); }));
    EXPECT_EQ(countStored(), 0);
    KestrowLib::Settings::AudioUserSettings::Instance()->SetMusicEnabled(false);
    app_->Pause(true);
    app_->Pause(false);
    EXPECT_TRUE(Until([&] { return countStored() == 1; }));

    bool isBusy = true;
    KestrowLib::TravelBlocks::Add({*this, [&] { return isBusy; }});
    KestrowLib::Settings::AudioUserSettings::Instance()->SetMusicEnabled(true);
    StartedGame::SitDown();
    EXPECT_FALSE(Until([this] { return IsIn("GameScene"); }, 1)) << "nobody travels with half of the settings";
    EXPECT_EQ(server_.Matches(), 1u);
    EXPECT_EQ(countStored(), 2) << "each travel saves";
    isBusy = false;
    EXPECT_TRUE(Until([this] { return IsIn("GameScene"); }));
}

}  // namespace
}  // namespace TandrelRudivirod::Application

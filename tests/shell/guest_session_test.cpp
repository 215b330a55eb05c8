#include <gmock/gmock.h>

#include <filesystem>

#include "client/core/ioc/active_container.h"
#include "client/core/neighbours/connection_events.h"
#include "client/core/neighbours/i_game_client.h"
#include "client/match/composition/i_game_mode_loader.h"
#include "client/match/requests/i_game_room_requests.h"
#include "client/net/facade/kill_connection_signal.h"
#include "client/net/transport/i_multiplayer_client_service.h"
#include "client/net/users/local_player.h"
#include "client/settings/options/audio_user_settings.h"
#include "client/settings/prefs.h"
#include "client/settings/project_settings.h"
#include "client/settings/start_settings.h"
#include "client/settings/travel_blocks.h"
#include "client/shell/game_loader.h"
#include "client/shell/start_signals.h"
#include "client/subsystems.h"
#include "client/turn/signals/turn_signals.h"
#include "engine/files/program_folders.h"
#include "engine/gfx/sprite.h"
#include "engine/web/web.h"
#include "sandbox/backend/backend.h"
#include "sandbox/game_server/game_server.h"
#include "tests/support/test_application.h"

namespace TandrelRudivirod::Application {
namespace {

using KestrowLib::IOC::ActiveContainer;
using testing::IsEmpty;

/// The game as the program composes it, with the servers beside it.
class StartedGame : public testing::Test, public virtual engine::Tracked {
protected:
    StartedGame() : server_(Options()) {
        RegisterTypes();
        std::filesystem::create_directory_symlink(std::filesystem::absolute(engine::DefaultAssetsFolder()),
                                                  app_.folder / "assets");
        app_->Assets().SetLoader<const engine::Sprite>(
            [](const std::string&) { return std::make_shared<const engine::Sprite>(); });
        KestrowLib::ProjectSettings::MakeCurrent();
        KestrowLib::Prefs::Set("game.admin.KestrowLib.AdminGameMenu.hosturl", backend_.Url(""));
        GameLoader().Load();
        KestrowLib::StartSettings();
        ActiveContainer::Inject<KestrowLib::IMultiplayerClientService>(
            std::make_shared<KestrowLib::MultiplayerClientService>(engine::MultiplayerClientSettings{
                .open = server_.Network().MemoryConnector(), .clock = server_.Options().clock}));
        Signals().Subscribe<&StartedGame::OnProgress>(this);
        Signals().Subscribe<&StartedGame::OnStartedTurn>(this);
        ActiveContainer::Resolve<KestrowLib::IOC::ILaunchService>()->Launch({});
    }
    ~StartedGame() override {
        app_->Scenes().Clear();
        ActiveContainer::RemoveAll();
    }

    static constexpr std::int64_t DeviceIsAhead = 3'600'000;

    static Kestrow::SDK::React::ISignalBus& Signals() {
        return ActiveContainer::Resolve<Kestrow::SDK::React::ISignalBus>().Service();
    }
    bool Until(const std::function<bool()>& condition, double seconds = 10) {
        const double end = app_->Clock().PreciseTime() + seconds;
        while (!condition() && app_->Clock().PreciseTime() < end) {
            engine::Web::Current().WaitForActivity(std::chrono::milliseconds(1));
            server_.Update();
            backend_.Update();
            app_.wallClock->now += 20;
            app_.Step(1, 0.02);
        }
        return condition();
    }
    static void SitDown() {
        Presentation::TableChosenSignal table;
        table.mode = "tandrelLudo";
        table.table = "TWO";
        Signals().Publish(table);
    }
    bool IsIn(const std::string& scene) { return app_->Scenes().Active().Name() == scene; }

    test_support::TestApplication app_;
    sandbox::GameServer server_;
    sandbox::Backend backend_{server_};
    float progress_ = 0;
    int turns_ = 0;

private:
    void OnProgress(const Presentation::StartProgressSignal& signal) { progress_ = signal.progress; }
    void OnStartedTurn(const Domain::Signals::Game::StartedTurnSignal&) { ++turns_; }

    sandbox::GameServerOptions Options() {
        sandbox::GameServerOptions options{.botDelay = {}, .botPace = 0};
        options.clock = [this] { return std::chrono::milliseconds(std::int64_t(app_->Clock().PreciseTime() * 1000)); };
        options.clockStart = app_.wallClock->now - DeviceIsAhead;
        options.resumeTime = std::chrono::seconds(3);
        return options;
    }
};

TEST_F(StartedGame, LetsAGuestInAndBackIntoTheMatchAfterTheServerFellSilent) {
    ASSERT_TRUE(Until([this] { return progress_ == 1; }));
    SitDown();
    ASSERT_TRUE(Until([this] { return IsIn("GameScene"); }));
    EXPECT_EQ(server_.Matches(), 1u);

    server_.Network().faults.isStalled = true;
    ASSERT_TRUE(Until([this] { return progress_ < 1; }));
    server_.Network().faults.isStalled = false;
    ASSERT_TRUE(Until([this] { return progress_ == 1; }, 20));
    Until([] { return false; }, 1);
    EXPECT_TRUE(IsIn("GameScene"));
    EXPECT_EQ(server_.Matches(), 1u);
    EXPECT_THAT(app_.errors, IsEmpty());
}

TEST_F(StartedGame, LeavesAMatchThatEndedWithoutThePlayer) {
    ASSERT_TRUE(Until([this] { return progress_ == 1; }));
    SitDown();
    ASSERT_TRUE(Until([this] { return turns_ > 0; }));
    server_.Network().faults.refusesConnections = true;
    server_.Network().Cut(*server_.Network().FindUser(KestrowLib::IGameClient::Current().GetPlayerName()));
    ASSERT_TRUE(Until([this] { return server_.Matches() == 0; }, 3600));
    server_.Network().faults.refusesConnections = false;
    ASSERT_TRUE(Until([this] { return progress_ == 1; }));
    EXPECT_TRUE(Until([this] { return IsIn("LobbyScene"); }));
    EXPECT_FALSE(Until([this] { return !IsIn("LobbyScene"); }, 1));
    EXPECT_THAT(app_.errors, IsEmpty());
}

TEST_F(StartedGame, GoesOnWithTheMatchOverAnotherLine) {
    std::string events;
    using KestrowLib::ConnectionEvents;
    ConnectionEvents::OnLoginComplete.AddListener({*this, [&] { events += "login "; }});
    ConnectionEvents::OnLostConnection.AddListener({*this, [&] { events += "lost "; }});
    ConnectionEvents::OnRecoveredConnection.AddListener({*this, [&] { events += "recovered "; }});
    ASSERT_TRUE(Until([this] { return progress_ == 1; }));
    SitDown();
    ASSERT_TRUE(Until([this] { return turns_ > 0; }));
    const auto& match = app_->Scenes().Active();
    server_.Network().Cut(*server_.Network().FindUser(KestrowLib::IGameClient::Current().GetPlayerName()));
    ASSERT_TRUE(Until([this] { return progress_ < 1; }));
    ASSERT_TRUE(Until([this] { return progress_ == 1; }));
    EXPECT_EQ(events, "login lost recovered ");
    EXPECT_EQ(&match, &app_->Scenes().Active());
    EXPECT_TRUE(Until([this, turns = turns_] { return turns_ > turns + 2; }, 90)) << "the match goes on";
    EXPECT_THAT(app_.errors, IsEmpty());
}

TEST_F(StartedGame, EndsAPauseWhenTheLineIsMendedAfterIt) {
    ASSERT_TRUE(Until([this] { return progress_ == 1; }));
    server_.Network().Cut(*server_.Network().FindUser(KestrowLib::IGameClient::Current().GetPlayerName()));
    ASSERT_TRUE(Until([this] { return progress_ < 1; }));
    app_->Pause(true);
    app_->Pause(false);
    SitDown();
    ASSERT_TRUE(Until([this] { return progress_ == 1; }));
    EXPECT_TRUE(Until([this] { return IsIn("GameScene"); })) << "what was asked meanwhile is sent";
    server_.Network().faults.isStalled = true;
    EXPECT_TRUE(Until([this] { return progress_ < 1; })) << "silence means something again";
}

TEST_F(StartedGame, ComesBackWhenATesterBreaksTheConnection) {
    ASSERT_TRUE(Until([this] { return progress_ == 1; }));
    Signals().Publish(KestrowLib::KillConnectionSignal());
    ASSERT_TRUE(Until([this] { return progress_ < 1; }));
    EXPECT_TRUE(Until([this] { return progress_ == 1; }));
}

TEST_F(StartedGame, KnowsWhatThePlayerOwnsAndTheTimeOfTheServer) {
    ASSERT_TRUE(Until([this] { return progress_ == 1; }));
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
    const auto& ranges = dynamic_cast<const KestrowLib::LocalPlayer&>(game).LoyaltyRanges();
    ASSERT_EQ(ranges.size(), 2u);
    EXPECT_EQ(ranges[1].SpecialGameMult, 1.5);
    ASSERT_TRUE(Until([&] { return game.TimeOffset() != 0; }));
    EXPECT_NEAR(double(game.TimeOffset()), double(DeviceIsAhead), 100);
}

TEST_F(StartedGame, PutsTheMatchTogetherAnewAfterAPause) {
    ASSERT_TRUE(Until([this] { return progress_ == 1; }));
    SitDown();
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

TEST_F(StartedGame, EndsTheMatchAlsoWhenAnotherGameHasBeenSelected) {
    using namespace Domain::GameFramework;
    ASSERT_TRUE(Until([this] { return progress_ == 1; }));
    SitDown();
    ASSERT_TRUE(Until([this] { return turns_ > 0; }));
    auto& modes = ActiveContainer::Resolve<IGameModeLoader>().Service();
    const auto& match = modes.GetGameModeProvider();
    ASSERT_TRUE(match.CurrentGameMode());
    modes.SetSelectedGameMode(GameMode::Rudivirod);
    ActiveContainer::Resolve<Domain::Requests::IExitGameRequest>()->SendAsync(false);
    EXPECT_TRUE(Until([&] { return !match.CurrentGameMode(); }));
    EXPECT_TRUE(Until([this] { return IsIn("LobbyScene"); }));
}

TEST_F(StartedGame, TakesTheSettingsOfThePlayerToTheBackend) {
    ASSERT_TRUE(Until([this] { return progress_ == 1; }));
    const auto countStored = [this] {
        return std::count_if(backend_.Calls().begin(), backend_.Calls().end(), [](const sandbox::BackendCall& call) {
            return call.method == "POST" && call.path.starts_with("/web/user/config");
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
    SitDown();
    EXPECT_FALSE(Until([this] { return IsIn("GameScene"); }, 1)) << "nobody travels with half of the settings";
    EXPECT_EQ(server_.Matches(), 1u);
    EXPECT_EQ(countStored(), 2) << "each travel saves";
    isBusy = false;
    EXPECT_TRUE(Until([this] { return IsIn("GameScene"); }));
}

}  // namespace
}  // namespace TandrelRudivirod::Application

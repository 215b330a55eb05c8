#include <gmock/gmock.h>

#include <filesystem>

#include "client/board/input/board_input.h"
#include "client/board/pawns/pawn_instances_provider.h"
#include "client/board/pawns/pawn_states_controller.h"
#include "client/fx/register_types.h"
#include "client/match/register_services.h"
#include "client/match/requests/i_game_room_requests.h"
#include "client/register_types.h"
#include "client/shell/guest_session.h"
#include "client/shell/room_travel.h"
#include "client/turn/dice/dice_roll_manager.h"
#include "client/turn/register_turn.h"
#include "engine/register_types.h"
#include "tests/support/client_without_screen.h"

namespace TandrelRudivirod::Domain {
namespace {

using GameFramework::GameMode;
using Kestrow::SDK::React::ISignalBus;
using testing::IsEmpty;

/// The real scene of a match against the game server, and a player who taps whatever it offers.
class PawnsInMatch : public testing::Test, public virtual engine::Tracked {
protected:
    PawnsInMatch() : client({.botDelay = {}, .botPace = 0}, AddServices) {
        engine::RegisterEngineTypes();
        RegisterClientTypes();
        std::filesystem::create_directory_symlink(std::filesystem::absolute("assets"), client.app.folder / "assets");
        client.app->Assets().SetLoader<const engine::Sprite>(
            [](const std::string&) { return std::make_shared<const engine::Sprite>(); });
        KestrowLib::IOC::ActiveContainer::Inject<KestrowLib::IConnectionDataProvider>(
            std::make_shared<test_support::FixedConnectionData>());
        client.LogIn();
        client.Get<Application::IRoomTravel>().Start();
        auto& signals = client.Get<ISignalBus>();
        signals.Subscribe<&PawnsInMatch::OnStartedTurn>(this);
        signals.Subscribe<&PawnsInMatch::OnEndedTurn>(this);
        signals.Subscribe<&PawnsInMatch::OnFinishedMovement>(this);
        signals.Subscribe<&PawnsInMatch::OnKillCompleted>(this);
        signals.Subscribe<&PawnsInMatch::OnFinishedGame>(this);
    }

    static void AddServices(KestrowLib::IOC::BucketBuilder& services) {
        RegisterFxServices(services);
        RegisterMatchServices(services);
        RegisterTurnServices(services);
        services.Add<Application::IRoomTravel, Application::RoomTravel>()
            .Add<Application::IGuestSession, Application::GuestSession>();
    }

    void PlayToTheEnd(const std::string& token, GameMode mode) {
        isFinished = canTapBoard = false;
        turns = movements = kills = 0;
        client.Get<Requests::IPlayGameRequest>().SendAsync({token, mode});
        ASSERT_TRUE(client.Until(
            [this] {
                if (client.app->Clock().Frame() % 20 == 0) Tap();
                return isFinished;
            },
            7200));
    }

    void GoToLobby() {
        client.Get<Requests::IExitGameRequest>().SendAsync(false);
        ASSERT_TRUE(client.Until([this] { return client.app->Scenes().Active().Name() == "start"; }));
    }

    /// The dice, a pawn or a movement: whatever can be tapped now.
    void Tap() {
        for (const auto& root : client.app->Scenes().Active().Roots()) {
            for (auto* dice : root->GetAllInTree<Presentation::Dices::DiceRollManager>())
                if (dice->CanRollDices()) return dice->ClickRollDicesAsLocalPlayer();
        }
        if (!canTapBoard) return;
        auto& input = client.Get<Presentation::IBoardInput>();
        const auto offers = input.SelectableObjects();
        if (!offers.empty() && offers.front()) input.Touch(offers.front()->ClickCenters().front()->Position());
    }

    void OnStartedTurn(const Signals::Game::StartedTurnSignal&) {
        ++turns;
        canTapBoard = true;
        isTurnEnding = false;
        for (const auto& pawn : client.Get<StateMachines::Pawns::IPawnInstancesProvider>().GetInstances())
            pawn.Controller->PositionSynced.AddListener<&PawnsInMatch::OnPutElsewhere>(this);
    }
    void OnEndedTurn(const Signals::Game::EndedTurnSignal&) { isTurnEnding = true; }
    void OnPutElsewhere(const Models::SquareId& square) {
        if (isTurnEnding) misplaced.push_back(square.ToString());
    }
    void OnFinishedMovement(const Signals::Game::FinishedMovementSignal&) { ++movements; }
    void OnKillCompleted(const Signals::Game::KillAnimationCompletedSignal&) { ++kills; }
    void OnFinishedGame(const Signals::Game::FinishedGameSignal&) { isFinished = true; }

    test_support::ClientWithoutScreen client;
    bool canTapBoard = false;
    bool isTurnEnding = false;
    bool isFinished = false;
    int turns = 0;
    int movements = 0;
    int kills = 0;
    /// Where the server had pawns that were drawn elsewhere at the end of a turn.
    std::vector<std::string> misplaced;
};

TEST_F(PawnsInMatch, StandWhereTheServerHasThemAtEveryEndOfTurn) {
    for (const GameMode mode : {GameMode::Rudivirod, GameMode::Ludo}) {
        PlayToTheEnd("FOUR", mode);
        EXPECT_THAT(misplaced, IsEmpty());
        EXPECT_GT(movements, 100);
        EXPECT_GT(kills, 0);
        std::cout << turns << " turns " << movements << " movements " << kills << " kills "
                  << client.app->Clock().Time() << " s\n";
        GoToLobby();
    }
    EXPECT_THAT(client.app.errors, IsEmpty());
}

}  // namespace
}  // namespace TandrelRudivirod::Domain

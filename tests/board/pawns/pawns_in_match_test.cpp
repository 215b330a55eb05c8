#include <gmock/gmock.h>

#include <filesystem>

#include "client/board/input/board_input.h"
#include "client/board/pawns/pawn_instances_provider.h"
#include "client/board/pawns/pawn_states_controller.h"
#include "client/fx/register_types.h"
#include "client/match/register_services.h"
#include "client/match/requests/i_game_room_requests.h"
#include "client/register_types.h"
#include "client/shell/room_travel.h"
#include "client/turn/dice/dice_roll_manager.h"
#include "client/turn/register_turn.h"
#include "engine/register_types.h"
#include "tests/support/client_without_screen.h"

namespace TandrelRudivirod::Domain {
namespace {

using GameFramework::GameMode;
using testing::IsEmpty;

/// The real scene of a match against the game server, and a player who taps whatever it offers.
class PawnsInMatch : public testing::Test {
protected:
    PawnsInMatch() : client({.botDelay = {}, .botPace = 0}, AddServices) {
        engine::RegisterEngineTypes();
        RegisterClientTypes();
        std::filesystem::create_directory_symlink(std::filesystem::absolute("assets"), client.app.folder / "assets");
        client.app->Assets().SetLoader<const engine::Sprite>(
            [](const std::string&) { return std::make_shared<const engine::Sprite>(); });
        KestrowLib::IOC::ActiveContainer::Inject<KestrowLib::IConnectionDataProvider>(
            std::make_shared<test_support::FixedConnectionData>());
        client.Get<Application::IRoomTravel>().Start();
        client.LogIn();
        auto& signals = client.Get<Kestrow::SDK::React::ISignalBus>();
        signals.Subscribe<Signals::Game::FinishedGameSignal>({owner, [this](const auto&) { isFinished = true; }});
        signals.Subscribe<Signals::Game::KillAnimationCompletedSignal>({owner, [this](const auto&) { ++kills; }});
    }

    static void AddServices(KestrowLib::IOC::BucketBuilder& services) {
        RegisterFxServices(services);
        RegisterMatchServices(services);
        RegisterTurnServices(services);
        services.Add<Application::IRoomTravel, Application::RoomTravel>();
    }

    /// One tap at most.
    void Tap() {
        for (const auto& root : client.app->Scenes().Active().Roots()) {
            for (auto* dice : root->GetAllInTree<Presentation::Dices::DiceRollManager>())
                if (dice->CanRollDices()) return dice->ClickRollDicesAsLocalPlayer();
        }
        auto& input = client.Get<Presentation::IBoardInput>();
        const auto offers = input.SelectableObjects();
        if (!offers.empty() && offers.front()) input.Touch(offers.front()->ClickCenters().front()->Position());
    }

    test_support::ClientWithoutScreen client;
    engine::Tracked owner;
    bool isFinished = false;
    int kills = 0;
};

TEST_F(PawnsInMatch, PlayAWholeMatchByTouch) {
    client.Get<Requests::IPlayGameRequest>().SendAsync({"TWO", GameMode::Rudivirod});
    ASSERT_TRUE(client.Until(
        [&] {
            if (client.app->Clock().Frame() % 20 == 0) Tap();
            return isFinished;
        },
        3600));
    EXPECT_THAT(client.app.errors, IsEmpty());
    EXPECT_GT(kills, 0);
}

}  // namespace
}  // namespace TandrelRudivirod::Domain

/*
 * Registers the match part of the client with the program: its engine types, its services behind
 * their interfaces, and the services that have to run from the start. The three steps are
 * functions private to this place, gathered at the end in one Subsystem record through which the
 * program reaches them. StartServices resolves what AddServices has registered, so it has to run
 * after it.
 */
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/ioc/bucket.h"
#include "client/match/model/composition/game_mode_loader.h"
#include "client/match/model/composition/game_mode_prefabs_loader.h"
#include "client/match/model/providers/auto_move_provider.h"
#include "client/match/model/providers/available_movements_provider.h"
#include "client/match/model/providers/board_provider.h"
#include "client/match/model/providers/config_provider.h"
#include "client/match/model/providers/current_dice_roll_to_movement_provider.h"
#include "client/match/model/providers/last_movement_provider.h"
#include "client/match/model/providers/last_timer_provider.h"
#include "client/match/model/providers/pawns_provider.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/model/providers/player_zone_provider.h"
#include "client/match/model/providers/players_provider.h"
#include "client/match/model/providers/status_provider.h"
#include "client/match/model/providers/step_provider.h"
#include "client/match/model/providers/user_provider.h"
#include "client/match/model/providers/winners_provider.h"
#include "client/match/model/requests/game_room_requests.h"
#include "client/match/model/rules/countdown_timer.h"
#include "client/match/model/service/game_service_controller.h"
#include "client/match/scenes/game_scene.h"
#include "client/match/scenes/recover_scenes.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace TandrelRudivirod;
    types.Add<Domain::GameFramework::GameModePrefabsLoader>();
    types.Add<Application::ScenesLogic::GameScene, Presentation::Helpers::RecoverFromPauseHelper,
              Presentation::Helpers::RecoverLobbyHelper>();
}

// The later using directives lean on the first: GameFramework, Providers and Requests are found
// inside Domain, so that one has to stay on top.
void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace TandrelRudivirod::Domain;
    using namespace GameFramework;
    using namespace Providers;
    using namespace Requests;
    // Among these are the providers that RoomVariables and UserVariables resolve when they are
    // built. A new variable with a provider of its own needs an entry here too.
    services.Add<IPawnsProvider, PawnsProvider>()
        .Add<IStepProvider, StepProvider>()
        .Add<IBoardProvider, BoardProvider>()
        .Add<IStatusProvider, StatusProvider>()
        .Add<ILastMovementProvider, LastMovementProvider>()
        .Add<IConfigProvider, ConfigProvider>()
        .Add<ILastTimerProvider, LastTimerProvider>()
        .Add<IAvailableMovementsProvider, AvailableMovementsProvider>()
        .Add<ICurrentDiceRollToMovementProvider, CurrentDiceRollToMovementProvider>()
        .Add<IPlayerZoneProvider, PlayerZoneProvider>()
        .Add<IPlayersProvider, PlayersProvider>()
        .Add<IPlayerStatusProvider, PlayerStatusProvider>()
        .Add<IAutoMoveProvider, AutoMoveProvider>()
        .Add<IUserProvider, UserProvider>()
        .Add<IWinnersProvider, WinnersProvider>();
    // One class stands behind two interfaces: IGameServiceController with the commands and the
    // variables, and the narrower IGameService for code that only asks about the room and the
    // player.
    services.Add<IGameServiceController, GameServiceController>()
        .Add<Kestrow::SDK::GameFramework::Gameplay::IGameService, GameServiceController>(false);
    services.Add<IPlayGameRequest, PlayGameRequest>(false)
        .Add<IExitGameRequest, ExitGameRequest>()
        .Add<IDestroyRookieRequest, DestroyRookieRequest>();
    // GameServiceController has a bridge to the loader, and StartServices resolves it by this
    // interface.
    services.Add<IGameModeLoader, GameModeLoader>()
        .Add<Systems::TurnCountdown::ICountdownTimer, Systems::TurnCountdown::CountdownTimer>(false);
}

/// They hear of every room that the player joins: which game is played there, and who sits where.
void StartServices() {
    using KestrowLib::IOC::ActiveContainer;
    // The results are dropped: the calls are made for their effect, so that both services exist
    // before the player joins a room. One made later would miss the joins before it.
    ActiveContainer::Resolve<TandrelRudivirod::Domain::GameFramework::IGameModeLoader>({}, false);
    ActiveContainer::Resolve<Kestrow::SDK::GameFramework::Gameplay::IGameService>({}, false);
}

}  // namespace

// Designated initializers have to follow the order of the members in Subsystem, so a new one goes
// in at its place there.
const Subsystem Subsystems::Match{.addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};

#include "client/core/ioc/bucket.h"
#include "client/match/composition/game_mode_loader.h"
#include "client/match/composition/game_mode_prefabs_loader.h"
#include "client/match/providers/auto_move_provider.h"
#include "client/match/providers/available_movements_provider.h"
#include "client/match/providers/board_provider.h"
#include "client/match/providers/config_provider.h"
#include "client/match/providers/current_dice_roll_to_movement_provider.h"
#include "client/match/providers/last_movement_provider.h"
#include "client/match/providers/last_timer_provider.h"
#include "client/match/providers/pawns_provider.h"
#include "client/match/providers/player_status_provider.h"
#include "client/match/providers/player_zone_provider.h"
#include "client/match/providers/players_provider.h"
#include "client/match/providers/status_provider.h"
#include "client/match/providers/step_provider.h"
#include "client/match/providers/user_provider.h"
#include "client/match/requests/game_room_requests.h"
#include "client/match/rules/countdown_timer.h"
#include "client/match/service/game_service_controller.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    types.Add<TandrelRudivirod::Domain::GameFramework::GameModePrefabsLoader>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace TandrelRudivirod::Domain;
    using namespace GameFramework;
    using namespace Providers;
    using namespace Requests;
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
        .Add<IUserProvider, UserProvider>();
    services.Add<IGameServiceController, GameServiceController>()
        .Add<Kestrow::SDK::GameFramework::Gameplay::IGameService, GameServiceController>(false);
    services.Add<IPlayGameRequest, PlayGameRequest>(false)
        .Add<IExitGameRequest, ExitGameRequest>()
        .Add<IDestroyRookieRequest, DestroyRookieRequest>();
    services.Add<IGameModeLoader, GameModeLoader>()
        .Add<Systems::TurnCountdown::ICountdownTimer, Systems::TurnCountdown::CountdownTimer>(false);
}

}  // namespace

const Subsystem Subsystems::Match{.addTypes = AddTypes, .addServices = AddServices};

#include "client/match/providers/register_providers.h"

#include "client/core/ioc/bucket.h"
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

namespace TandrelRudivirod::Domain::Providers {

void RegisterMatchProviders(KestrowLib::IOC::BucketBuilder& services) {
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
}

}  // namespace TandrelRudivirod::Domain::Providers

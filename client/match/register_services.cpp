#include "client/match/register_services.h"

#include "client/core/ioc/bucket.h"
#include "client/match/composition/game_mode_loader.h"
#include "client/match/providers/register_providers.h"
#include "client/match/requests/register_requests.h"
#include "client/match/rules/countdown_timer.h"
#include "client/match/service/register_service.h"

void RegisterMatchServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace TandrelRudivirod::Domain;
    Providers::RegisterMatchProviders(services);
    GameFramework::RegisterGameService(services);
    Requests::RegisterRequests(services);
    services.Add<GameFramework::IGameModeLoader, GameFramework::GameModeLoader>()
        .Add<Systems::TurnCountdown::ICountdownTimer, Systems::TurnCountdown::CountdownTimer>(false);
}

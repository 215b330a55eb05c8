#include "client/match/service/register_service.h"

#include "client/core/ioc/bucket.h"
#include "client/match/service/game_service_controller.h"

namespace TandrelRudivirod::Domain::GameFramework {

void RegisterGameService(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<IGameServiceController, GameServiceController>()
        .Add<Kestrow::SDK::GameFramework::Gameplay::IGameService, GameServiceController>(false);
}

}  // namespace TandrelRudivirod::Domain::GameFramework

#include "client/match/board/pawns/pawns_module.h"

#include "client/base/core/ioc/bucket.h"
#include "client/match/board/pawns/pawns_position_sync.h"

namespace TandrelRudivirod::Domain::GameFramework {

void PawnsModule::Describe(engine::ClassBuilder<PawnsModule>& type) { type.Base<MatchModule>(); }

void PawnsModule::AddServices(KestrowLib::IOC::BucketBuilder& services, GameMode) {
    using namespace StateMachines::Pawns;
    services.Add<IPawnInstancesProvider, PawnInstancesProvider>().Add<IPawnsPositionSync, PawnsPositionSync>();
}

}  // namespace TandrelRudivirod::Domain::GameFramework

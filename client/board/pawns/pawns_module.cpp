/*
 * Binds the provider of pawn instances and the pawns' position sync to their interfaces, in the
 * same way for every game mode.
 */
#include "client/board/pawns/pawns_module.h"

#include "client/board/pawns/pawns_position_sync.h"
#include "client/core/ioc/bucket.h"

namespace TandrelRudivirod::Domain::GameFramework {

void PawnsModule::AddServices(KestrowLib::IOC::BucketBuilder& services, GameMode) {
    using namespace StateMachines::Pawns;
    services.Add<IPawnInstancesProvider, PawnInstancesProvider>().Add<IPawnsPositionSync, PawnsPositionSync>();
}

}  // namespace TandrelRudivirod::Domain::GameFramework

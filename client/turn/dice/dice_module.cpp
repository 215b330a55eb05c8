/*
 * Adds the providers of the dice index and of the re-roll state to a match's services, the same
 * ones for every game mode.
 */
#include "client/turn/dice/dice_module.h"

#include "client/core/ioc/bucket.h"
#include "client/turn/dice/dice_index_provider.h"

namespace TandrelRudivirod::Domain::GameFramework {

void DiceModule::AddServices(KestrowLib::IOC::BucketBuilder& services, GameMode) {
    services.Add<Providers::IDiceIndexProvider, Providers::DiceIndexProvider>()
        .Add<Providers::IReRollStateProvider, Providers::ReRollStateProvider>();
}

}  // namespace TandrelRudivirod::Domain::GameFramework

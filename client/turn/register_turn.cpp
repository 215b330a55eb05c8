#include "client/turn/register_turn.h"

#include "client/core/ioc/bucket.h"
#include "client/turn/before_disconnection_state_provider.h"
#include "client/turn/dice/dice_module.h"
#include "client/turn/turn_module.h"

using namespace TandrelRudivirod::Domain;

void RegisterTurnTypes() {
    engine::TypeRegistry::Instance().Add(engine::TypeOf<GameFramework::DiceModule>());
    engine::TypeRegistry::Instance().Add(engine::TypeOf<GameFramework::TurnModule>());
}

void RegisterTurnServices(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<StateMachines::Game::IBeforeDisconnectionStateProvider,
                 StateMachines::Game::BeforeDisconnectionStateProvider>();
}

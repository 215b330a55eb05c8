/*
 * Registers the turn module and the dice classes as types, and separately the one service that
 * isn't bound to a match.
 */
#include "client/turn/register_turn.h"

#include "client/core/ioc/bucket.h"
#include "client/turn/before_disconnection_state_provider.h"
#include "client/turn/dice/dice_roll_manager.h"
#include "client/turn/dice/dice_stack_view.h"
#include "client/turn/dice/re_roll_manager.h"
#include "client/turn/turn_module.h"

using namespace TandrelRudivirod::Domain;

void RegisterTurnTypes() {
    using namespace TandrelRudivirod::Presentation;
    engine::TypeRegistry::Instance()
        .Add<GameFramework::TurnModule, Dices::DiceBehaviour, Dices::DiceRollManager, Dices::DiceStackView,
             Dices::ReRollManager, Dices::StackedDie>();
}

void RegisterTurnServices(KestrowLib::IOC::BucketBuilder& services) {
    // Added to the program's services and not by a match module: the state has to be there after
    // its match has gone.
    services.Add<StateMachines::Game::IBeforeDisconnectionStateProvider,
                 StateMachines::Game::BeforeDisconnectionStateProvider>();
}

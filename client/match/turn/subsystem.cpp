#include "client/base/core/ioc/bucket.h"
#include "client/match/turn/before_disconnection_state_provider.h"
#include "client/match/turn/dice/dice_roll_manager.h"
#include "client/match/turn/dice/dice_stack_view.h"
#include "client/match/turn/dice/re_roll_manager.h"
#include "client/match/turn/turn_module.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace TandrelRudivirod::Domain;
    using namespace TandrelRudivirod::Presentation;
    types.Add<GameFramework::TurnModule, Dices::DiceBehaviour, Dices::DiceRollManager, Dices::DiceStackView,
              Dices::ReRollManager, Dices::StackedDie>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace TandrelRudivirod::Domain;
    services.Add<StateMachines::Game::IBeforeDisconnectionStateProvider,
                 StateMachines::Game::BeforeDisconnectionStateProvider>();
}

}  // namespace

const Subsystem Subsystems::Turn{.addTypes = AddTypes, .addServices = AddServices};

#include "client/match/turn/turn_module.h"

#include "client/match/turn/auto_move_data_transport.h"
#include "client/match/turn/game_state_machine.h"

namespace TandrelRudivirod::Domain::GameFramework {

void TurnModule::Describe(engine::ClassBuilder<TurnModule>& type) { type.Base<MatchModule>(); }

void TurnModule::AddServices(KestrowLib::IOC::BucketBuilder& services, GameMode) {
    using namespace StateMachines::Game;
    services.Add<IGameStateMachine, GameStateMachine>()
        .Add<IAutoMoveDataTransport, AutoMoveDataTransport>()
        .Add<Providers::ISelectedPawnProvider, Providers::SelectedPawnProvider>()
        .Add<Providers::IDiceIndexProvider, Providers::DiceIndexProvider>()
        .Add<Providers::IReRollStateProvider, Providers::ReRollStateProvider>();
}

}  // namespace TandrelRudivirod::Domain::GameFramework

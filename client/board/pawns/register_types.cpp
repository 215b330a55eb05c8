#include "client/board/pawns/register_types.h"

#include "client/board/pawns/death_lightning.h"
#include "client/board/pawns/movements.h"
#include "client/board/pawns/pawn_creator.h"
#include "client/board/pawns/pawn_states_controller.h"
#include "client/board/pawns/pawn_view.h"
#include "client/board/pawns/pawns_module.h"
#include "client/board/pawns/side_effects_feedback.h"

void RegisterPawnTypes() {
    using namespace TandrelRudivirod::Presentation;
    auto& types = engine::TypeRegistry::Instance();
    types.Add(engine::TypeOf<DeathLightning>());
    types.Add(engine::TypeOf<DirectMovement>());
    types.Add(engine::TypeOf<PawnCreator>());
    types.Add(engine::TypeOf<PawnView>());
    types.Add(engine::TypeOf<SideEffectsFeedback>());
    types.Add(engine::TypeOf<StepByStepMovement>());
    types.Add(engine::TypeOf<TeleportMovement>());
    types.Add(engine::TypeOf<TandrelRudivirod::Domain::GameFramework::PawnsModule>());
    types.Add(engine::TypeOf<TandrelRudivirod::Domain::StateMachines::Pawns::PawnValues>());
}

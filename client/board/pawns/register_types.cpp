/*
 * Enters the pawn types in the engine's shared type registry, the scene components first and then
 * the module with PawnValues.
 */
#include "client/board/pawns/register_types.h"

#include "client/board/pawns/death_lightning.h"
#include "client/board/pawns/movements.h"
#include "client/board/pawns/pawn_creator.h"
#include "client/board/pawns/pawn_states_controller.h"
#include "client/board/pawns/pawn_view.h"
#include "client/board/pawns/pawns_module.h"
#include "client/board/pawns/side_effects_feedback.h"

void RegisterPawnTypes() {
    auto& types = engine::TypeRegistry::Instance();
    using namespace TandrelRudivirod::Presentation;
    // The three concrete movements are listed, but not BaseMovement, which is abstract and can't
    // be created.
    types.Add<DeathLightning, DirectMovement, PawnCreator, PawnView, SideEffectsFeedback, StepByStepMovement,
              TeleportMovement>();
    types.Add<TandrelRudivirod::Domain::GameFramework::PawnsModule,
              TandrelRudivirod::Domain::StateMachines::Pawns::PawnValues>();
}

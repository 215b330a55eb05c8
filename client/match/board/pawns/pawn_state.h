#pragma once

#include "client/base/core/statemachine/state_data_holder.h"
#include "client/match/model/model/protocol.h"
#include "engine/base/ref.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

class PawnStatesController;
struct PawnStatesControllerData;

/// Base of what a pawn can be in the midst of. Its data is the controller of the pawn, whose machine it belongs to.
class PawnState : public Kestrow::SDK::StateMachine::StateDataHolder<engine::Ref<PawnStatesController>> {
protected:
    PawnStatesController& Controller() const { return *Data(); }
    /// The parts of the pawn's figure.
    const PawnStatesControllerData& Figure() const;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns

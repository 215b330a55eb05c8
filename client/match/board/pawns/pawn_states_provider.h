#pragma once

#include "client/base/core/statemachine/state_machine.h"
#include "client/match/board/pawns/pawn_state.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

class DieState;

/// The states of one pawn.
struct PawnStatesProvider {
    explicit PawnStatesProvider(PawnStatesController& controller);

    Kestrow::SDK::StateMachine::States GetStates() const;

    using State = std::shared_ptr<PawnState>;
    State Idle, Barrier, CorridorReached, GoalReached;
    std::shared_ptr<DieState> Die;
    State KillEnemy, Move, SaveBoxReached, Selected, SelectionReady, StayAtHome;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns

#include "client/match/board/pawns/pawn_states_provider.h"

#include "client/base/core/ioc/active_container.h"
#include "client/match/board/pawns/kill_states.h"
#include "client/match/board/pawns/move_state.h"
#include "client/match/board/pawns/pawn_states_controller.h"
#include "client/match/board/pawns/resting_states.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

using KestrowLib::IOC::ActiveContainer;
using Models::MovementSideEffect;

PawnStatesProvider::PawnStatesProvider(PawnStatesController& controller)
    : Idle(std::make_shared<IdleState>()),
      Barrier(std::make_shared<ArrivalState>(MovementSideEffect::BRIDGE)),
      CorridorReached(std::make_shared<ArrivalState>(MovementSideEffect::ENTER_CORRIDOR)),
      GoalReached(ActiveContainer::CreateInstance<GoalReachedState>()),
      Die(ActiveContainer::CreateInstance<DieState>()),
      KillEnemy(ActiveContainer::CreateInstance<KillEnemyState>()),
      Move(ActiveContainer::CreateInstance<MoveState>()),
      SaveBoxReached(std::make_shared<ArrivalState>(MovementSideEffect::MOVE_TO_SAFE)),
      Selected(ActiveContainer::CreateInstance<SelectedState>()),
      SelectionReady(std::make_shared<SelectionReadyState>()),
      StayAtHome(std::make_shared<ArrivalState>(MovementSideEffect::BLOCKED_HOME)) {
    for (const auto& state : GetStates()) std::static_pointer_cast<PawnState>(state)->Data() = &controller;
}

Kestrow::SDK::StateMachine::States PawnStatesProvider::GetStates() const {
    return {Idle, Barrier,        CorridorReached, GoalReached,    Die,       KillEnemy,
            Move, SaveBoxReached, Selected,        SelectionReady, StayAtHome};
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns

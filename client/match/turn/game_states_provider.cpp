#include "client/match/turn/game_states_provider.h"

#include "client/base/core/ioc/active_container.h"
#include "client/match/turn/states/end_turn_state.h"
#include "client/match/turn/states/moving_state.h"
#include "client/match/turn/states/recovered_connection_state.h"
#include "client/match/turn/states/resting_states.h"
#include "client/match/turn/states/rolling_dice_state.h"
#include "client/match/turn/states/selecting_dice_state.h"
#include "client/match/turn/states/selecting_pawn_state.h"
#include "client/match/turn/states/spectating_roll_dice_state.h"
#include "client/match/turn/states/start_turn_state.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

using KestrowLib::IOC::ActiveContainer;

GameStatesProvider::GameStatesProvider()
    : StartTurn(ActiveContainer::CreateInstance<StartTurnState>()),
      RollingDice(ActiveContainer::CreateInstance<RollingDiceState>()),
      SpectatingRollDice(ActiveContainer::CreateInstance<SpectatingRollDiceState>()),
      SelectingPawn(ActiveContainer::CreateInstance<SelectingPawnState>()),
      SelectingDice(ActiveContainer::CreateInstance<SelectingDiceState>()),
      Moving(ActiveContainer::CreateInstance<MovingState>()),
      EndTurn(ActiveContainer::CreateInstance<EndTurnState>()),
      AutoMove(ActiveContainer::CreateInstance<AutoMoveState>()),
      LostConnection(ActiveContainer::CreateInstance<LostConnectionState>()),
      RecoveredConnection(ActiveContainer::CreateInstance<RecoveredConnectionState>()),
      Finish(ActiveContainer::CreateInstance<FinishState>()) {}

Kestrow::SDK::StateMachine::StatesAsync GameStatesProvider::GetStates() const {
    return {StartTurn, RollingDice, SpectatingRollDice, SelectingPawn,       SelectingDice, Moving,
            EndTurn,   AutoMove,    LostConnection,     RecoveredConnection, Finish};
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game

#pragma once

#include "client/base/core/statemachine/state_machine_async.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

class RecoveredConnectionState;

/// The states of a turn, made once for each match.
struct GameStatesProvider {
    GameStatesProvider();

    Kestrow::SDK::StateMachine::StatesAsync GetStates() const;

    using State = std::shared_ptr<Kestrow::SDK::StateMachine::StateAsync>;
    State StartTurn, RollingDice, SpectatingRollDice, SelectingPawn, SelectingDice, Moving, EndTurn, AutoMove,
        LostConnection;
    std::shared_ptr<RecoveredConnectionState> RecoveredConnection;
    State Finish;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game

#pragma once

#include "client/match/turn/states/turn_state.h"

// States in which nothing happens here until the server, the connection or the player goes on.

namespace TandrelRudivirod::Domain::StateMachines::Game {

/// The server plays the local turn. What it does is shown from here.
class AutoMoveState : public TurnState {};

/// The match is over.
class FinishState : public TurnState {};

/// Nothing can be asked of the server: the dice can't be tapped and the pawns rest.
class LostConnectionState : public TurnState {
protected:
    engine::Task<> Play(engine::CancellationToken run) override;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game

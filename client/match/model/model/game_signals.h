#pragma once

#include <memory>
#include <vector>

#include "client/base/core/react/i_signal_bus.h"
#include "client/match/model/model/game_status.h"

// What the match model tells the turn flow and the pawns, and what it hears from them.

namespace TandrelRudivirod::Domain::Signals::Game {

using Kestrow::SDK::React::Signal;

/// Every seat is ready.
struct StartedGameSignal : Signal {};

/// The match is over for this client.
struct FinishedGameSignal : Signal {};

/// A pawn arrived in the goal.
struct GoalReachedSignal : Signal {
    int PawnZone = -1;
};

/// The seats after a movement.
struct PlayersChangeSignal : Signal {
    std::shared_ptr<const std::vector<Models::Player>> Players;
};

/// The pawns that the player may choose now.
struct SelectablePawnsSignal : Signal {
    std::vector<Models::Pawn> SelectablePawns;
    std::shared_ptr<Models::DiceRollToMovement> DiceRollToMovement;
    /// Doubles want that before anything else: the pawns are those that can.
    bool HasToOpenBridge = false;
};

}  // namespace TandrelRudivirod::Domain::Signals::Game

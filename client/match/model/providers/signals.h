#pragma once

#include <memory>
#include <vector>

#include "client/base/core/react/i_signal_bus.h"
#include "client/match/model/model/game_status.h"
#include "client/servers/net/users/player_status.h"

// What the match providers publish: one signal for each variable, every time the server sends it, changed or not. The
// records may be kept; the next variable comes in a new one.

namespace TandrelRudivirod::Domain::Signals {

using Kestrow::SDK::React::Signal;

namespace RoomVars {

struct StatusChangeSignal : Signal {
    std::shared_ptr<const Models::GameStatus> Status;
};

struct StepChangeSignal : Signal {
    int Step = -1;
};

struct ConfigChangeSignal : Signal {
    std::shared_ptr<const Models::GameConfig> Config;
};

struct BoardChangeSignal : Signal {
    std::shared_ptr<const Models::Board> Board;
};

struct LastMovementUpdatedSignal : Signal {
    std::shared_ptr<const Models::LastMovement> LastMovement;
};

struct LastTimerChangedSignal : Signal {
    float TimerSeconds = 0;
    /// It is the time to decide on a re-roll.
    bool IsReRoll = false;
};

struct PlayerStatusChangedSignal : Signal {
    std::shared_ptr<const Models::PlayerStatus> Status;
};

}  // namespace RoomVars

namespace UserVars {

struct AvailableMovementsChangeSignal : Signal {
    /// One for each pending roll.
    std::vector<std::shared_ptr<Models::DiceRollToMovement>> AvailableDiceRollToMovements;
};

struct CurrentMovementsChangeSignal : Signal {
    std::shared_ptr<Models::DiceRollToMovement> CurrentDiceRollToMovement;

    bool HasMovements() const {
        return CurrentDiceRollToMovement && !CurrentDiceRollToMovement->MovementsByPawns.empty();
    }
};

struct PlayerZoneChangeSignal : Signal {};

}  // namespace UserVars

}  // namespace TandrelRudivirod::Domain::Signals

#pragma once

#include <string>

#include "client/core/react/i_signal_bus.h"

namespace TandrelRudivirod::Presentation {

/// How far the start of the game has come.
struct StartProgressSignal : Kestrow::SDK::React::Signal {
    float progress = 0;   ///< from 0 to 1; at 1 the player can go on
    std::string problem;  ///< what the player should know when it can't go on
};

/// The player wants to sit down at a table.
struct TableChosenSignal : Kestrow::SDK::React::Signal {
    std::string mode;  ///< as the game server names it
    std::string table;
};

}  // namespace TandrelRudivirod::Presentation

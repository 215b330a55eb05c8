#pragma once

#include "client/base/core/react/i_signal_bus.h"
#include "client/match/model/model/pawn.h"

namespace TandrelRudivirod::Domain::Signals::Game {

using Kestrow::SDK::React::Signal;

/// Asks the view of a pawn for another size.
struct ScaleSignal : Signal {
    enum class ScaleType { NEGATIVE, NEUTRAL, POSITIVE, POSITIVE_LIGHT };

    Models::PawnId Pawn;
    ScaleType Scale = ScaleType::NEUTRAL;
};

}  // namespace TandrelRudivirod::Domain::Signals::Game

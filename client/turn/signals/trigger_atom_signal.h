#pragma once

#include "client/core/react/i_signal_bus.h"

namespace TandrelRudivirod::Domain::Signals {

/// What the player did, or can do now: tutorial and missions go on with it.
enum class AtomTypes { TapDice = 7, ShowSelectablePawn = 8, SelectPawn = 9, SelectMovement = 10 };

struct TriggerAtomSignal : Kestrow::SDK::React::Signal {
    AtomTypes Atom{};
};

}  // namespace TandrelRudivirod::Domain::Signals

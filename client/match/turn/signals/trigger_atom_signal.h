#pragma once

#include "client/base/core/react/i_signal_bus.h"

namespace TandrelRudivirod::Domain::Signals {

/// What the player did, or can do now: tutorial and missions go on with it.
enum class AtomTypes {
    SelectMode = 1,
    SelectRoom = 3,
    StartMatch = 6,
    TapDice = 7,
    ShowSelectablePawn = 8,
    SelectPawn = 9,
    SelectMovement = 10,
    ShowEndGame = 11,
    SelectPetScreen = 12,
    SelectHomeScreen = 14
};

struct TriggerAtomSignal : Kestrow::SDK::React::Signal {
    AtomTypes Atom{};
};

}  // namespace TandrelRudivirod::Domain::Signals

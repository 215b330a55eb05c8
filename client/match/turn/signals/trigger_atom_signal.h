#pragma once

#include "client/base/core/react/i_signal_bus.h"

namespace TandrelRudivirod::Domain::Signals {

/// What the player did, or can do now: tutorial and missions go on with it.
enum class AtomTypes {
    EnterLobby,
    SelectMode,
    PreviousStepFinished,  ///< of the tutorial
    SelectRoom,
    SelectPet,
    SelectPlay,
    StartMatch,
    TapDice,
    ShowSelectablePawn,
    SelectPawn,
    SelectMovement,
    ShowEndGame,
    SelectPetScreen,
    UpgradePet,
    SelectHomeScreen,
    ShowLevelUp,
    SelectClaimRewards,
    SelectNewPet,
    NewMissionEntered
};

struct TriggerAtomSignal : Kestrow::SDK::React::Signal {
    AtomTypes Atom{};
};

/// The tutorial begins anew, and doesn't know what is open: whoever lets the player choose something says so again.
struct TutorialRestartedSignal : Kestrow::SDK::React::Signal {};

}  // namespace TandrelRudivirod::Domain::Signals

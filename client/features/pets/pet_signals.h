#pragma once

#include <cstdint>
#include <string>

#include "client/base/core/react/i_signal_bus.h"

// What the screens of the pets tell one another.

namespace TandrelRudivirod::Presentation {

class PetSelectorBox;

/// The player wants to see this one. The box outlives the call.
struct PetBoxSelectedSignal : Kestrow::SDK::React::Signal {
    PetSelectorBox* SelectedPet = nullptr;
};
/// A pet has reached its next level.
struct PetUpgradeSignal : Kestrow::SDK::React::Signal {
    std::string Uid;
};
/// Another pet comes along from now on.
struct PetEquippedSignal : Kestrow::SDK::React::Signal {};

namespace Ui::Popups::Signals {

/// So much energy has just been spent: the gauge shows it before the backend says so.
struct ConsumeEnergySignal : Kestrow::SDK::React::Signal {
    std::int32_t Energy = 0;
};
/// The player has got energy without an end.
struct ReceiveInfiniteEnergySignal : Kestrow::SDK::React::Signal {};

}  // namespace Ui::Popups::Signals
}  // namespace TandrelRudivirod::Presentation

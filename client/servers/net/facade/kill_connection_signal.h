#pragma once

#include "client/base/core/react/i_signal_bus.h"

namespace KestrowLib {

/// Testers want to see what happens when the connection breaks.
struct KillConnectionSignal : Kestrow::SDK::React::Signal {};

}  // namespace KestrowLib

#pragma once

#include "client/base/core/react/event.h"
#include "client/servers/net/records/game_mode.h"

namespace TandrelRudivirod::Domain::GameFramework {

/// Raised by the administrators' menu, which also keeps the choice in the device's preference "LudoModeActive".
struct AdminQaMenuEvents {
    static inline Kestrow::SDK::React::Event<GameMode> OnLudoGameModeChanged;
};

}  // namespace TandrelRudivirod::Domain::GameFramework

#pragma once

#include "client/core/react/event.h"

namespace KestrowLib {

/// Raised by the connection service as the game server is reached, lost and found again.
struct ConnectionEvents {
    static inline Kestrow::SDK::React::Event<> OnLoginComplete, OnLostConnection, OnRecoveredConnection;
    /// The server answers again after the app was in the background.
    static inline Kestrow::SDK::React::Event<> OnPingPongReady;
};

}  // namespace KestrowLib

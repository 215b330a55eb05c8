#pragma once

#include <string>

#include "client/base/core/react/event.h"

namespace KestrowLib {

/// Raised by the connection service as the player's way to the game server opens, is lost and found again.
struct ConnectionEvents {
    using Event = Kestrow::SDK::React::Event<>;

    /// The session and the country are known: the backend can be asked for everything else.
    static inline Event OnInitialConnectionDataReady;
    /// The backend has a name for this device.
    static inline Kestrow::SDK::React::Event<const std::string&> OnDeviceIdDataReady;
    /// The login that the device remembers doesn't hold any more: the player has to choose one.
    static inline Event OnInvalidKWToken;
    /// The first login of a session with the game server, the end of one, and later logins of the same player.
    static inline Event OnLoginComplete, OnLogoutComplete, OnReloginComplete;
    /// Whoever has played has logged out, or somebody else plays: what was theirs is forgotten.
    static inline Event OnPlayerGone;
    /// Two accounts of the player have become one.
    static inline Event OnPostMerge;
    static inline Event OnLostConnection, OnRecoveredConnection;
    /// The server answers again after the app was in the background.
    static inline Event OnPingPongReady;
};

}  // namespace KestrowLib

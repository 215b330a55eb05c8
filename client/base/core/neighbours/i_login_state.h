#pragma once

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

/// How the player has logged in. Guests have no login elsewhere.
class ILoginState : public Neighbour<ILoginState> {
public:
    virtual bool IsGuest() const { return true; }
    /// The login that was stored can still be used.
    virtual bool HasValidToken() const { return false; }
    /// Goes up when the player logs out, and when somebody else plays.
    virtual int PlayerNumber() const { return 0; }
};

}  // namespace KestrowLib

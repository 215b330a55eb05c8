#pragma once

#include "client/base/core/neighbours/neighbour.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

/// What guests are told about accounts.
class IAccounts : public Neighbour<IAccounts> {
public:
    /// What an account would give them, before they play without one; then they log in as they choose. False where it
    /// can't be shown.
    virtual bool OpenPopupLoginGuestAdvice(engine::Delegate<void(bool success)> /*onLogin*/) { return false; }
    /// A guest plays from now on, who may not do all that others do; or nobody, or somebody with an account.
    virtual void SetGuestIsPlaying(bool /*isPlaying*/) {}
};

}  // namespace KestrowLib

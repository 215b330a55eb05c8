#pragma once

#include <cstdint>

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

/// The cup, for the table at which one of its matches is played.
class ICup : public Neighbour<ICup> {
public:
    /// The player sits at such a table.
    virtual bool IsPlaying() const { return false; }
    /// In coins, for whoever wins the last round.
    virtual std::int64_t Prize() const { return 0; }
    /// Tells whoever sits elsewhere that a match of the cup waits for them. False when none does.
    virtual bool SayIfMatchWaits() { return false; }
    /// As soon as the player is there.
    virtual void ShowInLobby() {}
};

}  // namespace KestrowLib

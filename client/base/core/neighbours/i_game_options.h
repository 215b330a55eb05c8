#pragma once

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

/// Switches of the game that the backend may turn.
class IGameOptions : public Neighbour<IGameOptions> {
public:
    /// A game server that stays silent counts as lost.
    virtual bool EnableLagDisconnect() const { return true; }
};

}  // namespace KestrowLib

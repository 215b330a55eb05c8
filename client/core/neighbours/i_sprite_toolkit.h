#pragma once

#include <string>

#include "client/core/neighbours/neighbour.h"

namespace KestrowLib {

/// What draws the sprites of the older screens.
class ISpriteToolkit : public Neighbour<ISpriteToolkit> {
public:
    /// How detailed the pictures for this screen are: "1x", "2x" or "4x".
    virtual std::string CurrentPlatform() const { return "1x"; }
};

}  // namespace KestrowLib

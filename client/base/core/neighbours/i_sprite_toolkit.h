#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

/// What draws the sprites of the older screens.
class ISpriteToolkit : public Neighbour<ISpriteToolkit> {
public:
    /// How detailed the pictures in use are: "1x", "2x" or "4x". Those that fit the screen, unless somebody else knows.
    virtual std::string CurrentPlatform() const;
};

}  // namespace KestrowLib

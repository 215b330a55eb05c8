#pragma once

#include "engine/math/rect.h"

namespace KestrowLib {

/// What a window has to lie in, in the world.
struct FreeArea {
    static constexpr float WidestWindow = 760;

    engine::Rect view;   ///< that is seen, without what notches and round corners take
    float keyboard = 0;  ///< the upper edge of the keyboard; without one the screen's lower edge

    /// As it is now; but nothing moves away from under a finger.
    void Update();
    bool operator==(const FreeArea&) const = default;
};

}  // namespace KestrowLib

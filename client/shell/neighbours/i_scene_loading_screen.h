#pragma once

#include "engine/base/delegate.h"
#include "engine/base/ref.h"

namespace KestrowLib {

/// What a scene's own template for waits brings: a picture with a tip and a bar.
class ISceneLoadingScreen : public virtual engine::Tracked {
public:
    /// Tells whether it is there, or could not be shown. Nobody is told when it goes.
    virtual void Show(bool show, engine::Delegate<void(bool success)> onShown, bool animate) = 0;
    /// From 0 to 1.
    virtual void UpdateProgress(float fraction) = 0;
};

}  // namespace KestrowLib

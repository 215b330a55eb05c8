#pragma once

namespace KestrowLib {

/// The scene that is on may refuse touches for a while: after a click, during an animation.
struct SceneInput {
    /// Also without a scene that is ready.
    static bool IsBlocked();
    /// For so many seconds from now, or as long as somebody asked for before.
    static void Block(float seconds);
    /// Until everybody who acquired it has released it.
    static void Acquire();
    static void Release();
};

}  // namespace KestrowLib

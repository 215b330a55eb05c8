#pragma once

#include <algorithm>

namespace engine {

/// How sharp the packaged pictures are drawn, see SpriteAtlas: `Application::Current().Get<PictureDetail>()`. The main
/// loop follows it.
struct PictureDetail {
    float scale = 0;  ///< pixels for each of the pictures' own; 0: as many as the screen can show

    /// That many, on a screen of so many pixels. Pictures are drawn for phones 720 by 1280, which may also lie: turning
    /// one changes nothing.
    static float OfScreen(int width, int height) {
        const auto [shorter, longer] = std::minmax(width, height);
        return std::min(float(shorter) / 720, float(longer) / 1280);
    }
};

}  // namespace engine

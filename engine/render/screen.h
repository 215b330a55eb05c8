#pragma once

#include "engine/math/rect.h"

namespace engine {

/// The player's screen, in pixels. The main loop keeps it true; a test sets what it needs:
/// `Application::Current().Get<Screen>()`.
class Screen {
public:
    int Width() const { return width_; }
    int Height() const { return height_; }
    float Aspect() const { return float(width_) / float(height_); }
    /// Pixels per inch, 0 when unknown.
    float Density() const { return density_; }
    /// What neither cut-outs nor round corners hide.
    const Rect& SafeArea() const { return safeArea_; }

    void Set(int width, int height, float density) {
        width_ = width > 0 ? width : 1;
        height_ = height > 0 ? height : 1;
        density_ = density;
        safeArea_ = {0, 0, float(width_), float(height_)};
    }
    void SetSafeArea(const Rect& area) { safeArea_ = area; }

private:
    int width_ = 720;
    int height_ = 1280;
    float density_ = 0;
    Rect safeArea_{0, 0, 720, 1280};
};

}  // namespace engine

#pragma once

#include <string>

#include "engine/gfx/graphics_device.h"
#include "engine/gfx/image.h"
#include "engine/gfx/sprite_atlas.h"
#include "engine/render/render_system.h"
#include "tests/support/started_game.h"

namespace test_support {

/// Opened before the game is, and closed after it.
struct Display {
    Display(int width, int height) : device({.title = "Test", .width = width, .height = height, .headless = true}) {}
    engine::GraphicsDevice device;
};

/// The whole program with its servers on a screen in memory, which is drawn only for pictures.
class DrawnGame : Display, public StartedGame {
public:
    DrawnGame(int width, int height, const std::string& locale, bool isKnownGuest = true);

    engine::Image Picture();
    /// With a finger, where the object is seen.
    void Touch(const engine::SceneObject& object);
    /// Pages of the web have a process of their own, which knows nothing of the game's time: that stands still until
    /// they have come. True when there are any.
    bool WaitForPages();

private:
    engine::RenderSystem renderer_;
    engine::SpriteAtlas atlas_;
    bool isLooking_ = false;
};

}  // namespace test_support

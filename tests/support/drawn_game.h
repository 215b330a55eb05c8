#pragma once

#include <algorithm>
#include <string>

#include "engine/culture/culture.h"
#include "engine/files/program_folders.h"
#include "engine/gfx/graphics_device.h"
#include "engine/gfx/image.h"
#include "engine/gfx/screen_capture.h"
#include "engine/gfx/sprite_atlas.h"
#include "engine/render/render_system.h"
#include "engine/render/screen.h"
#include "engine/ui/web_view.h"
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
    DrawnGame(int width, int height, const std::string& locale, bool isKnownGuest = true)
        : Display(width, height),
          StartedGame(isKnownGuest),
          renderer_(device),
          atlas_(engine::DefaultAssetsFolder() + "/art", {.scale = std::min(float(width) / 720, float(height) / 1280),
                                                          .cacheFile = app.folder / "data/pictures"}) {
        app->Get<engine::Screen>().Set(width, height, 0);
        app->Assets().SetLoader<const engine::Sprite>([this](const std::string& name) { return atlas_.Find(name); });
        app->SetDraw([this] {
            if (!isLooking_) return;
            device.Present();
            renderer_.DrawFrame();
        });
        app->Get<engine::ScreenCapture>().take = [this] { return device.Capture(); };
        engine::Culture::SetCurrent(engine::Culture::Find(locale).value_or(engine::Culture::Invariant()));
    }

    engine::Image Picture() {
        isLooking_ = true;
        app.Step(2);
        isLooking_ = false;
        return device.Capture();
    }
    /// Pages of the web have a process of their own, which knows nothing of the game's time: that stands still until
    /// they have come. True when there are any.
    bool WaitForPages() {
        constexpr int Steps = 250;
        const auto isShown = [](const engine::WebView* page) { return page->IsShown(); };
        for (int i = 0; i < Steps; ++i) {
            if (!std::ranges::any_of(app->Scenes().FindAll<engine::WebView>(), isShown)) return i > 0;
            engine::Web::Current().WaitForActivity(std::chrono::milliseconds(4));
            server.Update();
            backend.Update();
            app.Step(1, 0);
        }
        return true;
    }

private:
    engine::RenderSystem renderer_;
    engine::SpriteAtlas atlas_;
    bool isLooking_ = false;
};

}  // namespace test_support

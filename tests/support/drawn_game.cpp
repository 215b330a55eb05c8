#include "tests/support/drawn_game.h"

#include <algorithm>

#include "engine/culture/culture.h"
#include "engine/files/program_folders.h"
#include "engine/gfx/picture_detail.h"
#include "engine/gfx/screen_capture.h"
#include "engine/gfx/sprite.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/web_view.h"
#include "engine/web/web.h"

namespace test_support {

DrawnGame::DrawnGame(int width, int height, const std::string& locale, bool isKnownGuest)
    : Display(width, height),
      StartedGame(isKnownGuest),
      renderer_(device),
      atlas_(engine::DefaultAssetsFolder() + "/art",
             {.scale = engine::PictureDetail::OfScreen(width, height), .cacheFile = app.folder / "data/pictures"}) {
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

engine::Image DrawnGame::Picture() {
    isLooking_ = true;
    app.Step(2);
    isLooking_ = false;
    return device.Capture();
}

void DrawnGame::Touch(const engine::SceneObject& object) {
    Picture();  // older widgets take touches only once they have been drawn
    const engine::Vec2 place = engine::Camera::Main()->WorldToScreen(object.Transform().Position());
    auto& input = app->Get<engine::Input>();
    input.Press(0, place);
    Run(0.1);
    input.Release(0, place);
    Run(0.1);
}

bool DrawnGame::WaitForPages() {
    constexpr int Steps = 250;
    const auto isLoading = [](const engine::WebView* page) { return page->IsShown(); };
    for (int i = 0; i < Steps; ++i) {
        if (!std::ranges::any_of(app->Scenes().FindAll<engine::WebView>(), isLoading)) return i > 0;
        engine::Web::Current().WaitForActivity(std::chrono::milliseconds(4));
        server.Update();
        backend.Update();
        app.Step(1, 0);
    }
    return true;
}

}  // namespace test_support

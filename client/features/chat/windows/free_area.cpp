#include "client/features/chat/windows/free_area.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/input/input.h"
#include "engine/input/screen_keyboard.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"

namespace KestrowLib {

void FreeArea::Update() {
    auto& app = engine::Application::Current();
    const auto* const camera = engine::Camera::Main();
    const auto isDown = [](const engine::Pointer& finger) { return finger.phase < engine::PointerPhase::Ended; };
    const bool isTouched = std::ranges::any_of(app.Get<engine::Input>().Pointers(), isDown);
    if (!camera || (isTouched && view.height > 0)) return;
    const auto& screen = app.Get<engine::Screen>();
    const engine::Rect all = camera->WorldView(), safe = screen.SafeArea();
    const float unit = all.height / float(screen.Height());
    view = {all.x + safe.x * unit, all.y + safe.y * unit, safe.width * unit, safe.height * unit};
    keyboard = all.y + float(app.Get<engine::ScreenKeyboard>().Height()) * unit;
}

}  // namespace KestrowLib

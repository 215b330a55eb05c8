#pragma once

#include <functional>

#include "engine/gfx/image.h"

namespace engine {

/// What the player sees, for components: `co_await EndOfFrame(); Application::Current().Get<ScreenCapture>().take()`.
/// There is nothing to call where nothing is drawn.
struct ScreenCapture {
    std::function<Image()> take;
};

}  // namespace engine

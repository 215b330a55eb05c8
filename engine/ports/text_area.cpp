#include "engine/ports/text_area.h"

#include <SDL.h>

#include "engine/app/application.h"
#include "engine/render/screen.h"

namespace engine {

/// The system counts from the upper left, and on dense screens in larger units than pixels.
void TellTextArea(const Rect& area) {
    SDL_Window* const window = SDL_WasInit(SDL_INIT_VIDEO) ? SDL_GetKeyboardFocus() : nullptr;
    if (!window) return;
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    const Screen& screen = Application::Current().Get<Screen>();
    const float across = float(width) / float(screen.Width()), down = float(height) / float(screen.Height());
    const SDL_Rect place{int(area.x * across), int((float(screen.Height()) - area.Max().y) * down),
                         int(area.width * across), int(area.height * down)};
    SDL_SetTextInputRect(&place);
}

}  // namespace engine

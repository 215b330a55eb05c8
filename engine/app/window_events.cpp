/*
 * Carries SDL's events to the application and its input. Poll empties the queue through Handle,
 * which passes window and key events to their own methods, and then tells Screen the present size.
 * Positions are turned into pixels of the picture, with y growing upwards. The mouse is pointer 0
 * and fingers are numbered from 1, so both can be down at once. FrameSeconds tells the main loop
 * how long a frame should take in the window's present state.
 */
#include "engine/app/window_events.h"

#include <SDL.h>

#include "engine/app/application.h"
#include "engine/gfx/graphics_device.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"

namespace engine {
namespace {

// Ten frames a second are enough while nobody sees the picture or the game is paused.
constexpr double HiddenFrame = 0.1;
constexpr int UsualDisplayRate = 60;

}  // namespace

WindowEvents::WindowEvents(Application& application, GraphicsDevice& device)
    : application_(application), device_(device), input_(application.Get<Input>()) {}

void WindowEvents::Poll() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) Handle(event);
    // Done on every poll, because Handle has no case for a changed size.
    application_.Get<Screen>().Set(device_.Width(), device_.Height(), device_.Density());
}

double WindowEvents::FrameSeconds() const {
    if (device_.IsHeadless()) return HeadlessFrame;
    const bool isHidden = SDL_GetWindowFlags(device_.Window()) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED);
    if (isHidden || application_.IsPaused()) return HiddenFrame;
    SDL_DisplayMode mode{};
    SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(device_.Window()), &mode);
    // At 60 Hz this gives 15 ms instead of 16.7. The rate is 0 when SDL doesn't know it, and then
    // the usual one stands in.
    return 0.9 / (mode.refresh_rate > 0 ? mode.refresh_rate : UsualDisplayRate);
}

// SDL counts mouse positions in window units from the top, and on dense displays a unit is more
// than one pixel. In a window of 800x600 with a picture of 1600x1200, the point (200, 150) becomes
// (400, 900).
Vec2 WindowEvents::Pixel(float x, float y) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(device_.Window(), &width, &height);
    return {x * float(device_.Width()) / float(width),
            float(device_.Height()) * (1 - y / float(height > 0 ? height : 1))};
}

// SDL gives touches as fractions of the window from 0 to 1, so the window's size isn't needed
// here.
Vec2 WindowEvents::Finger(const SDL_TouchFingerEvent& finger) const {
    return {finger.x * float(device_.Width()), (1 - finger.y) * float(device_.Height())};
}

void WindowEvents::Handle(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            application_.Quit();
            break;
        case SDL_APP_LOWMEMORY:
            application_.LowMemory();
            break;
        case SDL_APP_WILLENTERBACKGROUND:
            application_.Pause(true);
            break;
        case SDL_APP_DIDENTERFOREGROUND:
            application_.Pause(false);
            break;
        case SDL_WINDOWEVENT:
            HandleWindow(event.window);
            break;
        case SDL_MOUSEBUTTONDOWN:
            // SDL also reports touches as a mouse. Without this test a finger would press twice,
            // as pointer 0 and as itself. SDL's buttons count from 1, so the left one becomes 0.
            if (event.button.which != SDL_TOUCH_MOUSEID)
                input_.Press(0, Pixel(float(event.button.x), float(event.button.y)), event.button.button - 1);
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.which != SDL_TOUCH_MOUSEID)
                input_.Release(0, Pixel(float(event.button.x), float(event.button.y)));
            break;
        case SDL_MOUSEMOTION:
            if (event.motion.which != SDL_TOUCH_MOUSEID)
                input_.Move(0, Pixel(float(event.motion.x), float(event.motion.y)));
            break;
        case SDL_MOUSEWHEEL:
            input_.Scroll({event.wheel.preciseX, event.wheel.preciseY});
            break;
        case SDL_FINGERDOWN:
            // Finger 1007 becomes pointer 8. The added 1 keeps finger 0 apart from the mouse.
            // Down, up and motion must use the same formula, or a press would never find its
            // release.
            input_.Press(int(event.tfinger.fingerId % 1000) + 1, Finger(event.tfinger));
            break;
        case SDL_FINGERUP:
            input_.Release(int(event.tfinger.fingerId % 1000) + 1, Finger(event.tfinger));
            break;
        case SDL_FINGERMOTION:
            input_.Move(int(event.tfinger.fingerId % 1000) + 1, Finger(event.tfinger));
            break;
        case SDL_TEXTINPUT:
            input_.Type(event.text.text);
            break;
        case SDL_TEXTEDITING:
            input_.Compose(event.edit.text);
            break;
        case SDL_KEYDOWN:
            HandleKey(event.key.keysym);
            break;
        default:
            break;
    }
}

void WindowEvents::HandleWindow(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_MINIMIZED:
            application_.Pause(true);
            break;
        case SDL_WINDOWEVENT_RESTORED:
            application_.Pause(false);
            break;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            application_.Focus(true);
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            // The release of a held button or finger may never arrive once the focus is gone, so
            // all presses end here, before the application hears of it.
            input_.CancelAll();
            application_.Focus(false);
            break;
        default:
            break;
    }
}

// SDL repeats this event while a key is held, so a held Backspace goes on deleting. Typed letters
// arrive as text events instead, and here they count only together with Ctrl or the Command key.
void WindowEvents::HandleKey(const SDL_Keysym& pressed) {
    static constexpr std::pair<SDL_Keycode, Key> Keys[] = {{SDLK_ESCAPE, Key::Escape}, {SDLK_AC_BACK, Key::Escape},
                                                           {SDLK_RETURN, Key::Enter},  {SDLK_BACKSPACE, Key::Backspace},
                                                           {SDLK_DELETE, Key::Delete}, {SDLK_LEFT, Key::Left},
                                                           {SDLK_RIGHT, Key::Right},   {SDLK_HOME, Key::Home},
                                                           {SDLK_END, Key::End},       {SDLK_TAB, Key::Tab}};
    static constexpr std::pair<SDL_Keycode, Key> Shortcuts[] = {
        {SDLK_a, Key::SelectAll}, {SDLK_c, Key::Copy}, {SDLK_x, Key::Cut}, {SDLK_v, Key::Paste}};
    // Comes before the keys, so that PressKey meets the present state of Shift.
    input_.HoldShift(pressed.mod & KMOD_SHIFT);
    for (const auto& [known, key] : Keys)
        if (known == pressed.sym) input_.PressKey(key);
    for (const auto& [known, key] : Shortcuts)
        if (known == pressed.sym && pressed.mod & (KMOD_CTRL | KMOD_GUI)) input_.PressKey(key);
}

}  // namespace engine

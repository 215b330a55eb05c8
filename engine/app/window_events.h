#pragma once

#include "engine/math/vec.h"

union SDL_Event;
struct SDL_Keysym;
struct SDL_TouchFingerEvent;
struct SDL_WindowEvent;

namespace engine {

class Application;
class GraphicsDevice;
class Input;

/// Hands what happens to the window on to the program: touches, keys, and whether anybody looks.
class WindowEvents {
public:
    /// Seconds of a frame that is drawn into memory.
    static constexpr double HeadlessFrame = 1.0 / 60;

    WindowEvents(Application& application, GraphicsDevice& device);

    void Poll();
    /// How long a frame should take. A display that waits for its next picture holds frames by itself: to miss none of
    /// them, they are a little shorter than the display's own.
    double FrameSeconds() const;

private:
    Vec2 Pixel(float x, float y) const;
    Vec2 Finger(const SDL_TouchFingerEvent& finger) const;
    void Handle(const SDL_Event& event);
    void HandleWindow(const SDL_WindowEvent& event);
    void HandleKey(const SDL_Keysym& pressed);

    Application& application_;
    GraphicsDevice& device_;
    Input& input_;
};

}  // namespace engine

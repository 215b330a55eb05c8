#pragma once

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>

struct SDL_Window;

namespace engine {

struct Image;
class RenderTexture;

/// Nothing was found that can draw. The message says what was tried and what would help.
class GraphicsUnavailableException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

struct GraphicsOptions {
    std::string title = "Game";
    int width = 720;
    int height = 1280;
    bool headless = false;            ///< draw into memory, without a window
    bool fallBackToHeadless = false;  ///< go on without a window where there is no display
};

/// The window, or the memory that stands for it, and the OpenGL ES 3.0 context. One at a time, on the main thread;
/// textures, shaders and draw lists are made while it lives.
class GraphicsDevice {
public:
    /// Throws GraphicsUnavailableException.
    explicit GraphicsDevice(const GraphicsOptions& options);
    ~GraphicsDevice();
    GraphicsDevice(const GraphicsDevice&) = delete;
    GraphicsDevice& operator=(const GraphicsDevice&) = delete;

    /// Size of the picture in pixels. Follows the window: ask again every frame.
    int Width() const;
    int Height() const;
    /// Pixels per inch, 0 when unknown.
    float Density() const { return density_; }
    void Resize(int width, int height);

    /// Shows what was drawn, and logs what OpenGL complained about since the last call.
    void Present();

    /// What was drawn so far. Call it before Present.
    Image Capture() const;

    bool IsHeadless() const { return memory_ != nullptr; }
    /// The window whose events the program reads; there is one also without a display.
    SDL_Window* Window() const;
    /// What draw lists draw into when their camera has no target.
    std::uint32_t Framebuffer() const;

private:
    struct Screen;

    std::unique_ptr<Screen> screen_;
    std::shared_ptr<const void> life_;
    std::unique_ptr<RenderTexture> memory_;  // in place of the window when headless
    float density_ = 0;
    std::string driver_;
    std::uint32_t lastError_ = 0;
};

}  // namespace engine

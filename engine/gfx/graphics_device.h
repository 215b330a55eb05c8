#pragma once

#include <memory>
#include <stdexcept>
#include <string>

struct SDL_Window;

namespace engine {

struct Image;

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
    /// Pixels per inch, 0 when unknown. A test may set its own.
    float Density() const { return density_; }
    void SetDensity(float pixelsPerInch) { density_ = pixelsPerInch; }
    void Resize(int width, int height);

    /// Shows what was drawn and reports what OpenGL complained about since the last call.
    void Present();

    /// What was drawn so far. Call it before Present.
    Image Capture() const;
    /// False, with a logged reason, when the file can't be written.
    bool SaveScreenshot(const std::string& path) const;

    bool IsHeadless() const { return headless_; }
    /// The window whose events the program reads; also there without a display.
    SDL_Window* Window() const { return window_; }
    /// Name and version of the driver, for logs.
    const std::string& Driver() const { return driver_; }

private:
    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    bool headless_ = false;
    float density_ = 0;
    std::string driver_;
};

}  // namespace engine

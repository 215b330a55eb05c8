#include "engine/gfx/graphics_device.h"

#include <GLES3/gl3.h>
#include <SDL.h>

#include "engine/console/console.h"
#include "engine/gfx/image.h"
#include "engine/gfx/render_texture.h"

namespace engine {
namespace {

[[noreturn]] void Fail(const std::string& what) { throw GraphicsUnavailableException(what + ": " + SDL_GetError()); }

const char* ErrorName(GLenum error) {
    switch (error) {
        case GL_INVALID_ENUM:
            return "invalid enumeration";
        case GL_INVALID_VALUE:
            return "invalid value";
        case GL_INVALID_OPERATION:
            return "invalid operation";
        case GL_INVALID_FRAMEBUFFER_OPERATION:
            return "invalid framebuffer";
        case GL_OUT_OF_MEMORY:
            return "out of memory";
        default:
            return "unknown error";
    }
}

float DensityOf(SDL_Window* window) {
    float diagonal = 0;
    return SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window), &diagonal, nullptr, nullptr) == 0 ? diagonal : 0;
}

}  // namespace

/// SDL's window and its context. Half of it is taken down again when the rest can't be had.
struct GraphicsDevice::Screen {
    bool hasVideo = false;
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;

    Screen() = default;
    Screen(const GraphicsOptions& options, bool headless);
    ~Screen() {
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
        if (hasVideo) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
};

GraphicsDevice::Screen::Screen(const GraphicsOptions& options, bool headless) : Screen() {
    if (headless) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    hasVideo = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    if (headless) SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    if (!hasVideo) Fail("No display can be opened");
    // SDL takes the driver without a display by itself. Whoever asked for a window must hear of it.
    const std::string system = SDL_GetCurrentVideoDriver();
    if (!headless && system == "offscreen") throw GraphicsUnavailableException("There is no display for a window");

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                              options.height, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) Fail("No window can be opened on " + system);
    context = SDL_GL_CreateContext(window);
    if (!context) Fail("OpenGL ES 3.0 is missing on " + system);
    SDL_GL_SetSwapInterval(headless ? 0 : 1);
}

GraphicsDevice::GraphicsDevice(const GraphicsOptions& options) {
    if (GraphicsHandle::CanDraw()) throw GraphicsUnavailableException("There is a graphics device already");
    bool headless = options.headless;
    try {
        screen_ = std::make_unique<Screen>(options, headless);
    } catch (const GraphicsUnavailableException& problem) {
        if (headless || !options.fallBackToHeadless) throw;
        LogWarning(problem.what() + std::string(". Drawing into memory instead."));
        headless = true;
        screen_ = std::make_unique<Screen>(options, headless);
    }
    life_ = std::make_shared<char>();
    GraphicsHandle::currentDevice = life_;
    driver_ = reinterpret_cast<const char*>(glGetString(GL_RENDERER)) + std::string(", ") +
              reinterpret_cast<const char*>(glGetString(GL_VERSION));
    if (headless) {
        memory_ = std::make_unique<RenderTexture>("Screen", options.width, options.height);
    } else {
        density_ = DensityOf(screen_->window);
    }
}

GraphicsDevice::~GraphicsDevice() = default;

SDL_Window* GraphicsDevice::Window() const { return screen_->window; }

int GraphicsDevice::Width() const {
    int width = 0;
    if (memory_) return memory_->Width();
    SDL_GL_GetDrawableSize(screen_->window, &width, nullptr);
    return width;
}

int GraphicsDevice::Height() const {
    int height = 0;
    if (memory_) return memory_->Height();
    SDL_GL_GetDrawableSize(screen_->window, nullptr, &height);
    return height;
}

void GraphicsDevice::Resize(int width, int height) {
    SDL_SetWindowSize(screen_->window, width, height);
    if (memory_) memory_ = std::make_unique<RenderTexture>("Screen", width, height);
}

std::uint32_t GraphicsDevice::Framebuffer() const { return memory_ ? memory_->Framebuffer().Number() : 0; }

void GraphicsDevice::Present() {
    // Without a window nobody else sends the drawing commands off, and the driver would collect them without end.
    if (memory_)
        glFlush();
    else
        SDL_GL_SwapWindow(screen_->window);
    // A faulty call repeats in every frame; once is enough to find it.
    for (GLenum error = glGetError(); error != GL_NO_ERROR; error = glGetError()) {
        if (error == lastError_) continue;
        lastError_ = error;
        LogError(std::string("OpenGL reports: ") + ErrorName(error));
    }
}

Image GraphicsDevice::Capture() const {
    Image image(Width(), Height());
    glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer());
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    // Whatever alpha was left behind, nothing shows through a screen.
    for (std::size_t i = 3; i < image.pixels.size(); i += 4) image.pixels[i] = 255;
    return image;
}

}  // namespace engine

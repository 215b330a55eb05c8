#include "engine/app/main_loop.h"

#include <SDL.h>

#include <charconv>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <thread>

#include "engine/app/application.h"
#include "engine/assets/packaged_files.h"
#include "engine/audio/audio.h"
#include "engine/console/console.h"
#include "engine/files/files.h"
#include "engine/files/program_folders.h"
#include "engine/gfx/graphics_device.h"
#include "engine/gfx/image.h"
#include "engine/gfx/picture_detail.h"
#include "engine/gfx/screen_capture.h"
#include "engine/gfx/sprite.h"
#include "engine/gfx/sprite_atlas.h"
#include "engine/gfx/sprite_collection.h"
#include "engine/input/input.h"
#include "engine/input/touch.h"
#include "engine/ports/opened_links.h"
#include "engine/render/render_system.h"
#include "engine/render/screen.h"
#include "engine/tasks/background.h"

namespace engine {
namespace {

using Clock = std::chrono::steady_clock;

constexpr double HeadlessFrame = 1.0 / 60;
constexpr double HiddenFrame = 0.1;
constexpr double LongestFrame = 0.25;  ///< after a stall the game goes on where it stood
constexpr int UsualDisplayRate = 60;
constexpr std::chrono::milliseconds LongestGoodbye{100};

constexpr char Help[] =
    "Options:\n"
    "  --headless         draw into memory, without a window\n"
    "  --size WxH         size of the picture in pixels\n"
    "  --frames N         end after so many frames\n"
    "  --screenshot FILE  save the last frame as PNG\n"
    "  --seed N           repeat the same chance\n"
    "  --data DIR         folder for what the game stores\n"
    "  --link URL         start as if the player had opened this link\n"
    "  --log              write the log to the terminal, too\n";

constexpr char NoDisplay[] =
    "There is no display, so the game plays on unseen. To get a picture of it:\n"
    "  --headless --frames 300 --screenshot game.png\n";

template <class T>
bool ReadNumber(std::string_view text, T& number) {
    const auto end = std::from_chars(text.data(), text.data() + text.size(), number);
    return end.ec == std::errc() && end.ptr == text.data() + text.size();
}

/// Hands the window's events on.
class Events {
public:
    Events(Application& application, GraphicsDevice& device)
        : application_(application), device_(device), input_(application.Get<Input>()) {}

    /// How long a frame should take. A display that waits for its next picture holds frames by itself: to miss none of
    /// them, they are a little shorter than the display's own.
    double FrameSeconds() const {
        if (device_.IsHeadless()) return HeadlessFrame;
        const bool isHidden = SDL_GetWindowFlags(device_.Window()) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED);
        if (isHidden || application_.IsPaused()) return HiddenFrame;
        SDL_DisplayMode mode{};
        SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(device_.Window()), &mode);
        return 0.9 / (mode.refresh_rate > 0 ? mode.refresh_rate : UsualDisplayRate);
    }

    void Poll() {
        SDL_Event event;
        while (SDL_PollEvent(&event)) Handle(event);
        application_.Get<Screen>().Set(device_.Width(), device_.Height(), device_.Density());
    }

private:
    Vec2 Pixel(float x, float y) const {
        int width = 1, height = 1;
        SDL_GetWindowSize(device_.Window(), &width, &height);
        return {x * float(device_.Width()) / float(width),
                float(device_.Height()) * (1 - y / float(height > 0 ? height : 1))};
    }
    Vec2 Finger(const SDL_TouchFingerEvent& finger) const {
        return {finger.x * float(device_.Width()), (1 - finger.y) * float(device_.Height())};
    }

    void Handle(const SDL_Event& event) {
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

    void HandleWindow(const SDL_WindowEvent& event) {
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
                input_.CancelAll();
                application_.Focus(false);
                break;
            default:
                break;
        }
    }

    void HandleKey(const SDL_Keysym& pressed) {
        static constexpr std::pair<SDL_Keycode, Key> Keys[] = {
            {SDLK_ESCAPE, Key::Escape}, {SDLK_AC_BACK, Key::Escape},
            {SDLK_RETURN, Key::Enter},  {SDLK_BACKSPACE, Key::Backspace},
            {SDLK_DELETE, Key::Delete}, {SDLK_LEFT, Key::Left},
            {SDLK_RIGHT, Key::Right},   {SDLK_HOME, Key::Home},
            {SDLK_END, Key::End},       {SDLK_TAB, Key::Tab}};
        static constexpr std::pair<SDL_Keycode, Key> Shortcuts[] = {
            {SDLK_a, Key::SelectAll}, {SDLK_c, Key::Copy}, {SDLK_x, Key::Cut}, {SDLK_v, Key::Paste}};
        input_.HoldShift(pressed.mod & KMOD_SHIFT);
        for (const auto& [known, key] : Keys)
            if (known == pressed.sym) input_.PressKey(key);
        for (const auto& [known, key] : Shortcuts)
            if (known == pressed.sym && pressed.mod & (KMOD_CTRL | KMOD_GUI)) input_.PressKey(key);
    }

    Application& application_;
    GraphicsDevice& device_;
    Input& input_;
};

void TakeLibraryMessage(void*, int, SDL_LogPriority priority, const char* message) {
    if (priority >= SDL_LOG_PRIORITY_ERROR)
        LogError(message);
    else if (priority == SDL_LOG_PRIORITY_WARN)
        LogWarning(message);
    else
        Log(message);
}

}  // namespace

bool ProgramOptions::Read(int argc, char** argv, int& exitCode) {
    exitCode = 2;
    for (int i = 1; i < argc; ++i) {
        const std::string_view name = argv[i];
        const std::string_view value = i + 1 < argc ? argv[i + 1] : "";
        bool right = false;
        if (name == "--help") {
            std::fputs(Help, stdout);
            exitCode = 0;
            return false;
        }
        if (name == "--headless") {
            headless = true;
            continue;
        }
        if (name == "--log") {
            log = true;
            continue;
        }
        if (name == "--size") {
            const std::size_t cross = value.find('x');
            right = cross != value.npos && ReadNumber(value.substr(0, cross), width) &&
                    ReadNumber(value.substr(cross + 1), height) && width > 0 && height > 0 && width <= 8192 &&
                    height <= 8192;
        } else if (name == "--frames") {
            right = ReadNumber(value, frames) && frames > 0;
        } else if (name == "--seed") {
            right = ReadNumber(value, seed);
        } else if (name == "--screenshot") {
            screenshot = value;
            right = !value.empty();
        } else if (name == "--link") {
            link = value;
            right = !value.empty();
        } else if (name == "--data") {
            data = value;
            right = !value.empty();
        } else {
            std::fprintf(stderr, "There is no option '%s'.\n%s", argv[i], Help);
            return false;
        }
        if (!right) {
            std::fprintf(stderr, "'%s' doesn't fit the option %s.\n%s", std::string(value).c_str(), argv[i], Help);
            return false;
        }
        ++i;
    }
    return true;
}

FramePace::Time FramePace::NextFrame(Time now, double seconds) {
    return due_ =
               std::max(due_ + std::chrono::duration_cast<Time::duration>(std::chrono::duration<double>(seconds)), now);
}

int RunProgram(const ProgramOptions& options, const std::string& title, const std::function<void()>& start,
               const std::function<void()>& end) {
    SetTerminalOutput(options.log);
    SDL_LogSetOutputFunction(&TakeLibraryMessage, nullptr);
    const std::string wanted = options.data.empty() ? DefaultDataFolder("rudivirod", "client") : options.data;
    // Who starts the game again at once goes on as the same player, while a second game hardly notices the wait.
    const OwnFolder folder(wanted, [tries = 0]() mutable {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        return ++tries <= 50;
    });
    const std::string& data = folder.Path();
    if (const auto problem = MakeFolders(data))
        std::fprintf(stderr, "Nothing is kept after this run: %s\n", problem->c_str());
    if (data != wanted)
        std::fprintf(stderr, "Another game is running: this one plays for itself, with its data in %s\n", data.c_str());

    GraphicsOptions graphics{.title = title, .headless = options.headless, .fallBackToHeadless = true};
    if (options.width) graphics.width = options.width;
    if (options.height) graphics.height = options.height;
    std::unique_ptr<GraphicsDevice> device;
    try {
        device = std::make_unique<GraphicsDevice>(graphics);
    } catch (const GraphicsUnavailableException& e) {
        std::fprintf(stderr, "%s\n", e.what());
        return 1;
    }
    if (device->IsHeadless() && !options.headless) std::fputs(NoDisplay, stderr);

    Application application(
        {.assets = DefaultAssetsFolder(), .data = data, .seed = options.seed ? options.seed : std::random_device()()});
    application.Get<Screen>().Set(device->Width(), device->Height(), device->Density());
    RenderSystem renderer(*device);
    // Pictures are drawn for a screen 720 wide.
    const auto scale = [&] {
        const float chosen = application.Get<PictureDetail>().scale;
        return chosen > 0 ? chosen : std::min(device->Width() / 720.f, device->Height() / 1280.f);
    };
    SpriteAtlas atlas(PackagedFilePath("art"), {.scale = scale(), .cacheFile = data + "/pictures.cache"});
    application.Assets().SetLoader<const Sprite>([&](const std::string& name) {
        const auto packaged = atlas.Find(name);
        return packaged ? packaged : FindBundledSprite(name);
    });
    if (!device->IsHeadless()) application.Get<Audio>().Open();
    Events events(application, *device);
    application.SetDraw([&] { renderer.DrawFrame(); });
    application.Get<ScreenCapture>().take = [&] { return device->Capture(); };
    if (!options.link.empty()) application.Get<OpenedLinks>().Open(options.link);
    start();

    int exitCode = 0;
    FramePace pace;
    auto last = Clock::now();
    for (int frame = 1; !application.IsQuitting(); ++frame) {
        events.Poll();
        atlas.Follow(scale());
        const auto now = Clock::now();
        const double passed = std::chrono::duration<double>(now - last).count();
        last = now;
        application.Step(device->IsHeadless() ? HeadlessFrame : std::min(passed, LongestFrame));
        if (options.frames && frame >= options.frames) {
            if (!options.screenshot.empty() && !device->Capture().SavePng(options.screenshot)) exitCode = 1;
            application.Quit();
        }
        device->Present();
        std::this_thread::sleep_until(pace.NextFrame(Clock::now(), events.FrameSeconds()));
    }
    application.Shutdown();
    end();
    // All is kept that is to be kept, and nobody waits for what is done beside the frame.
    if (!application.Get<BackgroundThreads>().End(LongestGoodbye)) std::_Exit(exitCode);
    return exitCode;
}

}  // namespace engine

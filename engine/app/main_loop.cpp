/*
 * Runs the program from its options to its exit code. RunProgram settles the data folder, opens
 * the graphics device, builds the application, the renderer and the sprite atlas, and then steps
 * frames until the application is quitting. What is made later refers to what was made earlier, so
 * the order of the locals matters for setting up and for tearing down. A frame polls events first,
 * then steps, then presents, and FramePace says how long to sleep before the next.
 */
#include "engine/app/main_loop.h"

#include <SDL.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <thread>

#include "engine/app/application.h"
#include "engine/app/window_events.h"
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
#include "engine/ports/opened_links.h"
#include "engine/render/render_system.h"
#include "engine/render/screen.h"
#include "engine/tasks/background.h"

namespace engine {
namespace {

using Clock = std::chrono::steady_clock;

constexpr double LongestFrame = 0.25;  ///< after a stall the game goes on where it stood
constexpr std::chrono::milliseconds LongestGoodbye{100};

constexpr char NoDisplay[] =
    "There is no display, so the game plays on unseen. To get a picture of it:\n"
    "  --headless --frames 300 --screenshot game.png\n";

// SDL's priorities rise with their weight, so the first test takes critical messages along with
// errors, and what lies below a warning becomes plain log.
void TakeLibraryMessage(void*, int, SDL_LogPriority priority, const char* message) {
    if (priority >= SDL_LOG_PRIORITY_ERROR)
        LogError(message);
    else if (priority == SDL_LOG_PRIORITY_WARN)
        LogWarning(message);
    else
        Log(message);
}

}  // namespace

// The next frame is due one frame after the last due time, not after now, so small delays don't
// add up. With 15 ms a frame and 100 ms due before, a call at 105 answers 115, while a call at 140
// answers 140 and counts on from there.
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
        // Says yes fifty times, 20 ms apart, and no on the 51st call, which makes about a second
        // of trying.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        return ++tries <= 50;
    });
    const std::string& data = folder.Path();
    if (const auto problem = MakeFolders(data))
        std::fprintf(stderr, "Nothing is kept after this run: %s\n", problem->c_str());
    if (data != wanted)
        std::fprintf(stderr, "Another game is running: this one plays for itself, with its data in %s\n", data.c_str());

    GraphicsOptions graphics{.title = title, .headless = options.headless, .fallBackToHeadless = true};
    // A size of 0 leaves the default of GraphicsOptions in place.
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
    // Asked anew in each frame, so that a resized window or another chosen detail reaches the
    // atlas while the game runs.
    const auto scale = [&] {
        const float chosen = application.Get<PictureDetail>().scale;
        return chosen > 0 ? chosen : PictureDetail::OfScreen(device->Width(), device->Height());
    };
    SpriteAtlas atlas(PackagedFilePath("art"), {.scale = scale(), .cacheFile = data + "/pictures.cache"});
    // Must be set before start(), which may already load sprites. The atlas is asked first, so a
    // bundle's sprite can't replace a packaged one of the same name.
    application.Assets().SetLoader<const Sprite>([&](const std::string& name) {
        const auto packaged = atlas.Find(name);
        return packaged ? packaged : FindBundledSprite(name);
    });
    if (!device->IsHeadless()) application.Get<Audio>().Open();
    WindowEvents events(application, *device);
    application.SetDraw([&] { renderer.DrawFrame(); });
    application.Get<ScreenCapture>().take = [&] { return device->Capture(); };
    if (!options.link.empty()) application.Get<OpenedLinks>().Open(options.link);
    start();

    int exitCode = 0;
    FramePace pace;
    // Taken after start(), so that its loading time doesn't count as part of the first step.
    auto last = Clock::now();
    for (int frame = 1; !application.IsQuitting(); ++frame) {
        events.Poll();
        atlas.Follow(scale());
        const auto now = Clock::now();
        const double passed = std::chrono::duration<double>(now - last).count();
        last = now;
        // Unseen frames all take the same time, however fast the machine is. Otherwise a stall of
        // 3 s is stepped as 0.25 s.
        application.Step(device->IsHeadless() ? WindowEvents::HeadlessFrame : std::min(passed, LongestFrame));
        // Frames count from 1, so --frames 300 ends with the 300th step. The picture is captured
        // after that step and before Present; if it can't be saved, the run still ends in order,
        // but with exit code 1.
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
    // Leaving this way destroys the locals, the application before the device. The _Exit above
    // skips all destructors, since threads may still be running.
    return exitCode;
}

}  // namespace engine

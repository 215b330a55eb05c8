#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "engine/app/clock.h"
#include "engine/assets/asset_library.h"
#include "engine/base/delegate.h"
#include "engine/base/random.h"
#include "engine/scene/scene_manager.h"
#include "engine/tasks/scheduler.h"

namespace engine {

/// The running program: its clocks, tasks, scenes and chance, and the order of a frame. There is one at a time; tests
/// make their own and step it by hand.
class Application {
public:
    struct Options {
        std::string assets = "assets";  ///< packaged, read-only
        std::string data = "data";      ///< writable
        std::uint64_t seed = 1;
        float fixedStep = 0.02f;
        std::shared_ptr<engine::WallClock> wallClock;  ///< none: the real one
    };

    explicit Application(Options options);
    ~Application();
    Application(const Application&) = delete;

    /// Throws when there is none.
    static Application& Current();
    static bool Exists();
    /// False outside the game, as in an authoring tool: then nothing is injected, published or kept.
    static bool IsPlaying();
    static void SetPlaying(bool playing);
    static bool IsMainThread();

    FrameClock& Clock() { return clock_; }
    const engine::WallClock& WallClock() const { return *options_.wallClock; }
    TaskScheduler& Tasks() { return tasks_; }
    SceneManager& Scenes() { return scenes_; }
    AssetLibrary& Assets() { return assets_; }
    engine::Random& Random() { return random_; }
    const Options& Settings() const { return options_; }

    /// The one T of this application (its input, its texts …), made when first asked for and gone with it.
    template <class T>
    T& Get();

    /// One frame, as if so many seconds had passed since the last one: touches, fixed steps, first-frame hooks,
    /// motions, frame pass, task step, late pass, drawing, end-of-frame waits, destroys.
    void Step(double seconds);
    void SetDraw(std::function<void()> draw) { draw_ = std::move(draw); }
    /// For measurements: hears the name of each pass of a frame when it is over.
    void WatchPasses(std::function<void(const char* pass)> watcher) { watcher_ = std::move(watcher); }

    void Pause(bool paused);
    bool IsPaused() const { return paused_; }
    void Focus(bool focused);
    void LowMemory();
    void OnLowMemory(Delegate<void()> listener) { lowMemory_.push_back(std::move(listener)); }
    void RemoveLowMemory(const Delegate<void()>& listener) { std::erase(lowMemory_, listener); }
    /// Asks the main loop to end after this frame.
    void Quit() { quitting_ = true; }
    bool IsQuitting() const { return quitting_; }
    /// Tells every component that the program ends. The main loop calls it once.
    void Shutdown();

private:
    struct Part {
        std::size_t number;
        std::shared_ptr<void> object;
    };
    static std::size_t NextPartNumber();
    void DestroyParts();

    Options options_;
    FrameClock clock_;
    std::vector<Part> parts_;           ///< in the order in which they were made
    std::vector<void*> partsByNumber_;  ///< each class has its number for the whole run
    engine::Random random_;
    TaskScheduler tasks_;
    AssetLibrary assets_;
    SceneManager scenes_;
    std::function<void()> draw_;
    std::function<void(const char*)> watcher_;
    std::vector<Delegate<void()>> lowMemory_;
    std::thread::id mainThread_;
    double fixedTime_ = 0;
    bool paused_ = false;
    bool quitting_ = false;
    bool shutDown_ = false;
};

template <class T>
T& Application::Get() {
    static const std::size_t number = NextPartNumber();
    if (number < partsByNumber_.size() && partsByNumber_[number]) return *static_cast<T*>(partsByNumber_[number]);
    const auto made = std::make_shared<T>();  // may ask for others
    if (number >= partsByNumber_.size()) partsByNumber_.resize(number + 1);
    partsByNumber_[number] = made.get();
    parts_.push_back({number, made});
    return *made;
}

/// Seconds since the start, as frames count them: with the time scale, or without it.
inline double GameSeconds() { return Application::Current().Clock().PreciseTime(); }
inline double RealSeconds() { return Application::Current().Clock().RealTime(); }

}  // namespace engine

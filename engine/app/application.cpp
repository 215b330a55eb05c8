#include "engine/app/application.h"

#include "engine/anim/skeleton.h"
#include "engine/anim/tween.h"
#include "engine/assets/data_asset.h"
#include "engine/assets/text_asset.h"
#include "engine/audio/audio.h"
#include "engine/audio/audio_clip.h"
#include "engine/base/errors.h"
#include "engine/gfx/sprite_collection.h"
#include "engine/gfx/texture.h"
#include "engine/input/touch.h"
#include "engine/scene/scene_reader.h"

namespace engine {
namespace {

Application* current = nullptr;
bool playing = true;

/// After a long pause the game doesn't catch up step by step.
constexpr int MostFixedSteps = 8;

}  // namespace

Application::Application(Options options)
    : options_(std::move(options)), random_(options_.seed), tasks_(clock_), mainThread_(std::this_thread::get_id()) {
    if (current) throw EngineException("Only one application can run at a time");
    if (!options_.wallClock) options_.wallClock = std::make_shared<engine::WallClock>();
    current = this;
    playing = true;
    assets_.SetLoader<SceneObject>(&LoadTemplate);
    assets_.SetLoader<Skeleton>(&Skeleton::Load);
    assets_.SetLoader<AudioClip>(&AudioClip::Load);
    assets_.SetLoader<DataAsset>(&LoadDataAsset);
    assets_.SetLoader<TextAsset>(&TextAsset::Load);
    assets_.SetLoader<Texture>(&Texture::LoadPackaged);
    assets_.SetLoader<SpriteCollection>(&SpriteCollection::Load);
}

Application::~Application() {
    Shutdown();
    scenes_.Clear();
    tasks_.Clear();
    scenes_.Clear();  // a routine's clean-up may have made an object
    playing = false;  // no singleton comes into being now
    DestroyParts();
    current = nullptr;
}

Application& Application::Current() {
    if (!current) throw EngineException("No application is running");
    return *current;
}

bool Application::Exists() { return current != nullptr; }
bool Application::IsPlaying() { return playing && current; }
void Application::SetPlaying(bool value) { playing = value; }
bool Application::IsMainThread() { return !current || std::this_thread::get_id() == current->mainThread_; }

std::size_t Application::NextPartNumber() {
    static std::size_t last = 0;
    return last++;
}

void Application::DestroyParts() {
    while (!parts_.empty()) {
        const Part newest = std::move(parts_.back());  // its end may ask for others
        parts_.pop_back();
        partsByNumber_[newest.number] = nullptr;
    }
}

void Application::Step(double seconds) {
    const auto ended = [this](const char* pass) {
        if (watcher_) watcher_(pass);
    };
    clock_.Advance(seconds);
    Get<Input>().BeginFrame(clock_.UnscaledDelta());
    Get<TouchSystem>().Update(Get<Input>());
    ended("touch");
    fixedTime_ += clock_.Delta();
    for (int step = 0; fixedTime_ >= options_.fixedStep; ++step) {
        fixedTime_ = step + 1 < MostFixedSteps ? fixedTime_ - options_.fixedStep : 0;
        scenes_.FixedPass();
    }
    ended("fixed steps");
    scenes_.FirstFrames();
    Get<TweenRunner>().Step(clock_.Delta());
    ended("motions");
    scenes_.FramePass();
    ended("frame pass");
    tasks_.Step(FramePhase::TaskStep);
    ended("tasks");
    scenes_.LatePass();
    tasks_.Step(FramePhase::AfterLate);
    ended("late pass");
    Get<Audio>().Step(clock_.UnscaledDelta());
    if (draw_) draw_();
    ended("drawing");
    tasks_.Step(FramePhase::EndOfFrame);
    scenes_.EndFrame();
    ended("end of frame");
}

void Application::Pause(bool paused) {
    if (paused_ == paused) return;
    paused_ = paused;
    Get<Audio>().Pause(paused);
    scenes_.TellPause(paused);
}

void Application::Focus(bool focused) { scenes_.TellFocus(focused); }

void Application::LowMemory() {
    const auto listeners = lowMemory_;
    for (const auto& listener : listeners) listener();
}

void Application::Shutdown() {
    if (std::exchange(shutDown_, true)) return;
    quitting_ = true;
    scenes_.TellQuit();
}

}  // namespace engine

#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/core/ioc/active_container.h"
#include "client/register_types.h"
#include "engine/app/application.h"
#include "engine/console/console.h"
#include "engine/files/program_folders.h"
#include "engine/gfx/graphics_device.h"
#include "engine/gfx/image.h"
#include "engine/gfx/sprite.h"
#include "engine/gfx/sprite_atlas.h"
#include "engine/input/input.h"
#include "engine/register_types.h"
#include "engine/render/camera.h"
#include "engine/render/render_system.h"
#include "engine/render/screen.h"

namespace test_support {

/// The game's screen in memory, with its real pictures and templates, a camera as in every scene, and a finger. The
/// test steps it by hand. Throws engine::GraphicsUnavailableException where nothing can be drawn.
class GameScreen {
public:
    explicit GameScreen(int width = 720, int height = 1280) : GameScreen(width, height, Options()) {}
    ~GameScreen() {
        app.Shutdown();
        app.Scenes().Clear();
        KestrowLib::IOC::ActiveContainer::RemoveAll();
    }

    void Step(int frames = 1) {
        for (int i = 0; i < frames; ++i) app.Step(1.0 / 60);
    }
    void Run(double seconds) { Step(int(seconds * 60 + 0.5)); }

    // The finger: places in the world, where (0, 0) is the middle of the screen. Each takes one frame.

    void Press(engine::Vec2 place, int finger = 0) {
        app.Get<engine::Input>().Press(finger, ToPixel(place));
        Step();
    }
    void MoveTo(engine::Vec2 place, int finger = 0) {
        app.Get<engine::Input>().Move(finger, ToPixel(place));
        Step();
    }
    void Release(engine::Vec2 place, int finger = 0) {
        app.Get<engine::Input>().Release(finger, ToPixel(place));
        Step();
    }
    /// And waits until whatever it hits has answered.
    void Tap(engine::Vec2 place) {
        Press(place);
        Run(0.1);
        Release(place);
        Run(0.3);
    }
    void Tap(const engine::SceneObject& object) { Tap(object.Transform().Position().Xy()); }

    engine::Image Picture() const { return device.Capture(); }

    engine::GraphicsDevice device;
    engine::Application app;
    std::vector<std::string> errors;  ///< warnings aside

private:
    struct Options {
        Options() {
            static const bool areTypesKnown = (engine::RegisterEngineTypes(), RegisterClientTypes(), true);
            if (areTypesKnown) std::filesystem::create_directories(data);
        }
        std::string data = std::filesystem::temp_directory_path() / "game_screen";
    };

    GameScreen(int width, int height, const Options& options)
        : device({.title = "Test", .width = width, .height = height, .headless = true}),
          app({.assets = engine::DefaultAssetsFolder(), .data = options.data}),
          renderer_(device),
          atlas_(engine::DefaultAssetsFolder() + "/art", {.scale = std::min(float(width) / 720, float(height) / 1280),
                                                          .cacheFile = options.data + "/pictures"}) {
        app.Get<engine::Screen>().Set(width, height, 0);
        app.Assets().SetLoader<const engine::Sprite>([this](const std::string& name) { return atlas_.Find(name); });
        app.SetDraw([this] {
            device.Present();
            renderer_.DrawFrame();
        });
        using namespace KestrowLib::IOC;
        ActiveContainer::Push(std::make_shared<DependencyContainer>(BucketBuilder().Create()));
        engine::SceneObject& camera = engine::SceneObject::Create("Camera");
        camera.SetTag("MainCamera");
        auto& view = camera.Add<engine::Camera>();
        view.SetHalfHeight(640);
        view.SetLeastWidth(720);
        view.SetBackground({0.29f, 0.21f, 0.53f, 1});
    }

    engine::Vec2 ToPixel(engine::Vec2 place) const { return engine::Camera::Main()->WorldToScreen(place); }
    void Hear(const engine::ConsoleMessage& message) {
        if (message.kind != engine::LogKind::Log && message.kind != engine::LogKind::Warning)
            errors.push_back(message.text);
    }

    engine::ConsoleListener listener_{[this](const engine::ConsoleMessage& message) { Hear(message); }};
    engine::RenderSystem renderer_;
    engine::SpriteAtlas atlas_;
};

}  // namespace test_support

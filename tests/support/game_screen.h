#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/content/texts/properties_parser.h"
#include "client/screens/legacy_ui/input/widget_container.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "client/subsystems.h"
#include "engine/app/application.h"
#include "engine/console/console.h"
#include "engine/culture/composite_format.h"
#include "engine/files/program_folders.h"
#include "engine/gfx/graphics_device.h"
#include "engine/gfx/image.h"
#include "engine/gfx/picture_detail.h"
#include "engine/gfx/sprite.h"
#include "engine/gfx/sprite_atlas.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/render_system.h"
#include "engine/render/screen.h"
#include "tests/support/files.h"

namespace test_support {

/// A scene that lets everything happen.
class OpenScene : public engine::Component, public KestrowLib::Core::ScenesLogic::IScene {
public:
    static void Describe(engine::ClassBuilder<OpenScene>& type) { type.Base<Component>(); }

    KestrowLib::Core::ScenesLogic::BaseScene& BaseScene() override { return base_; }
    engine::Component& Host() override { return *this; }
    Kestrow::SDK::Scenes::SceneType GetSceneType() const override { return Kestrow::SDK::Scenes::SceneType::Test; }
    void SubscribeToServerEvent(const std::string&, KestrowLib::ServerCommandHandler) override {}
    void SubscribeToServerExtension(const std::string&, KestrowLib::ServerExtensionHandler) override {}
    void UnsubscribeToServerEvent(const std::string&) override {}

protected:
    void Created() override {
        base_.IsSceneReady = true;
        KestrowLib::CurrentScene::Set(this);
    }

private:
    KestrowLib::Core::ScenesLogic::BaseScene base_{*this};
};

/// The texts of one language, as they came with the game: "en_GB".
class PackagedTexts : public KestrowLib::ILocales {
public:
    explicit PackagedTexts(const std::string& locale) : culture_(*engine::Culture::Find(locale)) {
        for (const char* table : {"common", "game"}) {
            const std::string file = engine::DefaultAssetsFolder() + "/texts/" + table + "_" + locale + ".properties";
            const auto entries = KestrowLib::JavaPropertiesParser::ToDiccionary(ReadFile(file), " \r", true);
            for (const auto& [key, text] : entries) texts_[key] = text;
        }
        SetCurrent(this);
    }

    std::string Get(std::string_view key, const engine::ValueList& arguments = {}) const override {
        const auto* text = texts_[Fold(key)].If<std::string>();
        return text ? engine::FormatText(culture_, *text, arguments) : std::string(key);
    }
    bool HasKey(std::string_view key) const override { return texts_.Contains(Fold(key)); }
    engine::Culture CI() const override { return culture_; }

private:
    static std::string Fold(std::string_view key) { return engine::Culture::Invariant().ToLower(std::string(key)); }

    engine::Culture culture_;
    engine::Table texts_;
};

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
    /// Beside its middle, as fingers do.
    void Tap(engine::SceneObject& object) {
        const engine::Bounds seen = KestrowLib::Extensions::MiscExt::GetMaxBounds(object);
        Tap(seen.center.Xy() + seen.size.Xy() * 0.2f);
    }

    engine::Image Picture() const { return device.Capture(); }

    /// A copy of one of the game's templates, below the object or below a stage that takes touches as an older scene
    /// does.
    engine::SceneObject& Add(const std::string& path, engine::Vec2 place, engine::SceneObject* parent = nullptr) {
        if (!parent && !stage_) {
            stage_ = &engine::SceneObject::Create("Stage");
            stage_->Add<KestrowLib::WidgetContainer>().EnableInput(true);
        }
        engine::SceneObject& added =
            app.Scenes().Clone(*app.Assets().Load<engine::SceneObject>(path), parent ? parent : stage_.Get());
        added.Transform().SetLocalPosition(place);
        return added;
    }

    engine::GraphicsDevice device;
    engine::Application app;
    std::vector<std::string> errors;  ///< warnings aside

private:
    struct Options {
        Options() {
            RegisterTypes();
            std::filesystem::create_directories(data);
        }
        std::string data = std::filesystem::temp_directory_path() / "game_screen";
    };

    GameScreen(int width, int height, const Options& options)
        : device({.title = "Test", .width = width, .height = height, .headless = true}),
          app({.assets = engine::DefaultAssetsFolder(), .data = options.data}),
          renderer_(device),
          atlas_(engine::DefaultAssetsFolder() + "/art",
                 {.scale = engine::PictureDetail::OfScreen(width, height), .cacheFile = options.data + "/pictures"}) {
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
        engine::SceneObject::Create("Scene").Add<OpenScene>();
    }

    engine::Vec2 ToPixel(engine::Vec2 place) const { return engine::Camera::Main()->WorldToScreen(place); }
    void Hear(const engine::ConsoleMessage& message) {
        if (message.kind != engine::LogKind::Log && message.kind != engine::LogKind::Warning)
            errors.push_back(message.text);
    }

    engine::ConsoleListener listener_{[this](const engine::ConsoleMessage& message) { Hear(message); }};
    engine::Ref<engine::SceneObject> stage_;
    engine::RenderSystem renderer_;
    engine::SpriteAtlas atlas_;
};

}  // namespace test_support

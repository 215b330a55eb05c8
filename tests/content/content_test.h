#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_configuration_settings_provider.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/screens/content/downloads/download_controller.h"
#include "client/servers/settings/prefs.h"
#include "engine/gfx/image.h"
#include "engine/web/web.h"
#include "sandbox/backend/backend.h"
#include "sandbox/game_server/game_server.h"
#include "tests/support/console_capture.h"
#include "tests/support/test_application.h"

namespace test_support {

/// A device on which the game can be started again and again, and the content server over HTTP, with its faults.
class ContentTest : public testing::Test, public KestrowLib::IProjectSettings {
protected:
    using CallMishap = sandbox::CallMishap;

    ContentTest() {
        IProjectSettings::SetCurrent(this);
        Start();
    }
    ~ContentTest() override { End(); }

    std::string GetGameName() const override { return "ludo"; }
    std::int32_t GetGameVersion() const override { return 1203; }
    std::string GetDeviceLabel() const override { return "ANDROID"; }

    void Start() {
        application = std::make_unique<engine::Application>(
            engine::Application::Options{.assets = folder / "assets", .data = folder / "data", .wallClock = clock});
        KestrowLib::IOC::ActiveContainer::Push(
            std::make_shared<KestrowLib::IOC::DependencyContainer>(KestrowLib::IOC::Bucket()));
        KestrowLib::IOC::ActiveContainer::Inject<KestrowLib::IGameConfigurationSettingsProvider>(
            std::make_shared<Configuration>(backend.Url("/content")));
    }
    /// As a kill would: nobody gets to write anything.
    void End() {
        KestrowLib::IOC::ActiveContainer::RemoveAll();
        application.reset();
    }
    void Restart() {
        End();
        Start();
    }

    /// Of the content server: "shop/coin.png".
    void Serve(const std::string& path, const std::string& content) {
        Write(folder / ("server/content/" + path), content);
    }
    void AddAsset(const std::string& path, const std::string& content) { Write(folder / ("assets/" + path), content); }
    static void Write(const std::string& path, const std::string& content) {
        std::filesystem::create_directories(std::filesystem::path(path).parent_path());
        WriteFile(path, content);
    }
    static std::string Png(int width = 4, int height = 4, std::uint8_t color = 200) {
        engine::Image image(width, height);
        for (std::size_t i = 0; i < image.pixels.size(); ++i)
            image.pixels[i] = i % 4 == 3 ? 255 : std::uint8_t(color + i * 7);
        return image.EncodePng().value();
    }

    /// Frames without duration, so that no time-out depends on the speed of this computer. False when it doesn't come
    /// true.
    bool Until(const std::function<bool()>& condition) {
        for (int i = 1; i <= 20'000 && !condition(); ++i) {
            backend.Update();
            application->Step(0);
            if (i % 20 == 0) engine::Web::Current().WaitForActivity(std::chrono::milliseconds(2));
        }
        return condition();
    }
    /// So many seconds of the game, in steps that leave the network its time.
    void Pass(double seconds, double step = 0.25) {
        for (; seconds > 0; seconds -= step) {
            clock->now += std::int64_t(step * 1000);
            application->Step(step);
            Settle();
        }
    }
    /// Long enough for an answer that is on its way.
    void Settle() {
        for (int i = 0; i < 12; ++i) {
            backend.Update();
            application->Step(0);
            engine::Web::Current().WaitForActivity(std::chrono::milliseconds(1));
        }
    }

    sandbox::PathFaults& Faults() { return backend.Faults(); }
    int Requests(const std::string& pattern) { return backend.Faults().Requests("/content/" + pattern); }

    struct Configuration : KestrowLib::IGameConfigurationSettingsProvider {
        explicit Configuration(std::string address) : url(std::move(address)) {}
        std::string StaticContentServerUrl() const override { return url; }
        std::string url;
    };

    TemporaryFolder folder;
    ConsoleCapture console;
    std::shared_ptr<ManualClock> clock = std::make_shared<ManualClock>();
    sandbox::GameServer game{{.listens = false}};
    sandbox::Backend backend{game, {.data = folder / "server"}};
    std::unique_ptr<engine::Application> application;
};

}  // namespace test_support

#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "client/servers/settings/prefs.h"
#include "engine/app/application.h"
#include "tests/support/files.h"
#include "tests/support/services.h"

namespace test_support {

/// A device on which the game can be started again and again.
class SettingsTest : public testing::Test {
protected:
    static constexpr const char* PassPhrase = "A pass phrase of an earlier build, 64 characters in all, you see";

    SettingsTest() { Start(); }
    ~SettingsTest() override { End(); }

    void Start() {
        application = std::make_unique<engine::Application>(
            engine::Application::Options{.assets = assets, .data = folder / device});
        StartServices({&Subsystems::Settings}, addServices);
        storage.folder = folder / device + "/.kestrow/ludo";
        KestrowLib::Prefs::Open(storage);
    }
    void End() {
        KestrowLib::IOC::ActiveContainer::RemoveAll();
        application.reset();
    }
    void Restart() {
        End();
        Start();
    }
    void Step(int frames = 1) {
        for (int i = 0; i < frames; ++i) application->Step(0);
    }
    /// Writes a packaged file: "settings/project.json".
    void AddAsset(const std::string& path, const std::string& text) {
        const auto file = std::filesystem::path(assets) / path;
        std::filesystem::create_directories(file.parent_path());
        WriteFile(file.string(), text);
    }

    TemporaryFolder folder;
    std::string assets = folder / "assets";
    std::string device = "data";  ///< the folder with all that it remembers
    KestrowLib::Prefs::Storage storage{.backOffice = "DEV", .passPhrase = PassPhrase};
    AddServices addServices;
    std::unique_ptr<engine::Application> application;
};

}  // namespace test_support

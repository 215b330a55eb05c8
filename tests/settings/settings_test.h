#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/core/ioc/active_container.h"
#include "client/settings/prefs.h"
#include "engine/app/application.h"
#include "tests/support/files.h"

namespace test_support {

/// A device on which the game can be started again and again.
class SettingsTest : public testing::Test {
protected:
    static constexpr const char* PassPhrase = "A pass phrase of an earlier build, 64 characters in all, you see";

    SettingsTest() { Start(); }
    ~SettingsTest() override { End(); }

    void Start() {
        application = std::make_unique<engine::Application>(
            engine::Application::Options{.assets = folder / "assets", .data = folder / "data"});
        KestrowLib::IOC::ActiveContainer::Push(
            std::make_shared<KestrowLib::IOC::DependencyContainer>(KestrowLib::IOC::Bucket()));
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

    TemporaryFolder folder;
    KestrowLib::Prefs::Storage storage{
        .folder = folder / "data/.kestrow/ludo", .backOffice = "DEV", .passPhrase = PassPhrase};
    std::unique_ptr<engine::Application> application;
};

}  // namespace test_support

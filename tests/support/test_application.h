#pragma once

#include <string>
#include <vector>

#include "engine/app/application.h"
#include "engine/console/console.h"
#include "tests/support/files.h"

namespace test_support {

/// A wall clock that stands still until the test moves it.
class ManualClock : public engine::WallClock {
public:
    std::int64_t UtcMilliseconds() const override { return now; }
    std::int64_t now = 1'700'000'000'000;
};

/// A running application without a window, with folders of its own, that the test steps by hand. Collects what the
/// engine logs.
class TestApplication {
public:
    TestApplication();

    engine::Application& operator*() { return *application_; }
    engine::Application* operator->() { return application_.get(); }

    void Step(int frames = 1, double seconds = 1.0 / 60);
    /// Ends the application without a word, and makes another one for the same folders.
    void Restart();
    /// Steps until the condition holds; false when it doesn't within so many frames.
    bool StepUntil(const std::function<bool()>& condition, int frames = 600);

    /// Writes a packaged file: "scenes/menu.json".
    void AddAsset(const std::string& path, const std::string& text);

    TemporaryFolder folder;
    std::shared_ptr<ManualClock> wallClock = std::make_shared<ManualClock>();
    std::vector<std::string> errors;  ///< warnings aside

private:
    std::unique_ptr<engine::Application> Make() const;
    void Hear(const engine::ConsoleMessage& message);

    engine::ConsoleListener listener_{[this](const engine::ConsoleMessage& message) { Hear(message); }};
    std::unique_ptr<engine::Application> application_;
};

}  // namespace test_support

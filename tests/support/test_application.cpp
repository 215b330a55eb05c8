#include "tests/support/test_application.h"

#include <filesystem>

namespace test_support {

TestApplication::TestApplication() : application_(Make()) {}

std::unique_ptr<engine::Application> TestApplication::Make() const {
    return std::make_unique<engine::Application>(
        engine::Application::Options{.assets = folder / "assets", .data = folder / "data", .wallClock = wallClock});
}

void TestApplication::Restart() {
    application_.reset();
    application_ = Make();
}

void TestApplication::Hear(const engine::ConsoleMessage& message) {
    if (message.kind != engine::LogKind::Log && message.kind != engine::LogKind::Warning)
        errors.push_back(message.text);
}

void TestApplication::Step(int frames, double seconds) {
    for (int i = 0; i < frames; ++i) application_->Step(seconds);
}

bool TestApplication::StepUntil(const std::function<bool()>& condition, int frames) {
    for (int i = 0; i < frames && !condition(); ++i) Step();
    return condition();
}

void TestApplication::AddAsset(const std::string& path, const std::string& text) {
    const auto file = std::filesystem::path(folder / "assets") / path;
    std::filesystem::create_directories(file.parent_path());
    WriteFile(file.string(), text);
}

}  // namespace test_support

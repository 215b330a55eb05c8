#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <csignal>
#include <cstdio>
#include <mutex>
#include <utility>

#include "engine/console/console.h"
#include "tests/support/log_lines.h"

extern "C" [[gnu::weak]] void __sanitizer_set_death_callback(void (*callback)());

namespace test_support {
namespace {

/// Keeps the latest lines of the console that tell what happened, not all that was sent and by which calls, and shows
/// them when a test fails or the program crashes. Takes no memory meanwhile, which some tests measure.
class LinesBeforeFailure : public testing::EmptyTestEventListener {
public:
    void OnTestStart(const testing::TestInfo&) override {
        const std::lock_guard guard(lock_);
        heard_ = 0;
        hasFailed_ = false;
    }
    void OnTestPartResult(const testing::TestPartResult& result) override {
        if (result.failed() && !std::exchange(hasFailed_, true)) Print();
    }
    void Print() {
        const std::unique_lock guard(lock_, std::try_to_lock);  // the crash may have come while a line was kept
        if (!guard || heard_ == 0) return;
        std::fputs("The last lines of the log until then:\n", stderr);
        for (std::size_t i = heard_ - std::min(heard_, lines_.size()); i < heard_; ++i)
            std::fprintf(stderr, "  %s\n", lines_[i % lines_.size()].data());
        heard_ = 0;
    }

private:
    using Line = std::array<char, 1000>;

    void Keep(const engine::ConsoleMessage& message) {
        if (message.text.find("Verbose: ") != std::string::npos) return;
        const std::string_view text = WithoutCalls(message.text);
        const std::lock_guard guard(lock_);
        Line& line = lines_[heard_++ % lines_.size()];
        std::snprintf(line.data(), line.size(), "[%s] %.*s", NameOf(message.kind).data(), int(text.size()),
                      text.data());
    }

    std::mutex lock_;
    std::array<Line, 200> lines_{};
    std::size_t heard_ = 0;
    bool hasFailed_ = false;
    engine::ConsoleListener listener_{[this](const engine::ConsoleMessage& message) { Keep(message); }};
};

LinesBeforeFailure* lines = nullptr;  // for as long as the program runs

void OnCrash(int signal) {
    if (lines) lines->Print();
    std::signal(signal, SIG_DFL);
    std::raise(signal);
}

void PrintAtCrash() {
    if (__sanitizer_set_death_callback)
        __sanitizer_set_death_callback([] {
            if (lines) lines->Print();
        });
    for (const int signal : {SIGABRT, SIGSEGV}) {
        const auto before = std::signal(signal, &OnCrash);
        if (before != SIG_DFL) std::signal(signal, before);  // the sanitizer's own, which tells more
    }
}

}  // namespace
}  // namespace test_support

int main(int argc, char** argv) {
    using namespace test_support;
    testing::InitGoogleTest(&argc, argv);
    lines = new LinesBeforeFailure;
    testing::UnitTest::GetInstance()->listeners().Append(lines);
    engine::SetTerminalOutput(false);
    PrintAtCrash();
    const int result = RUN_ALL_TESTS();
    // The console that it listens to ends before the test framework does.
    delete testing::UnitTest::GetInstance()->listeners().Release(std::exchange(lines, nullptr));
    return result;
}

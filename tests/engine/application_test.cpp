#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/app/main_loop.h"
#include "engine/tasks/background.h"
#include "tests/support/test_application.h"

namespace engine {
namespace {

std::string trace;

struct First {
    ~First() { trace += "first "; }
    int value = 0;
};
struct Second {
    Second() { Application::Current().Get<First>().value = 7; }
    ~Second() { trace += "second" + std::to_string(Application::Current().Get<First>().value) + " "; }
};

TEST(Application, EndsItsPartsNewestFirst) {
    for (int run = 0; run < 2; ++run) {
        trace.clear();
        {
            test_support::TestApplication app;
            EXPECT_EQ(app->Get<First>().value, 0);
            EXPECT_EQ(&app->Get<Second>(), &app->Get<Second>());
        }
        EXPECT_EQ(trace, "second7 first ");
    }
}

/// Pictures are unpacked there, and some may take for ever.
TEST(ProgramDeathTest, EndsWhateverIsDoneBesideTheFrame) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const std::string data = testing::TempDir() + "program_that_ends";
    const auto run = [&] {
        ::alarm(60);  // a program that doesn't end fails here
        const auto start = [] {
            const auto work = [] {
                while (true) ::pause();
                return 0;
            };
            InBackground(work);
        };
        std::exit(
            RunProgram({.headless = true, .width = 36, .height = 64, .frames = 3, .data = data}, "Test", start, [] {}));
    };
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "");
    std::filesystem::remove_all(data);
}

// An idle menu on a display that doesn't hold frames must not keep a core busy.
TEST(FramePace, HoldsQuickFramesAndLeavesSlowOnesAlone) {
    using Seconds = std::chrono::duration<double>;
    FramePace pace;
    FramePace::Time now{std::chrono::hours(1)};
    const auto framesIn = [&](double seconds, double work, double wanted) {
        const auto end = now + std::chrono::duration_cast<FramePace::Time::duration>(Seconds(seconds));
        int frames = 0;
        for (; now < end; ++frames) {
            now += std::chrono::duration_cast<FramePace::Time::duration>(Seconds(work));
            now = std::max(now, pace.NextFrame(now, wanted));
        }
        return frames;
    };
    EXPECT_NEAR(framesIn(10, 0.002, 0.015), 667, 2);
    EXPECT_NEAR(framesIn(10, 0.02, 0.015), 500, 2);
    EXPECT_NEAR(framesIn(1, 0.002, 0.015), 67, 2) << "what was late is not caught up";
    EXPECT_NEAR(framesIn(10, 0.002, 0.1), 100, 2);
}

}  // namespace
}  // namespace engine

/*
 * Checks the order, the timing and the thread in which queued actions run. Actions wait until the
 * application is stepped, and each writes to a log that shows who ran in which pass. Exceptions
 * and missing actions show up in the errors of the application instead of stopping the pass.
 */
#include "client/base/core/jobs/task_runner.h"

#include <gtest/gtest.h>

#include <thread>

#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using Action = engine::Delegate<void()>;

class TaskRunners : public testing::Test {
protected:
    void Post(const std::string& name, float time = 0) {
        TaskRunner::QueueOnMainThread(Action::Free([this, name] { log += name; }), time);
    }
    test_support::TestApplication app;
    std::string log;
};

TEST_F(TaskRunners, RunDelayedActionsOldestFirstThenTheOthersNewestFirst) {
    // A power of two, so sums of frames are exact and an action can be due precisely at a step.
    constexpr double frame = 1.0 / 64;
    Post("x", 2 * frame);
    Post("y", frame);
    for (const char* name : {"a", "b", "c"}) Post(name);
    // Posted last and so run first. Its exception must not keep "c", "b" and "a" from running, and
    // its "d" has to wait for the next pass.
    TaskRunner::QueueOnMainThread(Action::Free([&] {
        log += "!";
        Post("d");
        throw std::runtime_error("oops");
    }));
    EXPECT_EQ(log, "");
    app.Step(1, frame);
    EXPECT_EQ(log, "!cba") << "what is due exactly now waits, as does what was posted meanwhile";
    EXPECT_FALSE(app.errors.empty());
    app.Step(1, frame);
    EXPECT_EQ(log, "!cbayd");
    app.Step(1, frame);
    EXPECT_EQ(log, "!cbaydx");
}

TEST_F(TaskRunners, WaitForTheirFirstPassAndTellOfMissingActions) {
    // Already on the main thread, yet it has to wait, because no pass has taken place so far.
    TaskRunner::RunOnMainThread(Action::Free([&] { log += "first"; }));
    EXPECT_EQ(log, "");
    TaskRunner::QueueOnMainThread({});
    app.Step();
    EXPECT_EQ(log, "first");
    EXPECT_FALSE(app.errors.empty());
    app.errors.clear();
    {
        const engine::Tracked owner;
        // The owner is gone before the pass, so the action is dropped in silence.
        TaskRunner::QueueOnMainThread({owner, [&] { log += "!"; }});
    }
    app.Step();
    EXPECT_EQ(log, "first");
    EXPECT_TRUE(app.errors.empty()) << "an owner that went is no mistake";
}

TEST_F(TaskRunners, SpendABudgetCountedInFrames) {
    const struct {
        // The longer the frame, the fewer of the 30 actions fit, but even the slowest case gets
        // one done.
        double frame;
        std::size_t actions;
    } cases[] = {{1.0 / 60, 18}, {0.05, 7}, {0.1, 4}, {0.5, 1}};
    for (const auto& [frame, actions] : cases) {
        for (int i = 0; i < 30; ++i) Post(".");
        log.clear();
        app.Step(1, frame);
        EXPECT_EQ(log.size(), actions) << frame;
        app->Clock().SetTimeScale(0);
        app.Step();
        EXPECT_EQ(log.size(), 30u) << "no time passes, nothing has to wait";
        app->Clock().SetTimeScale(1);
    }
}

TEST_F(TaskRunners, BringWorkOfOtherThreadsToTheMainThread) {
    // Made here first, so that the runner exists before another thread asks for it.
    TaskRunner::Instance();
    std::thread::id ranOn;
    const Action action = Action::Free([&] { ranOn = std::this_thread::get_id(); });
    // Joining makes sure the action is queued before the check that it has not run yet.
    std::thread([&] { TaskRunnerProxy().RunOnMainThread(action); }).join();
    EXPECT_EQ(ranOn, std::thread::id());
    app.Step();
    EXPECT_EQ(ranOn, std::this_thread::get_id());

    TaskRunnerProxy().RunOnMainThread(Action::Free([&] { log = "at once"; }));
    EXPECT_EQ(log, "at once");

    // Moves the clock on first, so the delay has to count from the posting: 0.4 is too early for
    // 0.5, and 0.6 is enough.
    app.Step(1, 5);
    std::thread([&] { Post(", later", 0.5f); }).join();
    app.Step(1, 0.4);
    EXPECT_EQ(log, "at once");
    app.Step(1, 0.2);
    EXPECT_EQ(log, "at once, later");
}

}  // namespace
}  // namespace KestrowLib

/*
 * Checks the queue that runs coroutines one after another, and the handler that repeats an action
 * after a delay. Worker jobs write "+" when they begin and "-" when they end, so overlapping jobs
 * would show in the story. The application is stepped by hand, which decides how many frames a job
 * gets. The backoff test swaps in a task runner that does not wait.
 */
#include <gtest/gtest.h>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/jobs/default_backoff_handler.h"
#include "client/base/core/jobs/routine_job_queue.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

class Worker : public engine::Component {
public:
    engine::Routine Job(char name, int frames) {
        story += {'+', name, ' '};
        // With 0 frames the job never waits and ends in the call that started it.
        for (int i = 0; i < frames; ++i) co_await engine::NextFrame();
        story += {'-', name, ' '};
    }
    std::string story;
};

class RoutineJobQueueTest : public testing::Test {
protected:
    test_support::TestApplication application;
    engine::SceneObject& object = engine::SceneObject::Create("worker");
    Worker& worker = object.Add<Worker>();
    RoutineJobQueue jobs{worker};
};

TEST_F(RoutineJobQueueTest, RunsJobsOneAfterAnother) {
    // The second Start must not set off a second run beside the first, and a job added while the
    // queue runs still gets its turn.
    jobs.EnqueueJob(worker.Job('a', 2), "a").Start().Start().EnqueueJob(worker.Job('b', 1), "b");
    application.Step(5);
    EXPECT_EQ(worker.story, "+a -a +b -b ");
    std::vector<engine::Routine> more;
    for (const char name : {'c', 'd'}) more.push_back(worker.Job(name, 0));
    jobs.EnqueueJobs(std::move(more), "more");
    application.Step(1);
    EXPECT_EQ(worker.story, "+a -a +b -b +c -c +d -d ");
}

TEST_F(RoutineJobQueueTest, StoppingForgetsTheWaitingJobsOnly) {
    // Start runs the first job up to its first wait, so "a" is under way when Stop comes and may
    // finish, while "b" is forgotten.
    jobs.EnqueueJob(worker.Job('a', 1), "a").EnqueueJob(worker.Job('b', 1), "b").Start().Stop();
    application.Step(3);
    EXPECT_EQ(worker.story, "+a -a ");
    jobs.EnqueueJob(worker.Job('c', 0), "c").Start();
    EXPECT_EQ(worker.story, "+a -a +c -c ");
}

TEST_F(RoutineJobQueueTest, EndsWithItsOwner) {
    jobs.EnqueueJob(worker.Job('a', 5), "a").EnqueueJob(worker.Job('b', 1), "b").Start();
    // Ends the owner while "a" is still waiting for frames. Stopping the queue afterwards must
    // cause no error.
    object.Destroy();
    application.Step(2);
    jobs.Stop();
    EXPECT_EQ(application.errors, std::vector<std::string>());
}

TEST_F(RoutineJobQueueTest, MayBeStoppedStartedAnewAndEndedByItsJobs) {
    // Captures nothing and takes the action by value, so the coroutine itself keeps it alive until
    // it runs.
    const auto act = [](std::function<void()> action) -> engine::Routine {
        action();
        co_return;
    };
    const auto stop = [&] { jobs.Stop(); };
    // The first job stops the queue from inside, which drops "a". By the time "b" is added the
    // queue is at rest, so it waits.
    jobs.EnqueueJob(act(stop), "stop").EnqueueJob(worker.Job('a', 0), "a").Start().EnqueueJob(worker.Job('b', 0), "b");
    application.Step(2);
    EXPECT_EQ(worker.story, "") << "it waits to be started";
    // Restarts the queue from within one of its own jobs; a second run beside the old one would
    // mix up "c" and "d".
    jobs.EnqueueJob(act([&] { jobs.Stop().Start(); }), "again").Start();
    jobs.EnqueueJob(worker.Job('c', 1), "c").EnqueueJob(worker.Job('d', 1), "d");
    application.Step(5);
    EXPECT_EQ(worker.story, "+b -b +c -c +d -d ") << "still one after another";

    auto shortLived = std::make_unique<RoutineJobQueue>(worker);
    // The job destroys the queue that is running it, so "e" must never begin.
    shortLived->EnqueueJob(act([&] { shortLived.reset(); }), "end").EnqueueJob(worker.Job('e', 0), "e");
    shortLived->Start();
    application.Step(2);
    EXPECT_FALSE(worker.story.ends_with("+e -e "));
}

class FakeTaskRunner : public ITaskRunnerService {
public:
    // Runs the action at once and only notes the delay, so the test needs no clock.
    void QueueOnMainThread(engine::Delegate<void()> action, float time) override {
        delay = time;
        action();
    }
    void RunOnMainThread(engine::Delegate<void()>) override {}
    float delay = 0;
};

struct TwoTries : IBackoff {
    // Says yes twice and then no: the count goes 2, 1, 0.
    bool IsActive() override { return tries-- > 0; }
    std::int32_t Delay() override { return 1500; }
    int tries = 2;
};

TEST(BackoffHandler, RetriesAfterTheDelayUntilThePolicyGivesUp) {
    const auto container = std::make_shared<IOC::DependencyContainer>(IOC::Bucket());
    IOC::ActiveContainer::Push(container);
    const auto runner = std::make_shared<FakeTaskRunner>();
    // The handler finds its task runner through the active container, so this has to come before
    // the first Retry.
    IOC::ActiveContainer::Inject<ITaskRunnerService>(runner);

    DefaultBackoffHandler handler;
    int runs = 0;
    handler.Register(7, engine::Delegate<void()>::Free([&] { ++runs; }), std::make_shared<TwoTries>());
    // Nothing was registered under 8, so there is nothing to repeat.
    EXPECT_FALSE(handler.Retry(8));
    EXPECT_TRUE(handler.Retry(7));
    EXPECT_TRUE(handler.Retry(7));
    EXPECT_FALSE(handler.Retry(7));
    EXPECT_EQ(runs, 2);
    // The 1500 of the policy reaches the runner as 1.5, a thousandth of it.
    EXPECT_FLOAT_EQ(runner->delay, 1.5f);
    IOC::ActiveContainer::Remove(*container);
}

}  // namespace
}  // namespace KestrowLib

/*
 * Checks when coroutines start, go on, end and fail, with time passing only as a TestApplication
 * is stepped. A Task runs at once up to its first wait and goes on inside the call that completes
 * what it waits for. If its object derives from Tracked, the task is cancelled when that object
 * dies. A Routine belongs to a component and ends when the component's object is switched off.
 * Many tests write to a log that outlives the coroutines, partly through guards that write when a
 * coroutine's locals are released.
 */
#include <gtest/gtest.h>

#include "engine/tasks/patience.h"
#include "tests/support/test_application.h"

namespace engine {
namespace {

using test_support::TestApplication;

/// A method's coroutine with its object.
struct Worker : virtual Tracked {
    explicit Worker(std::string& log) : log(log) {}
    Task<int> Work(CompletionSource<int>& source) {
        log += "start ";
        const int value = co_await source.Task();
        log += "got ";
        co_await NextFrame();
        log += "frame ";
        co_return value * 2;
    }
    Task<> WaitFor(std::function<bool()> condition) {
        // A shared_ptr calls its deleter even for a null pointer, so this writes "left " whenever
        // the coroutine's locals go, whether it ran to its end or was dropped.
        const auto guard = std::shared_ptr<void>(nullptr, [this](void*) { log += "left "; });
        // The condition reads the log through the worker, so it mustn't be asked again once the
        // worker is dead.
        co_await Until([&] { return !log.empty() && condition(); });
        log += "met ";
    }
    std::string& log;
};

TEST(Tasks, StartAtOnceAndResumeInsideTheCompletingCall) {
    TestApplication app;
    std::string log;
    Worker worker(log);
    CompletionSource<int> source;
    const Task<int> task = worker.Work(source);
    EXPECT_EQ(log, "start ");
    EXPECT_TRUE(source.Complete(21));
    // The first value stays: a second Complete is refused and changes nothing.
    EXPECT_FALSE(source.Complete(3));
    // "got " was written inside Complete, while the rest waits for the next frame, after which the
    // result is 21 * 2 = 42.
    EXPECT_EQ(log, "start got ");
    app.Step();
    EXPECT_EQ(task.Result(), 42);
}

TEST(Tasks, ADeadObjectsCoroutineNeverGoesOn) {
    TestApplication app;
    std::string log;
    auto worker = std::make_unique<Worker>(log);
    CompletionSource<int> source;
    const Task<int> task = worker->Work(source);
    const Task<> waiting = worker->WaitFor([] { return true; });
    const Task<> endless = worker->WaitFor([] { return false; });
    // The condition that holds is met without a frame, so that task is over, guard and all, before
    // WaitFor returns. The endless one has written nothing yet.
    EXPECT_EQ(log, "start met left ");
    worker.reset();
    // Clears the log, since the endless task's guard may have written to it when the worker died.
    log = "";
    source.Complete(1);
    app.Step();
    EXPECT_EQ(task.Status(), TaskStatus::Cancelled);
    EXPECT_EQ(endless.Status(), TaskStatus::Cancelled);
}

/// What a coroutine awaits may be over at once, and have ended the coroutine's object.
TEST(Tasks, ACallThatEndsTheCallersObjectIsItsLast) {
    TestApplication app;
    struct Closing : virtual Tracked {
        explicit Closing(std::string& log) : log(log) {}
        // Each way ends the object while its own coroutine runs: 0 within a call that then
        // succeeds, 1 within one that then throws, 2 directly before a wait. In all three the next
        // co_await must be the last thing that runs, so only the guard writes.
        Task<> Run(int way, std::unique_ptr<Closing>& owner) {
            // The guard holds the log itself and not the object, which is already gone when the
            // guard runs.
            const auto guard = std::shared_ptr<void>(nullptr, [&log = log](void*) { log += "left "; });
            if (way == 0) co_await End(owner);
            if (way == 1) co_await Fail(owner);
            if (way == 2) owner.reset();
            if (way == 2) co_await Until([this] { return log += "asked ", true; });
            log += "went on ";
        }
        // Being static, this has no Closing as its object, so it runs on to its end after the
        // owner is reset.
        static Task<> End(std::unique_ptr<Closing>& owner) {
            owner.reset();
            co_return;
        }
        static Task<> Fail(std::unique_ptr<Closing>& owner) {
            owner.reset();
            throw EngineException("too late");
            // Never reached, but it makes the function a coroutine. Without it the exception would
            // leave the call itself instead of ending the returned task.
            co_return;
        }
        std::string& log;
    };
    for (const int way : {0, 1, 2}) {
        std::string log;
        auto closing = std::make_unique<Closing>(log);
        const Task<> task = closing->Run(way, closing);
        // Gives anything that was only put off the chance to run before the log is read.
        app.Step(2);
        EXPECT_EQ(log, "left ") << way;
        EXPECT_EQ(task.Status(), TaskStatus::Cancelled) << way;
    }
    EXPECT_TRUE(app.errors.empty());
}

TEST(Tasks, WaitsEndWithTheirToken) {
    TestApplication app;
    CancellationSource source;
    const auto wait = [](CancellationToken token, std::string& log) -> Task<> {
        try {
            co_await Delay(1, token);
            log += "done";
        } catch (const OperationCanceledException&) {
            log += "cancelled";
            // Passing the exception on is what makes the task end as cancelled; swallowed here, it
            // would count as finished.
            throw;
        }
    };
    std::string first, second;
    const Task<> cancelled = wait(source.Token(), first);
    // An empty token never cancels, so this wait lasts its full second.
    const Task<> finished = wait({}, second);
    source.CancelAfter(0.5f);
    // 33 steps go past the half second but not the full one; the 31 after them complete it.
    app.Step(33);
    EXPECT_EQ(first, "cancelled");
    EXPECT_EQ(second, "");
    app.Step(31);
    EXPECT_EQ(second, "done");
    EXPECT_EQ(cancelled.Status(), TaskStatus::Cancelled);
}

TEST(Tasks, FailuresReachTheWaiterOrTheLog) {
    TestApplication app;
    const auto fail = []() -> Task<> {
        co_await NextFrame();
        throw std::runtime_error("broken");
    };
    const auto caught = [](Task<> task, std::string& text) -> Task<> {
        try {
            co_await task;
        } catch (const std::exception& e) {
            text = e.what();
        }
    };
    std::string text;
    const Task<> watcher = caught(fail(), text);
    // Nobody keeps or awaits this task, so its failure goes to the log. The one that caught awaits
    // goes to its catch block instead, which leaves exactly one logged error.
    fail();
    app.Step();
    EXPECT_EQ(text, "broken");
    ASSERT_EQ(app.errors.size(), 1u);
    EXPECT_NE(app.errors[0].find("broken"), std::string::npos);
}

TEST(Tasks, FailWithoutAWordWhenTheAskerHasGoneOrGivenUp) {
    struct Screen : Tracked {
        Task<> Load(Task<> answer) { co_await answer; }
    };
    TestApplication app;
    CompletionSource<> line;
    auto screen = std::make_unique<Screen>();
    screen->Load(line.Task());
    // The waiter dies before the answer fails. That failure has nobody left to reach and mustn't
    // be logged either.
    screen.reset();
    line.Fail(std::make_exception_ptr(std::runtime_error("lost")));
    CompletionSource<> late;
    const Task<bool> isThere = EndsWithin(1, late.Task());
    // 1.5 seconds pass, more than the one second allowed, so the result is false before the late
    // failure comes.
    app.Step(3, 0.5);
    ASSERT_TRUE(isThere.IsDone());
    EXPECT_FALSE(isThere.Result());
    late.Fail(std::make_exception_ptr(std::runtime_error("late")));
    // Lets go of both sources, so that a failure logged only on release would show in the check
    // too.
    line = late = CompletionSource<>();
    EXPECT_TRUE(app.errors.empty()) << app.errors[0];
}

TEST(Tasks, GoOnAsSoonAsAnAnswerInTimeIsThere) {
    TestApplication app;
    CompletionSource<int> line;
    const Task<bool> isThere = EndsWithin(1, line.Task());
    app.Step();
    EXPECT_FALSE(isThere.IsDone());
    line.Complete(7);
    // The waiter is done inside Complete, without a step. The later steps go past the limit and
    // mustn't turn the result round.
    ASSERT_TRUE(isThere.IsDone()) << "not a frame later";
    app.Step(3, 0.5);
    EXPECT_TRUE(isThere.Result()) << "what comes first counts";
}

/// Half of the program may be gone by then.
TEST(Tasks, LetNobodyGoOnWithinTheEndOfWhoeverWorksAtThem) {
    TestApplication app;
    std::optional<CompletionSource<>> worker(std::in_place);
    CompletionSource<> other;
    const Task<bool> isLeft = EndsWithin(1, worker->Task()), isOpen = EndsWithin(1, other.Task());
    worker.reset();
    // The end of a source also ends the wait, but not from within its destructor: the waiter goes
    // on in the next step.
    EXPECT_FALSE(isLeft.IsDone());
    app.Step();
    EXPECT_TRUE(isLeft.IsDone());
    EXPECT_FALSE(isOpen.IsDone());
    // Clear cancels what still waits instead of letting it go on.
    app->Tasks().Clear();
    EXPECT_EQ(isOpen.Status(), TaskStatus::Cancelled) << "the program ends";
}

// Offers routines that run for ever, end by themselves, throw or wait for another one, and opens
// StartRoutine to the tests.
class Blinker : public Component {
public:
    Routine Blink(std::string& log) {
        const auto guard = std::shared_ptr<void>(nullptr, [&log](void*) { log += "end"; });
        for (;;) {
            log += "x";
            co_await NextFrame();
        }
    }
    static Routine Short(std::string& log) {
        co_await Delay(0.1f);
        log += "short ";
    }
    static Routine Break() {
        co_await NextFrame();
        throw std::runtime_error("torn");
    }
    Routine Follow(RoutineHandle other, std::string& log) {
        co_await other;
        log += "after ";
    }
    using Component::StartRoutine;
};

TEST(Routines, EndWithTheirObject) {
    TestApplication app;
    Blinker& blinker = SceneObject::Create("lamp").Add<Blinker>();
    std::string log;
    const RoutineHandle handle = blinker.StartRoutine(blinker.Blink(log));
    EXPECT_EQ(log, "x");
    app.Step(2);
    EXPECT_EQ(log, "xxx");
    blinker.Object().SetActive(false);
    // The routine is dropped inside SetActive, which its guard shows by writing "end" without a
    // step.
    EXPECT_EQ(log, "xxxend");
    EXPECT_FALSE(handle.IsRunning());
    app.Step(2);
    EXPECT_EQ(log, "xxxend");
    // An inactive object can't start a routine: that throws.
    EXPECT_THROW(blinker.StartRoutine(Blinker::Short(log)), EngineException);
}

TEST(Routines, StoppingOneReleasesItsWaiters) {
    TestApplication app;
    Blinker& blinker = SceneObject::Create("lamp").Add<Blinker>();
    std::string log;
    RoutineHandle handle = blinker.StartRoutine(Blinker::Short(log));
    blinker.StartRoutine(blinker.Follow(handle, log));
    handle.Stop();
    app.Step(20);
    // The stopped routine never writes "short ", yet the one that waits for it goes on as if it
    // had ended.
    EXPECT_EQ(log, "after ");
}

TEST(Routines, WhatTheyThrowIsLoggedAtOnce) {
    TestApplication app;
    Blinker& blinker = SceneObject::Create("lamp").Add<Blinker>();
    std::string log;
    blinker.StartRoutine(Blinker::Break());
    blinker.StartRoutine(blinker.Follow(blinker.StartRoutine(Blinker::Break()), log));
    app.Step(2);
    // Waiting for a routine that throws doesn't pass the exception on: the waiter simply
    // continues, and the failure is logged once.
    EXPECT_EQ(log, "after ");
    EXPECT_EQ(std::exchange(app.errors, {}).size(), 2u) << "one that nobody awaits, one that is awaited";
}

}  // namespace
}  // namespace engine

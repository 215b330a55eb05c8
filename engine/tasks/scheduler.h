#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/app/clock.h"
#include "engine/tasks/task.h"

namespace engine {

/// Where in the frame a wait ends.
enum class FramePhase {
    TaskStep,    ///< between the frame pass and the late pass
    AfterLate,   ///< after the late pass, before drawing
    EndOfFrame,  ///< after drawing
};

/// The waits for frames, time and conditions. They are looked at in the order in which they began.
class TaskScheduler {
public:
    explicit TaskScheduler(const FrameClock& clock) : clock_(clock) {}
    ~TaskScheduler() { Clear(); }
    TaskScheduler(const TaskScheduler&) = delete;

    /// The scheduler of the running application.
    static TaskScheduler& Current();

    struct Request {
        FramePhase phase = FramePhase::TaskStep;
        std::uint64_t firstFrame = 0;     ///< not before this frame
        double due = -1;                  ///< not before this game time
        std::function<bool()> condition;  ///< none: the time alone decides
        CancellationToken token;
    };
    void Wait(Request request, std::shared_ptr<CoroutineFrame> waiter);
    /// Calls the function after so many seconds of game time, in the task step.
    void Call(float seconds, std::function<void()> function);

    void Step(FramePhase phase);
    /// Ends all waits without going on.
    void Clear();
    const FrameClock& Clock() const { return clock_; }

private:
    struct Entry {
        Request request;
        std::shared_ptr<CoroutineFrame> waiter;
    };
    bool IsDue(const Entry& entry) const;

    const FrameClock& clock_;
    std::vector<Entry> entries_;
};

/// What the functions below give to co_await. It throws OperationCanceledException once its token is cancelled.
class FrameWait {
public:
    explicit FrameWait(TaskScheduler::Request request);
    ~FrameWait();

    bool await_ready() const { return false; }
    template <class Promise>
    bool await_suspend(std::coroutine_handle<Promise> waiter) {
        return Suspend(waiter.promise().Frame());
    }
    void await_resume() const {
        request_.token.ThrowIfCancelled();
        token_.ThrowIfCancelled();
    }

private:
    bool IsOver() const { return request_.token.IsCancelled() || (request_.condition && request_.condition()); }
    /// False when the coroutine goes on at once.
    bool Suspend(std::shared_ptr<CoroutineFrame> waiter);

    TaskScheduler::Request request_;
    CancellationToken token_;
};

/// The task step of the next frame.
FrameWait NextFrame(CancellationToken token = {});
/// So many seconds of game time.
FrameWait Delay(float seconds, CancellationToken token = {});
/// Tested at once, then once a frame. The condition is never called after the waiting object died.
FrameWait Until(std::function<bool()> condition, CancellationToken token = {});
/// No longer than so many seconds, which run on while the game is paused. Ask the condition again to know which it was.
FrameWait UntilOrAfter(double seconds, std::function<bool()> condition);
FrameWait AfterLatePass(CancellationToken token = {});
FrameWait EndOfFrame(CancellationToken token = {});

}  // namespace engine

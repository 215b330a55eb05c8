#pragma once

#include "engine/tasks/task.h"

namespace engine {

class Routine;

/// A started routine. Awaiting it goes on when the routine has ended, also when it was stopped or failed.
class RoutineHandle {
public:
    RoutineHandle() = default;

    bool IsRunning() const { return frame_ && !frame_->IsEnded(); }
    /// Ends it now; its clean-up runs.
    void Stop() {
        if (const auto frame = frame_) frame->Stop();
    }

    bool await_ready() const { return !state_; }
    template <class Promise>
    bool await_suspend(std::coroutine_handle<Promise> waiter) const {
        const auto state = state_;
        const auto frame = waiter.promise().Frame();
        return state->Await(frame);
    }
    void await_resume() const {}

private:
    friend class Component;
    friend class Routine;
    std::shared_ptr<CoroutineFrame> frame_;
    std::shared_ptr<TaskState<void>> state_;
};

/// A coroutine that a component runs: `StartRoutine(Blink())`. Its first step runs inside that call; it ends with the
/// component, or when the component's object is switched off.
class Routine {
public:
    class promise_type : public PromiseBase<void> {
    public:
        using PromiseBase<void>::PromiseBase;
        Routine get_return_object() {
            frame_->Begin(std::coroutine_handle<promise_type>::from_promise(*this));
            Routine routine;
            routine.handle_.frame_ = frame_;
            routine.handle_.state_ = state_;
            return routine;
        }
        std::suspend_always initial_suspend() const noexcept { return {}; }
        void return_void() const {}
    };

    Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, {})), started_(other.started_) {}
    ~Routine();

    /// Components call this; use StartRoutine.
    RoutineHandle Start();

private:
    Routine() = default;
    RoutineHandle handle_;
    bool started_ = false;
};

}  // namespace engine

#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/tasks/cancellation.h"
#include "engine/tasks/frame.h"

namespace engine {

enum class TaskStatus { Pending, Succeeded, Failed, Cancelled };

/// Logs the failure of a task that nobody awaited.
void ReportUnobservedFailure(std::exception_ptr error);

class TaskStateBase {
public:
    TaskStateBase() = default;
    TaskStateBase(const TaskStateBase&) = delete;
    ~TaskStateBase();

    TaskStatus Status() const { return status_; }
    bool IsDone() const { return status_ != TaskStatus::Pending; }
    /// Wakes the waiters, in the order in which they came. False when the task was done already.
    bool Finish(TaskStatus status, std::exception_ptr error = nullptr);
    /// As a coroutine ends: without an error it succeeded.
    void FinishWith(std::exception_ptr error);
    /// For `await_suspend`: false when the coroutine goes on at once.
    bool Await(const std::shared_ptr<CoroutineFrame>& waiter);
    void OnDone(std::function<void()> callback);
    /// Throws what a failed or cancelled task ended with, and counts the failure as seen.
    void ThrowUnlessSucceeded();
    std::exception_ptr Error() {
        observed_ = true;
        return error_;
    }

private:
    TaskStatus status_ = TaskStatus::Pending;
    bool observed_ = false;
    std::exception_ptr error_;
    std::vector<std::shared_ptr<CoroutineFrame>> waiters_;
    std::vector<std::function<void()>> callbacks_;
};

template <class T>
struct TaskState : TaskStateBase {
    std::optional<T> value;
};
template <>
struct TaskState<void> : TaskStateBase {};

template <class T>
class TaskPromise;

/// Work that may still be going on. As the result of a coroutine it starts at once; completing it resumes its waiters
/// inside the completing call; awaiting a finished one goes on at once. A method's coroutine ends with its object.
/// Copies are handles to the same work; dropping them doesn't stop it.
///
/// GCC 12 destroys some temporaries within a `co_await` twice: braced structures, and lambdas that capture texts,
/// pointers or the like by value. Give them a name in the line before.
template <class T = void>
class Task {
public:
    using promise_type = TaskPromise<T>;

    explicit Task(std::shared_ptr<TaskState<T>> state) : state_(std::move(state)) {}

    /// A task that succeeded already.
    static Task Done() requires std::is_void_v<T> {
        auto state = std::make_shared<TaskState<T>>();
        state->Finish(TaskStatus::Succeeded);
        return Task(std::move(state));
    }
    template <class U = T>
    requires(!std::is_void_v<U>) static Task Done(U value) {
        auto state = std::make_shared<TaskState<T>>();
        state->value = std::move(value);
        state->Finish(TaskStatus::Succeeded);
        return Task(std::move(state));
    }

    TaskStatus Status() const { return state_->Status(); }
    bool IsDone() const { return state_->IsDone(); }
    /// Of a task that succeeded; throws what a failed or cancelled one ended with.
    T Result() const {
        state_->ThrowUnlessSucceeded();
        if constexpr (!std::is_void_v<T>) return Value();
    }
    /// What it failed with, or none.
    std::exception_ptr Error() const { return state_->Error(); }
    /// Calls back when the task ends, however it ends; at once when it has.
    void OnDone(std::function<void()> callback) const { state_->OnDone(std::move(callback)); }

    bool await_ready() const { return false; }  // even if it is done: the waiter's object may have gone meanwhile
    template <class Promise>
    bool await_suspend(std::coroutine_handle<Promise> waiter) const {
        const auto state = state_;
        const auto frame = waiter.promise().Frame();
        return state->Await(frame);
    }
    T await_resume() const { return Result(); }

private:
    T Value() const {
        if constexpr (std::is_void_v<T>)
            return;
        else if constexpr (std::is_copy_constructible_v<T>)
            return *state_->value;
        else
            return std::move(*state_->value);
    }

    std::shared_ptr<TaskState<T>> state_;
};

/// The end of a task that is completed by hand. Only the first completion counts. Dropping the last copy of a source
/// that never completed cancels its task.
template <class T = void>
class CompletionSource {
public:
    engine::Task<T> Task() const { return engine::Task<T>(end_->state); }
    bool IsDone() const { return end_->state->IsDone(); }

    bool Complete() requires std::is_void_v<T> { return Finish(TaskStatus::Succeeded); }
    template <class U = T>
    requires(!std::is_void_v<U>) bool Complete(U value) {
        if (IsDone()) return false;
        end_->state->value = std::move(value);
        return Finish(TaskStatus::Succeeded);
    }
    bool Cancel() { return Finish(TaskStatus::Cancelled); }
    bool Fail(std::exception_ptr error) { return Finish(TaskStatus::Failed, std::move(error)); }

private:
    struct End {
        std::shared_ptr<TaskState<T>> state = std::make_shared<TaskState<T>>();
        ~End() { state->Finish(TaskStatus::Cancelled); }
    };
    bool Finish(TaskStatus status, std::exception_ptr error = nullptr) {
        const auto state = end_->state;  // a waiter may drop this source
        return state->Finish(status, std::move(error));
    }

    std::shared_ptr<End> end_ = std::make_shared<End>();
};

/// What the promises of all coroutine types share.
template <class T>
class PromiseBase {
public:
    PromiseBase() = default;
    /// The language passes the coroutine's arguments; that of a method starts with its object.
    template <class First, class... Rest>
    explicit PromiseBase(First& first, Rest&...) {
        if constexpr (std::is_base_of_v<Tracked, std::remove_cv_t<First>>) first.Bind(frame_);
    }
    PromiseBase(const PromiseBase&) = delete;
    ~PromiseBase() {
        frame_->End();
        if (state_) state_->Finish(TaskStatus::Cancelled);
    }

    const std::shared_ptr<CoroutineFrame>& Frame() const { return frame_; }
    void unhandled_exception() noexcept { error_ = std::current_exception(); }

    /// The coroutine is gone before its waiters go on: they may destroy whatever it referred to.
    struct FinalAwaiter {
        bool await_ready() const noexcept { return false; }
        template <class Promise>
        void await_suspend(std::coroutine_handle<Promise> handle) const noexcept {
            const auto state = std::move(handle.promise().state_);
            const auto error = std::move(handle.promise().error_);
            handle.destroy();
            state->FinishWith(error);
        }
        void await_resume() const noexcept {}
    };
    FinalAwaiter final_suspend() const noexcept { return {}; }

protected:
    std::shared_ptr<CoroutineFrame> frame_ = std::make_shared<CoroutineFrame>();
    std::shared_ptr<TaskState<T>> state_ = std::make_shared<TaskState<T>>();
    std::exception_ptr error_;
};

extern template class PromiseBase<void>;

template <class T>
class TaskPromise : public PromiseBase<T> {
public:
    using PromiseBase<T>::PromiseBase;
    Task<T> get_return_object() {
        this->frame_->Begin(std::coroutine_handle<TaskPromise>::from_promise(*this));
        return Task<T>(this->state_);
    }
    std::suspend_never initial_suspend() const noexcept { return {}; }
    template <class U>
    void return_value(U&& value) {
        this->state_->value.emplace(std::forward<U>(value));
    }
};

template <>
class TaskPromise<void> : public PromiseBase<void> {
public:
    using PromiseBase<void>::PromiseBase;
    Task<void> get_return_object() {
        frame_->Begin(std::coroutine_handle<TaskPromise>::from_promise(*this));
        return Task<void>(state_);
    }
    std::suspend_never initial_suspend() const noexcept { return {}; }
    void return_void() const {}
};

/// Ends when all have ended; throws the first failure then.
Task<> WhenAll(std::vector<Task<>> tasks);
/// The index of the one that ends first, however it ends. The others go on: cancel them by their token.
Task<std::size_t> WhenAny(std::vector<Task<>> tasks);
/// Waits for the task, but no longer than the token allows.
Task<> WithCancellation(Task<> task, CancellationToken token);

}  // namespace engine

/*
 * Carries the end of a coroutine to whatever waits for it. A frame guards the handle, so that a
 * stop during a step destroys the coroutine only once it waits. The task state keeps the outcome,
 * and Finish() resumes the waiting frames and then runs the callbacks, inside the call that ends
 * the task. The combining functions build on that with awaits, callbacks and completion sources.
 */
#include "engine/tasks/task.h"

#include "engine/console/console.h"
#include "engine/console/exception_text.h"

namespace engine {

template class PromiseBase<void>;

void ReportUnobservedFailure(std::exception_ptr error) {
    LogException("A task that nobody awaited failed: " + ExceptionText(error));
}

bool CoroutineFrame::Suspend() {
    running_ = false;
    if (!IsStopped()) return true;
    Destroy();
    return false;
}

void CoroutineFrame::Resume() {
    if (!handle_) return;
    if (IsStopped()) {
        Destroy();
        return;
    }
    running_ = true;
    handle_.resume();
}

void CoroutineFrame::Stop() {
    stopped_ = true;
    if (!running_) Destroy();
}

void CoroutineFrame::Destroy() {
    // Cleared first, because the coroutine's clean-up may reach this frame again, for example
    // through Stop().
    if (const auto handle = std::exchange(handle_, nullptr)) handle.destroy();
}

namespace {

/// A wait that was called off is no failure, whatever called it off.
bool IsCancellation(const std::exception_ptr& error) {
    try {
        if (error) std::rethrow_exception(error);
    } catch (const OperationCanceledException&) {
        return true;
    } catch (...) {
    }
    return false;
}

}  // namespace

TaskStateBase::~TaskStateBase() {
    if (status_ == TaskStatus::Failed && !observed_) ReportUnobservedFailure(error_);
}

bool TaskStateBase::Finish(TaskStatus status, std::exception_ptr error) {
    if (IsDone()) return false;
    status_ = status == TaskStatus::Failed && IsCancellation(error) ? TaskStatus::Cancelled : status;
    error_ = std::move(error);
    const auto waiters = std::exchange(waiters_, {});
    const auto callbacks = std::exchange(callbacks_, {});
    observed_ = observed_ || !waiters.empty();  // those that have gone meanwhile don't need it any more
    // Only local lists are used from here on: resumed code may drop the last owner of this state.
    for (const auto& waiter : waiters) waiter->Resume();
    for (const auto& callback : callbacks) callback();
    return true;
}

bool TaskStateBase::Await(const std::shared_ptr<CoroutineFrame>& waiter) {
    // A stopped waiter must not go on even if the task is done; Suspend() destroys it instead.
    if (IsDone() && !waiter->IsStopped()) return false;
    if (waiter->Suspend())
        waiters_.push_back(waiter);
    else
        observed_ = true;  // the coroutine is gone
    return true;
}

void TaskStateBase::FinishWith(std::exception_ptr error) {
    Finish(error ? TaskStatus::Failed : TaskStatus::Succeeded, error);
}

void TaskStateBase::OnDone(std::function<void()> callback) {
    if (IsDone())
        callback();
    else
        callbacks_.push_back(std::move(callback));
}

void TaskStateBase::ThrowUnlessSucceeded() {
    observed_ = true;
    if (error_) std::rethrow_exception(error_);
    if (status_ == TaskStatus::Cancelled) throw OperationCanceledException();
    if (status_ == TaskStatus::Pending) throw EngineException("The task has not ended yet");
}

Task<> WhenAll(std::vector<Task<>> tasks) {
    std::exception_ptr failure;
    // Awaiting in turn delays none of the tasks, as they run already. The failure kept is the
    // first in the list, not in time: if task 1 fails before task 0 does, task 0's error is
    // thrown.
    for (const Task<>& task : tasks) {
        try {
            co_await task;
        } catch (...) {
            if (!failure) failure = std::current_exception();
        }
    }
    if (failure) std::rethrow_exception(failure);
}

Task<std::size_t> WhenAny(std::vector<Task<>> tasks) {
    // Held by the callbacks alone: once they are gone nobody can complete it any more.
    auto first = std::make_shared<CompletionSource<std::size_t>>();
    const auto result = first->Task();
    // Of several that are done already the lowest index wins. An empty list leaves no callback, so
    // the source ends at the return and the result is cancelled.
    for (std::size_t i = 0; i < tasks.size(); ++i) tasks[i].OnDone([first, i] { first->Complete(i); });
    return result;
}

Task<> WithCancellation(Task<> task, CancellationToken token) {
    token.ThrowIfCancelled();
    auto end = std::make_shared<CompletionSource<>>();
    const auto registration = token.Register([end] { end->Cancel(); });
    task.OnDone([end] { end->Complete(); });
    try {
        co_await end->Task();
    } catch (...) {
        token.Unregister(registration);
        throw;
    }
    token.Unregister(registration);
    // Done by now: this only passes on its failure.
    co_await task;
}

}  // namespace engine

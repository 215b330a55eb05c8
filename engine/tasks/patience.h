#pragma once

#include <functional>

#include "engine/tasks/scheduler.h"
#include "engine/tasks/task.h"

namespace engine {

/// Completes it with false after so many seconds, unless something else has completed it.
inline Task<> GiveUpAfter(double seconds, CompletionSource<bool> end) {
    const std::function<bool()> isDone = [end] { return end.IsDone(); };
    co_await UntilOrAfter(seconds, isDone);
    end.Complete(false);
}

/// Whether the task ends within so many seconds. Whoever awaits it goes on as soon as the task ends, not a frame later.
/// The task's failure is the asker's then; one that comes later is nobody's, and isn't logged.
template <class T>
Task<bool> EndsWithin(double seconds, Task<T> task) {
    task.Error();
    CompletionSource<bool> end;
    task.OnDone([end]() mutable { end.Complete(true); });
    GiveUpAfter(seconds, end);
    return end.Task();
}

}  // namespace engine

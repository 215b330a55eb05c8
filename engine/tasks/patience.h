#pragma once

#include <functional>
#include <memory>

#include "engine/tasks/task.h"

namespace engine {

/// For EndsWithin(): completes the source with whether it is over, at the latest after so many seconds. The caller
/// keeps no copy of the source: it ends with the scheduler's waits, while everything that its waiters refer to is
/// there.
Task<> CompleteInTime(double seconds, std::function<bool()> isOver, std::shared_ptr<CompletionSource<bool>> source);

/// Whether the task ends within so many seconds. Whoever awaits that goes on as soon as the task has a result, not a
/// frame later. A failure of the task is the asker's then; one that comes later is nobody's, and isn't logged.
template <class T>
Task<bool> EndsWithin(double seconds, Task<T> task) {
    task.Error();
    const auto source = std::make_shared<CompletionSource<bool>>();
    const Task<bool> isInTime = source->Task();
    // A task is cancelled by the end of whoever works at it, often in the middle of the program's: that can wait.
    task.OnDone([task, waiting = std::weak_ptr(source)] {
        const auto asked = task.Status() == TaskStatus::Cancelled ? nullptr : waiting.lock();
        if (asked) asked->Complete(true);
    });
    CompleteInTime(
        seconds, [task] { return task.IsDone(); }, source);
    return isInTime;
}

}  // namespace engine

#pragma once

#include <functional>

#include "engine/tasks/scheduler.h"
#include "engine/tasks/task.h"

namespace engine {

/// Whether the task ends within so many seconds. Its failure is the asker's then; one that comes later is nobody's, and
/// isn't logged.
template <class T>
Task<bool> EndsWithin(double seconds, Task<T> task) {
    task.Error();
    const std::function<bool()> isDone = [task] { return task.IsDone(); };
    co_await UntilOrAfter(seconds, isDone);
    co_return task.IsDone();
}

}  // namespace engine

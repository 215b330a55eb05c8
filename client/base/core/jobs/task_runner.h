#pragma once

#include "client/base/core/behaviour/singleton.h"
#include "client/base/core/jobs/i_task_runner_service.h"

namespace KestrowLib {

/// Brings work to the main thread, from any thread. Each frame pass runs the actions whose delay is over, the oldest
/// first, then the others, the newest first, until 0.3 seconds are spent, counting the frame's delta for each action;
/// the rest waits for the next frame. Whoever needs an order keeps a queue and posts one action that empties it.
class TaskRunner : public Singleton<TaskRunner, SingletonFeaturesUpdate> {
public:
    ~TaskRunner() override;

    static void QueueOnMainThread(engine::Delegate<void()> action, float time = 0);
    static void RunOnMainThread(engine::Delegate<void()> action);

    void Update();
    void HandleUpdate() override { Update(); }
};

class TaskRunnerProxy : public ITaskRunnerService {
public:
    void QueueOnMainThread(engine::Delegate<void()> action, float time) override {
        TaskRunner::QueueOnMainThread(std::move(action), time);
    }
    void RunOnMainThread(engine::Delegate<void()> action) override { TaskRunner::RunOnMainThread(std::move(action)); }
};

}  // namespace KestrowLib

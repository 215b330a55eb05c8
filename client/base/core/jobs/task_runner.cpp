#include "client/base/core/jobs/task_runner.h"

#include <algorithm>
#include <mutex>
#include <optional>
#include <vector>

#include "client/base/core/diagnostics/kw_log.h"

namespace KestrowLib {
namespace {

constexpr float FrameBudget = 0.3f;

/// What was posted, in that order. Threads may outlive the runner, so it doesn't belong to it.
class PostedActions {
public:
    /// Due at once when no time is given.
    void Add(engine::Delegate<void()> action, std::optional<float> due) {
        const std::lock_guard guard(lock_);
        (due ? delayed_ : actions_).push_back({++last_, due.value_or(0), std::move(action)});
    }
    /// Answers the number of the last action that this pass may run.
    std::uint64_t BeginPass(float now) {
        const std::lock_guard guard(lock_);
        passTime_ = now;
        return last_;
    }
    float PassTime() {
        const std::lock_guard guard(lock_);
        return passTime_;
    }
    /// The next one to run of those posted up to `last`.
    std::optional<engine::Delegate<void()>> Take(std::uint64_t last, float now) {
        const std::lock_guard guard(lock_);
        const auto isDue = [&](const Posted& posted) { return posted.number <= last && posted.due < now; };
        if (const auto oldest = std::find_if(delayed_.begin(), delayed_.end(), isDue); oldest != delayed_.end())
            return TakeOut(delayed_, oldest);
        const auto end = std::partition_point(actions_.begin(), actions_.end(),
                                              [&](const Posted& posted) { return posted.number <= last; });
        if (end != actions_.begin()) return TakeOut(actions_, std::prev(end));
        return {};
    }
    void Clear() {
        std::vector<Posted> actions, delayed;  // what the actions hold goes after the lock
        const std::lock_guard guard(lock_);
        actions.swap(actions_);
        delayed.swap(delayed_);
        passTime_ = 0;
    }

private:
    struct Posted {
        std::uint64_t number;
        float due;
        engine::Delegate<void()> action;
    };
    static engine::Delegate<void()> TakeOut(std::vector<Posted>& list, std::vector<Posted>::iterator place) {
        auto action = std::move(place->action);
        list.erase(place);
        return action;
    }

    std::mutex lock_;
    std::vector<Posted> actions_, delayed_;
    std::uint64_t last_ = 0;
    float passTime_ = 0;
};

PostedActions& Posted() {
    static PostedActions posted;
    return posted;
}

/// Whoever posts nothing has made a mistake that the log should tell; an action whose owner died is dropped.
void Run(const engine::Delegate<void()>& action) {
    if (!action) throw engine::EngineException("There is no action");
    action();
}

}  // namespace

TaskRunner::~TaskRunner() { Posted().Clear(); }

void TaskRunner::QueueOnMainThread(engine::Delegate<void()> action, float time) {
    // The clock belongs to the main thread: others count from the last pass.
    const bool isMainThread = engine::Application::IsMainThread();
    std::optional<float> due;
    if (time != 0) due = time + (isMainThread ? engine::Application::Current().Clock().Time() : Posted().PassTime());
    Posted().Add(std::move(action), due);
    if (engine::Application::IsPlaying() && isMainThread) Instance();  // somebody has to run it
}

void TaskRunner::RunOnMainThread(engine::Delegate<void()> action) {
    // What comes before there is a runner makes one, and waits for its pass.
    const bool canRun = engine::Application::IsMainThread() && (HasInstance() || !engine::Application::IsPlaying());
    if (!canRun) return QueueOnMainThread(std::move(action));
    try {
        Run(action);
    } catch (...) {
        KWLog::F(CommonLogCategories::Core, std::current_exception())("Failed to execute task on main thread");
    }
}

void TaskRunner::Update() {
    const engine::FrameClock& clock = engine::Application::Current().Clock();
    const std::uint64_t last = Posted().BeginPass(clock.Time());
    float spent = 0;
    while (spent <= FrameBudget) {
        const auto action = Posted().Take(last, clock.Time());
        if (!action) return;
        try {
            Run(*action);
        } catch (...) {
            KWLog::F(CommonLogCategories::Core, std::current_exception())("Failed to execute task runner action");
        }
        spent += clock.Delta();
    }
    KWLog::D(CommonLogCategories::Core)("TaskRunner exceeded processing time limit: {0} > {1} ", spent, FrameBudget);
}

}  // namespace KestrowLib

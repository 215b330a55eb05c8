#include "client/base/core/jobs/routine_job_queue.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

RoutineJobQueue& RoutineJobQueue::EnqueueJob(engine::Routine job, std::string name) {
    jobQueue_.push_back({std::move(job), std::move(name)});
    return *this;
}

RoutineJobQueue& RoutineJobQueue::EnqueueJobs(std::vector<engine::Routine> jobs, const std::string& name) {
    for (engine::Routine& job : jobs) EnqueueJob(std::move(job), name);
    return *this;
}

RoutineJobQueue& RoutineJobQueue::Start() {
    if (!currentRoutine_.IsRunning()) currentRoutine_ = owner_->StartRoutine(Process());
    return *this;
}

RoutineJobQueue& RoutineJobQueue::Stop() {
    std::exchange(currentRoutine_, {}).Stop();
    jobQueue_.clear();
    return *this;
}

engine::Routine RoutineJobQueue::Process() {
    for (;;) {
        while (jobQueue_.empty()) co_await engine::NextFrame();
        Job job = std::move(jobQueue_.front());
        jobQueue_.pop_front();
        KWLog::L(CommonLogCategories::Core)("Starting job: {0}", job.name);
        co_await owner_->StartRoutine(std::move(job.routine));
        KWLog::L(CommonLogCategories::Core)("Job finished: {0}", job.name);
    }
}

}  // namespace KestrowLib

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
    if (!goesOn_.expired()) return *this;
    const auto goesOn = std::make_shared<bool>(true);
    goesOn_ = goesOn;
    owner_->StartRoutine(Process(goesOn));
    return *this;
}

RoutineJobQueue& RoutineJobQueue::Stop() {
    if (const auto goesOn = goesOn_.lock()) *goesOn = false;
    goesOn_.reset();
    jobQueue_.clear();
    return *this;
}

engine::Routine RoutineJobQueue::Process(std::shared_ptr<const bool> goesOn) {
    while (*goesOn) {
        if (jobQueue_.empty()) {
            co_await engine::NextFrame();
            continue;
        }
        Job job = std::move(jobQueue_.front());
        jobQueue_.pop_front();
        KWLog::L(CommonLogCategories::Core)("Starting job: {0}", job.name);
        co_await owner_->StartRoutine(std::move(job.routine));
        if (*goesOn) KWLog::L(CommonLogCategories::Core)("Job finished: {0}", job.name);
    }
}

}  // namespace KestrowLib

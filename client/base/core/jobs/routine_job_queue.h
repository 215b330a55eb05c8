#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace KestrowLib {

/// Runs routines on a component, each after the end of the one before:
///   jobs.EnqueueJob(UnloadUnusedAssets(), "unload").Start();
class RoutineJobQueue : public virtual engine::Tracked {
public:
    explicit RoutineJobQueue(engine::Component& owner) : owner_(&owner) {}

    /// The name stands in the log.
    RoutineJobQueue& EnqueueJob(engine::Routine job, std::string name);
    RoutineJobQueue& EnqueueJobs(std::vector<engine::Routine> jobs, const std::string& name);
    /// Jobs may be added before and after. Does nothing while the queue runs.
    RoutineJobQueue& Start();
    /// Forgets the waiting jobs; the one that has begun goes on.
    RoutineJobQueue& Stop();

private:
    struct Job {
        engine::Routine routine;
        std::string name;
    };
    engine::Routine Process(std::shared_ptr<const bool> goesOn);

    engine::Ref<engine::Component> owner_;
    std::deque<Job> jobQueue_;
    std::weak_ptr<bool> goesOn_;  ///< of the run that takes jobs now: a job may stop it
};

}  // namespace KestrowLib

#include "engine/tasks/routine.h"

namespace engine {

Routine::~Routine() {
    if (started_ || !handle_.frame_) return;
    handle_.frame_->Suspend();  // it never ran: let go of it
    handle_.frame_->Stop();
}

RoutineHandle Routine::Start() {
    if (!handle_.frame_) return {};  // moved elsewhere: there is nothing to run
    started_ = true;
    const RoutineHandle handle = handle_;
    handle.frame_->Resume();
    return handle;
}

}  // namespace engine

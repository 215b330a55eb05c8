#include "engine/scene/component.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/console/console.h"
#include "engine/console/exception_text.h"

namespace engine {

Component::~Component() { StopRoutines(); }

void Component::Describe(ClassBuilder<Component>& type) {
    type.Property("enabled", &Component::IsEnabled, &Component::SetEnabled);
}

Transform& Component::Transform() const { return object_->Transform(); }

void Component::SetEnabled(bool enabled) {
    if (enabled_ == enabled) return;
    enabled_ = enabled;
    if (object_) object_->RefreshComponents();
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (!object_->IsActiveInHierarchy())
        throw EngineException("A routine can't start on '" + object_->Path() + "', which is not active");
    std::erase_if(routines_, [](const RoutineHandle& handle) { return !handle.IsRunning(); });
    RoutineHandle handle = routine.Start();
    if (!handle.state_) return handle;
    // Whoever awaits a routine learns only that it has ended.
    handle.state_->OnDone([state = handle.state_.get(), type = type_] {
        if (const auto error = state->Error())
            LogException("A routine of " + type->Name() + " failed: " + ExceptionText(error));
    });
    if (handle.IsRunning()) routines_.push_back(handle);
    return handle;
}

void Component::StopRoutines() {
    auto routines = std::exchange(routines_, {});
    for (RoutineHandle& routine : routines) routine.frame_->Halt();
    for (RoutineHandle& routine : routines) routine.Stop();
}

}  // namespace engine

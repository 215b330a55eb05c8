/*
 * Ties each run of a state to a fresh completion source: Execute creates it and hands out its
 * task, and Finish, ForceInstantCompletion or CancelRun settles it.
 */
#include "client/base/core/statemachine/state_async.h"

#include "engine/types/type_of.h"

namespace Kestrow::SDK::StateMachine {

engine::Task<> StateAsync::Execute() {
    const engine::Task<> run = run_.emplace().Task();  // the state may be run again before OnExecute returns
    OnExecute();
    return run;
}

engine::Task<> StateAsync::Execute(const std::any& data) {
    const engine::Task<> run = run_.emplace().Task();
    OnExecuteWith(data);
    return run;
}

void StateAsync::Finish() {
    // Comes first, so that the state has cleaned up before its task completes.
    OnFinish();
    if (run_) run_->Complete();
}

std::int32_t StateAsync::Id() const {
    std::uint32_t hash = 2166136261u;
    // FNV-1a over the class name, so renaming the class changes the id. The cast keeps characters
    // above 127 from being sign-extended.
    for (const char c : engine::ShortTypeName(typeid(*this))) hash = (hash ^ std::uint8_t(c)) * 16777619u;
    return std::int32_t(hash);
}

void StateAsync::ForceInstantCompletion() {
    // Allows the call before a first Execute; IsCompleted is true afterwards.
    if (!run_) run_.emplace();
    run_->Complete();
}

void StateAsync::CancelRun() {
    if (run_) run_->Cancel();
}

}  // namespace Kestrow::SDK::StateMachine

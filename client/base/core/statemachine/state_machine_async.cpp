/*
 * Runs registered states one after another and hands out the task of each run. Change notes the
 * target and its data, finishes the current state, then executes whatever target is noted by then.
 * Code that runs during the finish may call Change or Stop, so isFinishing_ keeps the nested call
 * from finishing or executing anything itself, and next_ carries its wish back to the outer
 * Change.
 */
#include "client/base/core/statemachine/state_machine_async.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/statemachine/exceptions.h"
#include "engine/types/type_of.h"

namespace Kestrow::SDK::StateMachine {

StateMachineAsync& StateMachineAsync::Add(const StatesAsync& statesToAdd) {
    for (const auto& state : statesToAdd) Add(state);
    return *this;
}

StateMachineAsync& StateMachineAsync::Add(std::shared_ptr<StateAsync> state) {
    if (std::find(states_.begin(), states_.end(), state) != states_.end()) throw DuplicatedStateException();
    states_.push_back(std::move(state));
    return *this;
}

engine::Task<> StateMachineAsync::Change(StateAsync* state, std::any data, bool allowTransitionToSameState) {
    if (!state) throw engine::ArgumentNullException("state");
    const auto found =
        std::find_if(states_.begin(), states_.end(), [=](const auto& known) { return known.get() == state; });
    if (found == states_.end()) throw StateNotFoundException("state");
    if (*found == currentState_ && !allowTransitionToSameState) return engine::Task<>::Done();

    next_ = *found;
    nextData_ = std::move(data);
    // If A is finishing for B and asks for C, this call answers a task that is already done; the
    // outer Change runs C and answers the task of that run.
    if (isFinishing_) return engine::Task<>::Done();
    FinishCurrent();
    if (!next_) return engine::Task<>::Done();  // stopped by whoever heard of the finish

    // The copy keeps the state alive through Execute, even when the state stops or clears the
    // machine from there.
    const auto running = currentState_ = std::exchange(next_, nullptr);
    // Taken out before Execute, so that a change made during the run can't mix its data with this
    // run's. Empty data leads to OnExecute, other data to OnExecuteWith.
    const std::any runData = std::exchange(nextData_, {});
    Log("[StateMachineAsync] Executing {0}");
    return runData.has_value() ? running->Execute(runData) : running->Execute();
}

void StateMachineAsync::FinishCurrent() {
    // A state that has completed by itself is not finished again, so its OnFinish isn't called
    // from here.
    if (isFinishing_ || !currentState_ || currentState_->IsCompleted()) return;
    Log("[StateMachineAsync] Finishing {0}");
    // Resets the flag also when Finish throws; otherwise later changes would only be noted and
    // never made.
    const struct Scope {
        bool& flag;
        ~Scope() { flag = false; }
    } scope{isFinishing_ = true};
    // Holds the state while its Finish runs, since a nested Stop drops currentState_.
    const auto finishing = currentState_;
    finishing->Finish();
}

void StateMachineAsync::Stop(bool dispose) {
    // Tells a Change that is waiting for the finish to run nothing.
    next_ = nullptr;
    FinishCurrent();
    // Looked up after the finish, which may have cleared the current state; DisposeCurrent would
    // throw then.
    if (dispose && currentState_) DisposeCurrent();
    currentState_ = nullptr;
}

void StateMachineAsync::DisposeCurrent() {
    if (!currentState_) throw MissingActiveStateException();
    Log("[StateMachineAsync] Disposing {0}");
    const auto disposing = currentState_;
    disposing->Dispose();
    currentState_ = nullptr;
}

void StateMachineAsync::Clear() {
    Stop(true);
    states_.clear();
}

void StateMachineAsync::Log(const char* message) const {
    // Reads currentState_, so Log has to be called while there is a current state, before it is
    // reset.
    const auto name = [this] { return engine::ShortTypeName(typeid(*currentState_)); };
    Diagnostics::CoreLogger::Gameplay().Debug()(message, name);
}

}  // namespace Kestrow::SDK::StateMachine

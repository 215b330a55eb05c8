#pragma once

#include <any>
#include <cstdint>
#include <optional>

#include "engine/tasks/task.h"

namespace Kestrow::SDK::StateMachine {

/// Base of the states of a StateMachineAsync. A run of the state lasts from Execute to Finish, and its task as long.
///   class MovingState : public StateDataHolderAsync<MovingData> {
///       void OnExecute() override { ShowMove(); }                         // may be a coroutine that nobody awaits
///       void OnFinish() override { arrow_->Hide(); }
///   };
class StateAsync : public virtual engine::Tracked {
public:
    /// Starts a run: the machine calls it. The task succeeds when the state finishes.
    engine::Task<> Execute();
    /// The same for a run with data, such as the status that the server sent.
    engine::Task<> Execute(const std::any& data);
    void Finish();
    /// Gives up what the state holds on to between its runs.
    virtual void Dispose() {}

    /// False before the first run and during each.
    bool IsCompleted() const { return run_ && run_->IsDone(); }
    /// The same for all states of one class, in every run of the program.
    std::int32_t Id() const;

protected:
    virtual void OnExecute() {}
    virtual void OnExecuteWith(const std::any&) {}
    virtual void OnFinish() {}

    /// For a state that has nothing to wait for: its run is over when OnExecute returns.
    void ForceInstantCompletion();
    /// Ends the run as cancelled; for Dispose.
    void CancelRun();

private:
    std::optional<engine::CompletionSource<>> run_;
};

/// The same with the record that the state works on.
template <class T>
class StateDataHolderAsync : public StateAsync {
public:
    T& Data() { return data_; }
    const T& Data() const { return data_; }

private:
    T data_{};
};

}  // namespace Kestrow::SDK::StateMachine

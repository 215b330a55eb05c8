#pragma once

#include <memory>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "client/base/core/statemachine/state_async.h"

namespace Kestrow::SDK::StateMachine {

using StatesAsync = std::vector<std::shared_ptr<StateAsync>>;

/// Runs one state at a time, each as a task. It never waits: a change is made when the new state's run has started.
class IStateMachineAsync : public KestrowLib::IOC::IComponent, public KestrowLib::IOC::IService {
public:
    virtual IStateMachineAsync& Add(const StatesAsync& statesToAdd) = 0;

    /// Finishes the current state, unless it has completed, and runs this one; answers the task of its run. The current
    /// one is run again only when that is allowed. A change that is asked for while a state finishes is made in place
    /// of the one under way.
    engine::Task<> Change(StateAsync* state, bool allowTransitionToSameState) {
        return Change(state, {}, allowTransitionToSameState);
    }
    /// With data for the run; see StateAsync::OnExecuteWith.
    virtual engine::Task<> Change(StateAsync* state, std::any data, bool allowTransitionToSameState) = 0;

    /// Finishes the current state, and disposes it when told so; there is none afterwards.
    virtual void Stop(bool dispose) = 0;
    /// Disposes the current state, which must be there, without finishing it; there is none afterwards.
    virtual void DisposeCurrent() = 0;
    /// Stops, disposes the current state and forgets all states: the owner's last call.
    virtual void Clear() = 0;
    virtual StateAsync* CurrentState() const = 0;
};

/// Gives a machine its states: those of the turn flow, say.
class IStatesProviderAsync : public KestrowLib::IOC::IComponent, public KestrowLib::IOC::IService {
public:
    virtual StatesAsync GetStates() = 0;
};

/// Says what it does to the gameplay log, at debug level.
class StateMachineAsync : public IStateMachineAsync {
public:
    using IStateMachineAsync::Change;

    StateMachineAsync& Add(const StatesAsync& statesToAdd) override;
    StateMachineAsync& Add(std::shared_ptr<StateAsync> state);
    engine::Task<> Change(StateAsync* state, std::any data, bool allowTransitionToSameState) override;
    void Stop(bool dispose) override;
    void DisposeCurrent() override;
    StateAsync* CurrentState() const override { return currentState_.get(); }
    void Clear() override;

private:
    void FinishCurrent();
    void Log(const char* message) const;

    StatesAsync states_;
    std::shared_ptr<StateAsync> currentState_;
    bool isFinishing_ = false;
    std::shared_ptr<StateAsync> next_;  ///< runs once the current state has finished
    std::any nextData_;
};

}  // namespace Kestrow::SDK::StateMachine

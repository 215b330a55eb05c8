#pragma once

#include <memory>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "client/base/core/statemachine/i_state.h"

namespace Kestrow::SDK::StateMachine {

using States = std::vector<std::shared_ptr<IState>>;

/// Is in one of its states at a time. States are told apart by identity: two objects of one class are two states.
class IStateMachine : public KestrowLib::IOC::IComponent, public KestrowLib::IOC::IService {
public:
    virtual void Add(const States& statesToAdd) = 0;
    /// Enters the first state.
    virtual void Start(IState* state) = 0;
    /// Leaves the current state, then enters this one. The current one again is left and entered only when that is
    /// allowed. A state may ask for another change while it is entered, and also while it is left: then that one is
    /// made in place of the change under way.
    virtual void Change(IState* state, bool allowTransitionToSameState) = 0;
    /// None until Start.
    virtual IState* CurrentState() const = 0;
};

/// Gives a machine its states: the one that a pawn's states come from, say.
class IStatesProvider : public KestrowLib::IOC::IComponent, public KestrowLib::IOC::IService {
public:
    virtual States GetStates() = 0;
};

class StateMachine : public IStateMachine {
public:
    void Add(const States& statesToAdd) override;
    void Add(std::shared_ptr<IState> state);
    void Start(IState* state) override { Change(state, true); }
    void Change(IState* state, bool allowTransitionToSameState) override;
    IState* CurrentState() const override { return currentState_; }
    /// To the state that the current one names as the next.
    void ExecuteNext();

private:
    void Leave(IState& state);

    States states_;
    IState* currentState_ = nullptr;
    IState* next_ = nullptr;  ///< while the current state is being left
};

}  // namespace Kestrow::SDK::StateMachine

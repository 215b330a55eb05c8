#pragma once

#include "client/base/core/statemachine/i_state.h"
#include "engine/base/ref.h"

namespace Kestrow::SDK::StateMachine {

/// Base of the states of a StateMachine, with the record that they work on. Its owner fills the record before the state
/// is entered:
///   class IdleState : public StateDataHolder<IdleStateData> {
///       void Enter() override { Data().animationPlayer->Play("Idle"); }
///   };
template <class T>
class StateDataHolder : public IState {
public:
    void Enter() override {}
    void Exit() override {}

    T& Data() { return data_; }
    const T& Data() const { return data_; }

    /// Where the machine goes when this state completes by itself.
    void SetTransitionState(IState* state) { transitionState_ = state; }
    IState* TransitionState() const override { return transitionState_.Get(); }
    React::Event<>& OnStateCompleted() override { return onStateCompleted_; }

protected:
    void Complete() { onStateCompleted_.Invoke(); }

private:
    T data_{};
    engine::Ref<IState> transitionState_;
    React::Event<> onStateCompleted_;
};

}  // namespace Kestrow::SDK::StateMachine

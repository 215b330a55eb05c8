#pragma once

#include "client/base/core/react/event.h"

namespace Kestrow::SDK::StateMachine {

/// What a StateMachine can be in. Derive from StateDataHolder.
class IState : public virtual engine::Tracked {
public:
    virtual void Enter() = 0;
    virtual void Exit() = 0;

    /// Raised by a state that has come to its own end: its machine goes on to TransitionState.
    virtual React::Event<>& OnStateCompleted() = 0;
    virtual IState* TransitionState() const = 0;
};

}  // namespace Kestrow::SDK::StateMachine

#pragma once

#include <string>

#include "engine/base/ref.h"

namespace KestrowLib::States {

class StateMachine;

/// Base of the states of the StateMachine beside it.
class BaseState : public virtual engine::Tracked {
public:
    /// Where the machine knows it; empty until then.
    const std::string& Id() const { return id_; }
    /// May refuse to let the machine go to another state.
    virtual bool CanTransition(const BaseState& newState) const { return newState.Id() != Id(); }

protected:
    /// Once, when the machine takes it in.
    virtual void Initialize() {}
    virtual void OnEnter() {}
    virtual void OnExit() {}

    /// Sends the machine to another state.
    void GoTo(const std::string& id);

private:
    friend class StateMachine;
    std::string id_;
    engine::Ref<StateMachine> stateMachine_;
};

}  // namespace KestrowLib::States

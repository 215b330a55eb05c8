/*
 * Registers states under ids and moves the machine between them: the current state is asked, left
 * and announced as left, then the next one is made current, announced and entered. States and
 * listeners may call GoTo in the middle of a move, and next_ and currentState_ tell the outer call
 * what has changed meanwhile.
 */
#include "client/base/core/statemachine/by_id/state_machine.h"

#include "client/base/core/statemachine/by_id/exceptions.h"
#include "engine/types/type_of.h"

namespace KestrowLib::States {

void BaseState::GoTo(const std::string& id) {
    if (!stateMachine_) throw InvalidStateMachine(id);
    stateMachine_->GoTo(id);
}

void StateMachine::AddState(const std::string& id, std::shared_ptr<BaseState> state) {
    if (HasState(id)) throw DuplicatedStateIdException(id);
    if (!state) throw engine::ArgumentNullException("state");
    for (const auto& [otherId, known] : states_)
        if (known == state) throw DuplicatedStateException(engine::ReadableTypeName(typeid(*state)));
    // Set before Initialize, which may already use Id() and GoTo; the state itself can't be found
    // until Initialize has returned.
    state->stateMachine_ = this;
    state->id_ = id;
    state->Initialize();
    states_.emplace(id, std::move(state));
}

BaseState* StateMachine::GetState(const std::string& id) const {
    const auto found = states_.find(id);
    return found == states_.end() ? nullptr : found->second.get();
}

bool StateMachine::GoTo(const std::string& id) {
    BaseState* const state = GetState(id);
    if (!state) throw StateNotFoundException(id);
    if (state == currentState_) return false;
    if (currentState_ && !currentState_->CanTransition(*state)) return false;

    // A pending next_ means that an outer GoTo is still inside Leave. It picks up the new target
    // afterwards, so OnExit runs once.
    const bool isBeingLeft = next_ != nullptr;
    next_ = state;
    if (isBeingLeft) return true;
    if (currentState_) Leave(*currentState_);
    BaseState* const entered = currentState_ = std::exchange(next_, nullptr);
    OnStateEnterEvent.Invoke(entered->Id());
    if (currentState_ == entered) entered->OnEnter();  // a listener may have sent the machine on
    return true;
}

void StateMachine::Leave(BaseState& state) try {
    state.OnExit();
    OnStateExitEvent.Invoke(state.Id());
} catch (...) {
    // Otherwise later calls of GoTo would take the leave for unfinished and return without moving.
    next_ = nullptr;
    throw;
}

}  // namespace KestrowLib::States

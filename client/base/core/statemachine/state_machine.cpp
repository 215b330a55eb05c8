/*
 * Moves between registered states within the call: Change checks the target, leaves the current
 * state, then listens to the new one and enters it. A state that completes comes back through
 * ExecuteNext into Change. While a state is being left, next_ holds the target and also marks the
 * change as under way.
 */
#include "client/base/core/statemachine/state_machine.h"

#include "client/base/core/statemachine/exceptions.h"

namespace Kestrow::SDK::StateMachine {

void StateMachine::Add(const States& statesToAdd) {
    for (const auto& state : statesToAdd) Add(state);
}

void StateMachine::Add(std::shared_ptr<IState> state) {
    if (std::find(states_.begin(), states_.end(), state) != states_.end()) throw DuplicatedStateException();
    states_.push_back(std::move(state));
}

void StateMachine::Change(IState* state, bool allowTransitionToSameState) {
    if (!state) throw engine::ArgumentNullException("state");
    const auto isState = [=](const auto& known) { return known.get() == state; };
    if (std::none_of(states_.begin(), states_.end(), isState)) throw StateNotFoundException("state");
    if (state == currentState_ && !allowTransitionToSameState) return;

    // If A is being left for B and its Exit asks for C, the inner call only puts C into next_ and
    // returns; the outer one then enters C, and B is never entered.
    const bool isBeingLeft = next_ != nullptr;
    next_ = state;
    if (isBeingLeft) return;
    if (currentState_) Leave(*currentState_);
    currentState_ = std::exchange(next_, nullptr);
    // Listening starts before Enter, so a state may complete while it is still being entered. The
    // current state may then be another one when Enter returns.
    currentState_->OnStateCompleted().AddListener<&StateMachine::ExecuteNext>(this);
    currentState_->Enter();
}

void StateMachine::Leave(IState& state) try {
    // Goes before Exit: a state that completes while it exits would otherwise replace the target
    // with its own TransitionState.
    state.OnStateCompleted().RemoveListener<&StateMachine::ExecuteNext>(this);
    state.Exit();
} catch (...) {
    // Left set, it would make each later Change believe that a state is still being left, and
    // return early.
    next_ = nullptr;
    throw;
}

void StateMachine::ExecuteNext() {
    if (!currentState_) throw MissingActiveStateException();
    IState* const next = currentState_->TransitionState();
    if (!next) throw engine::ArgumentNullException("TransitionState");
    // A state may name itself as the next and is then left and entered again.
    Change(next, true);
}

}  // namespace Kestrow::SDK::StateMachine

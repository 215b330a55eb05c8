/*
 * Gives misuses of both state machines their own exception types under one base, so that a caller
 * can catch one kind or the whole family; a null state is reported by the engine's
 * ArgumentNullException instead.
 */
#pragma once

#include <stdexcept>
#include <string>

namespace Kestrow::SDK::StateMachine {

/// Misuse of a state machine by the program.
class StateMachineException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// For the same object added twice; a second object of the same class is no duplicate.
class DuplicatedStateException : public StateMachineException {
public:
    DuplicatedStateException() : StateMachineException("The state you are trying to add it's already added") {}
};

class MissingActiveStateException : public StateMachineException {
public:
    MissingActiveStateException() : StateMachineException("There is no active current state. Call Start first") {}
};

// Change throws it before it alters anything, so the current state stays.
class StateNotFoundException : public StateMachineException {
public:
    explicit StateNotFoundException(const std::string& stateName)
        : StateMachineException("State " + stateName + " not found. Add the state first with Push method") {}
};

}  // namespace Kestrow::SDK::StateMachine

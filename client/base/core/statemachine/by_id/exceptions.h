#pragma once

#include <stdexcept>
#include <string>

namespace KestrowLib::States {

/// Misuse of a state machine; the message is the id, or the state, that it is about.
class StateException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class StateNotFoundException final : public StateException {
public:
    using StateException::StateException;
};

/// Two states under one id.
class DuplicatedStateIdException final : public StateException {
public:
    using StateException::StateException;
};

/// One state under two ids.
class DuplicatedStateException final : public StateException {
public:
    using StateException::StateException;
};

/// A state without a machine wanted to go somewhere.
class InvalidStateMachine final : public StateException {
public:
    using StateException::StateException;
};

}  // namespace KestrowLib::States

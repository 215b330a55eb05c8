#pragma once

#include <stdexcept>
#include <string>

namespace engine {

/// Misuse of the engine by the program: a caller that goes on would work on nothing.
class EngineException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class ArgumentNullException : public EngineException {
public:
    explicit ArgumentNullException(const std::string& name) : EngineException(name) {}
};

/// Something was asked of an object that was never set or is destroyed.
class MissingReferenceException : public EngineException {
public:
    using EngineException::EngineException;
};

class InvalidCastException : public EngineException {
public:
    using EngineException::EngineException;
};

}  // namespace engine

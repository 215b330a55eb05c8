#pragma once

#include <exception>
#include <stdexcept>
#include <string>

namespace engine {

/// An exception that carries the one that caused it.
class CausedException : public std::runtime_error {
public:
    explicit CausedException(const std::string& message, std::exception_ptr cause = nullptr)
        : std::runtime_error(message), cause_(std::move(cause)) {}

    const std::exception_ptr& Cause() const { return cause_; }

private:
    std::exception_ptr cause_;
};

/// "TypeName: message ---> CauseName: its message"; empty for no exception.
std::string ExceptionText(const std::exception_ptr& error);

}  // namespace engine

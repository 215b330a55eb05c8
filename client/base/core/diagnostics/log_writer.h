#pragma once

#include <concepts>
#include <exception>
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/data/value.h"
#include "engine/types/type.h"

namespace Kestrow::SDK::Diagnostics {

/// How many of the calls that led to a line it names. Each takes its time, and hundreds of lines are written before the
/// lobby is there: the nearest ones do for those that tell of no problem.
constexpr std::size_t CallsNamed(bool tellsOfProblem) { return tellsOfProblem ? 12 : 4; }

/// What the level calls of both loggers answer. Called with a format and its arguments it writes one line; when the
/// line is not wanted it does nothing and doesn't even look at the arguments:
///   CoreLogger::Ads().Info()("Requested {0} for {1}", advert, [&] { return DescribePlayer(); });
/// A function among the arguments is called only for a line that is written. A format that doesn't fit its arguments is
/// written as it stands; so is one with an argument that throws, and what it throws is logged as well.
class LogWriter {
public:
    template <class... Arguments>
    void operator()(std::string_view format, const Arguments&... arguments) const {
        if (!writes_) return;
        std::string message;
        try {
            message = Fill(format, {ToValue(arguments)...});
        } catch (...) {
            message = FailedToFill(format);
        }
        Write(message);
    }
    /// False when nothing would be written: for callers whose line is costly to put together.
    explicit operator bool() const { return writes_; }

protected:
    explicit LogWriter(bool writes) : writes_(writes) {}
    ~LogWriter() = default;

private:
    virtual void Write(const std::string& message) const = 0;
    static std::string Fill(std::string_view format, std::initializer_list<engine::Value> arguments);
    static std::string FailedToFill(std::string_view format);

    static engine::Value ToValue(const char* text) { return text ? text : ""; }
    static engine::Value ToValue(const std::exception_ptr& error);
    template <class T>
    static engine::Value ToValue(const T& argument) {
        if constexpr (std::invocable<const T&>) {
            return ToValue(argument());
        } else if constexpr (std::derived_from<T, std::exception>) {
            return argument.what();
        } else if constexpr (requires { EnumNames(static_cast<T*>(nullptr)); }) {
            for (const auto& value : EnumNames(static_cast<T*>(nullptr)))
                if (value.number == std::int64_t(argument)) return value.name;
            return std::int64_t(argument);
        } else if constexpr (std::is_enum_v<T>) {
            return std::int64_t(argument);
        } else if constexpr (std::constructible_from<engine::Value, const T&>) {
            return argument;
        } else {
            return argument.ToString();
        }
    }

    bool writes_;
};

}  // namespace Kestrow::SDK::Diagnostics

/*
 * Turns a category's message into a console line. The LogFunc that a category hands out calls back
 * into Category::Format for the text, then sends it to the engine under a kind chosen by level. A
 * Fatal line goes out twice, the second time as a LoggedException that carries the error.
 */
#include "client/base/core/diagnostics/logger.h"

#include "client/base/core/diagnostics/logged_exception.h"
#include "engine/console/call_stack.h"
#include "engine/console/console.h"
#include "engine/types/type_of.h"

namespace Kestrow::SDK::Diagnostics {

// In the order of the enum, since Format uses a level's number as its index here.
std::vector<engine::EnumValue> EnumNames(LogLevels*) {
    return {{"Debug", 0}, {"Info", 1}, {"Warning", 2}, {"Error", 3}, {"Assert", 4}, {"Fatal", 5}};
}

ILogger::ILogger(const std::type_info& type) : name_(engine::ShortTypeName(type)) {}

void LogFunc::Write(const std::string& message) const {
    // Also indexed by level: Debug and Info share a kind, and so do Error and Fatal.
    static constexpr engine::LogKind kinds[] = {engine::LogKind::Log,     engine::LogKind::Log,
                                                engine::LogKind::Warning, engine::LogKind::Error,
                                                engine::LogKind::Assert,  engine::LogKind::Error};
    if (level_ == LogLevels::Assert) return;
    const std::string line = category_->Format(level_, message, __builtin_return_address(0));
    engine::Log(kinds[int(level_)], line, context_.Get());
    if (level_ == LogLevels::Fatal)
        engine::LogException(std::make_exception_ptr(LoggedException(line, error_)), context_.Get());
}

// The parameter has been moved from when tag_ is built, so tag_ reads the member, which must stay
// declared before it.
Category::Category(std::string name, ILogger& logger)
    : name_(std::move(name)), logger_(logger), tag_(logger.Name() + "." + name_) {
    logger.categories_.push_back(this);
}

std::string Category::Format(LogLevels level, const std::string& message, const void* caller) const {
    static const auto levels = EnumNames(static_cast<LogLevels*>(nullptr));
    std::string line = "[" + levels[std::size_t(level)].name + "] :" + tag_ + ": " + message;
    if (level != LogLevels::Fatal)
        line += " as " + engine::CurrentStackText(caller, CallsNamed(level >= LogLevels::Warning));
    return line;
}

}  // namespace Kestrow::SDK::Diagnostics

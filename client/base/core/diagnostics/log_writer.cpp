/*
 * Turns a format and its converted arguments into the text of a log line, falling back to the bare
 * format when that fails.
 */
#include "client/base/core/diagnostics/log_writer.h"

#include "client/base/core/diagnostics/logged_exception.h"
#include "engine/console/console.h"
#include "engine/culture/composite_format.h"
#include "engine/data/json.h"

namespace Kestrow::SDK::Diagnostics {

using engine::Value;

std::string LogWriter::Fill(std::string_view format, std::initializer_list<Value> arguments) {
    static const engine::Culture culture = engine::Culture::Invariant();
    // A copy, because elements of an initializer_list are const and tables and lists are replaced
    // by JSON text.
    std::vector<Value> readable(arguments);
    for (Value& value : readable)
        if (value.IsTable() || value.IsList()) value = engine::WriteJson(value).value_or("(not writable)");
    return engine::TryFormatText(culture, format, readable).value_or(std::string(format));
}

std::string LogWriter::FailedToFill(std::string_view format) {
    // Belongs inside a catch block: elsewhere current_exception() is null.
    engine::LogException(std::make_exception_ptr(LoggedException("Failed to format log", std::current_exception())));
    return std::string(format);
}

Value LogWriter::ToValue(const std::exception_ptr& error) { return engine::ExceptionText(error); }

}  // namespace Kestrow::SDK::Diagnostics

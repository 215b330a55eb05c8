#pragma once

#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/culture/culture.h"

namespace engine {

/// Fills the numbered places of a text: "{0}", "{1,6}" (at least six wide, -6 to the left), "{2,2:D2}" (a format of
/// Culture::Format); "{{" and "}}" stand for single braces. Throws FormatException when the text can't be read so or
/// asks for an argument that isn't there.
std::string FormatText(const Culture& culture, std::string_view format, std::span<const Value> arguments);

/// The same, but answers nothing instead of throwing.
std::optional<std::string> TryFormatText(const Culture& culture, std::string_view format,
                                         std::span<const Value> arguments);

inline std::string FormatText(const Culture& culture, std::string_view format, std::initializer_list<Value> arguments) {
    return FormatText(culture, format, std::span(arguments.begin(), arguments.size()));
}
inline std::optional<std::string> TryFormatText(const Culture& culture, std::string_view format,
                                                std::initializer_list<Value> arguments) {
    return TryFormatText(culture, format, std::span(arguments.begin(), arguments.size()));
}

}  // namespace engine

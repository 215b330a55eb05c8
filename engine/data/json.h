#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/data/value.h"

namespace engine {

enum class JsonNumbers {
    Exact,    ///< a whole number becomes a 64-bit integer, digit for digit
    Doubles,  ///< every number becomes a 64-bit float
};

struct JsonError {
    std::string message;
    int line = 0;
};

/// Nothing when the text is not one JSON value, or nested deeper than 200 levels. What is no character in it, a wrong
/// byte or half an emoji, becomes a replacement character.
std::optional<Value> ParseJson(std::string_view text, JsonNumbers numbers = JsonNumbers::Exact,
                               JsonError* error = nullptr);
/// Nothing when the text isn't one JSON object. ParseJsonTable(text).value_or(Table()) takes that for an empty one.
std::optional<Table> ParseJsonTable(std::string_view text);

/// Nothing when the value holds what JSON can't: a colour, an object, an infinite number.
std::optional<std::string> WriteJson(const Value& value, bool indented = false);

/// Appends the text in quotes, escaped as JSON wants it; invalid UTF-8 becomes replacement characters.
void AppendJsonText(std::string& out, std::string_view text);

}  // namespace engine

#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/data/json.h"

/// JSON as the backend and the stored settings speak it: every number that is read becomes a 64-bit float; integers are
/// written digit for digit.
namespace Kestrow::SDK::Extensions::JSONExtensions {

/// Of a table or a list; nothing when it holds what JSON can't.
inline std::optional<std::string> ToJSONString(const engine::Value& value) { return engine::WriteJson(value); }

/// Nothing for a text that isn't a JSON object. Takes the bytes of an answer just as well.
std::optional<engine::Table> FromJSONString(std::string_view text);
/// Nothing for a text that isn't a JSON array.
std::optional<engine::ValueList> ArrayFromJSONString(std::string_view text);

}  // namespace Kestrow::SDK::Extensions::JSONExtensions

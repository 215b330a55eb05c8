#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

/// Numbers as data writes them, the same on every device: '.' is the decimal point, and reading a written number gives
/// exactly the same number back.
std::string ToText(std::int64_t number);
std::string ToText(double number);
std::string ToText(float number);

/// White space around the number, a sign, groups of three digits ("1,500") and an exponent are allowed. Nothing for
/// anything else, and for a number that doesn't fit.
std::optional<double> ParseDouble(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);
/// White space around the number and a sign are allowed.
std::optional<std::int64_t> ParseInt64(std::string_view text);

}  // namespace engine

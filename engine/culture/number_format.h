#pragma once

#include <string>
#include <string_view>

#include "engine/data/value.h"

namespace engine {

/// What a culture writes between the digits.
struct NumberSymbols {
    std::string decimalPoint = ".";
    std::string group = ",";
    std::string minus = "-";
    std::string percent = "%";
    std::string percentBefore, percentAfter = "%";  ///< around a percentage
    int firstGroup = 3;                             ///< digits in the group at the decimal point
    int otherGroups = 3;
};

/// The formats are those of Culture::Format. Throws FormatException.
std::string FormatNumber(const Value& number, std::string_view format, const NumberSymbols& symbols);

}  // namespace engine

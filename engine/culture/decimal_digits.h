#pragma once

#include <string>

#include "engine/data/value.h"

namespace engine {

/// A number as its decimal digits: exactly those that tell it from its neighbours, so that 1.005 is 1.005 and rounds
/// up.
struct DecimalDigits {
    bool negative = false;
    std::string digits;  ///< neither first nor last is 0; empty for the number 0
    int point = 0;       ///< how many digits stand before the decimal point; may lie outside of them

    static DecimalDigits Of(const Value& number);
    static DecimalDigits Of(std::int64_t number);
    static DecimalDigits Of(float number);
    static DecimalDigits Of(double number);

    bool IsZero() const { return digits.empty(); }
    /// To so many decimals, halves away from zero. What becomes 0 loses its sign.
    void Round(int decimals);

    /// The digit at a place: 0 is the one before the decimal point, 1 the tens, -1 the first decimal.
    char At(int place) const {
        const int index = point - 1 - place;
        return index >= 0 && index < int(digits.size()) ? digits[std::size_t(index)] : '0';
    }
    int Decimals() const { return std::max(0, int(digits.size()) - point); }

    /// "-12.5", or "1.5E+20" for what would need many zeros.
    std::string ToText(std::string_view minus = "-", std::string_view decimalPoint = ".") const;
};

}  // namespace engine

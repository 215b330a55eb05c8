/*
 * Splits a number into decimal digits and the position of its point, so that rounding and writing
 * need no binary arithmetic. 12.5 is "125" with point 2, and 0.05 is "5" with point -1. Numbers
 * other than 0 pass through Round once when made, which strips zeros at the end; ToText and At put
 * them back where a place has no digit.
 */
#include "engine/culture/decimal_digits.h"

#include <charconv>

namespace engine {
namespace {

constexpr int LongestPlainNumber = 15;
constexpr int MostLeadingZeros = 4;

template <class Number>
DecimalDigits OfFraction(Number number) {
    DecimalDigits made;
    if (number == 0) return made;
    char text[64];
    // Gives the fewest digits that read back as the same Number. The type matters: 0.1f gives "1",
    // but widened to double it would give 0.10000000149.
    const auto end = std::to_chars(text, text + sizeof text, std::abs(number), std::chars_format::scientific).ptr;
    const char* const exponent = std::find(text, end, 'e');
    for (const char* c = text; c != exponent; ++c) {
        if (*c != '.') made.digits += *c;
    }
    // std::from_chars refuses a plus but needs the minus.
    const char* const first = exponent + (exponent[1] == '+' ? 2 : 1);
    std::from_chars(first, end, made.point);
    // The scientific form has one digit before its point: 1.25e+02 is "125" with point 3.
    ++made.point;
    made.negative = number < 0;
    made.Round(made.Decimals());
    return made;
}

DecimalDigits OfInteger(std::uint64_t size, bool negative) {
    DecimalDigits made;
    if (size == 0) return made;
    made.digits = std::to_string(size);
    made.point = int(made.digits.size());
    made.negative = negative;
    // Cuts no digit that counts, only zeros at the end: 1200 becomes "12" with point 4.
    made.Round(0);
    return made;
}

}  // namespace

DecimalDigits DecimalDigits::Of(std::int64_t number) {
    // Negated as unsigned, since the smallest int64 has no positive counterpart.
    return OfInteger(number < 0 ? -std::uint64_t(number) : std::uint64_t(number), number < 0);
}
DecimalDigits DecimalDigits::Of(float number) { return OfFraction(number); }
DecimalDigits DecimalDigits::Of(double number) { return OfFraction(number); }

DecimalDigits DecimalDigits::Of(const Value& number) {
    if (const auto* single = number.If<float>()) return Of(*single);
    if (const auto* whole = number.If<std::uint64_t>()) return OfInteger(*whole, false);
    if (number.IsInteger()) return Of(number.ToInt64());
    return Of(number.ToDouble());
}

void DecimalDigits::Round(int decimals) {
    const int kept = point + decimals;
    if (kept < int(digits.size())) {
        // Below 0 even the first digit lies beyond the deciding place, so 0.004 to one decimal is
        // 0. 1.005 to two decimals keeps "100", sees the 5 and becomes 1.01.
        const bool up = kept >= 0 && digits[std::size_t(kept)] >= '5';
        digits.resize(std::size_t(std::max(kept, 0)));
        if (up) {
            while (!digits.empty() && digits.back() == '9') digits.pop_back();
            // All nines: 9.96 to one decimal leaves "99", which turns into "1" with the point one
            // further, 10.
            if (digits.empty()) {
                digits = "1";
                ++point;
            } else {
                ++digits.back();
            }
        }
    }
    digits.erase(digits.find_last_not_of('0') + 1);
    if (digits.empty()) *this = {};
}

std::string DecimalDigits::ToText(std::string_view minus, std::string_view decimalPoint) const {
    if (IsZero()) return "0";
    std::string out(negative ? minus : std::string_view());
    // 1E+15 has point 16 and gets an exponent; 0.00001 has point -4 and is still written out.
    if (point > LongestPlainNumber || point < -MostLeadingZeros) {
        out += digits[0];
        if (digits.size() > 1) out.append(decimalPoint).append(digits, 1);
        const std::string exponent = std::to_string(std::abs(point - 1));
        return out + (point > 0 ? "E+" : "E-") + (exponent.size() < 2 ? "0" : "") + exponent;
    }
    for (int place = std::max(point, 1) - 1; place >= 0; --place) out += At(place);
    if (Decimals() > 0) out += decimalPoint;
    for (int place = -1; place >= -Decimals(); --place) out += At(place);
    return out;
}

}  // namespace engine

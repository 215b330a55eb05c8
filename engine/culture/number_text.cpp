/*
 * Converts integers and binary fractions to text and back without looking at the device's locale.
 * Fractions are written through DecimalDigits. Reading a fraction first checks its characters,
 * then takes out the grouping commas if there are some, and hands the rest to the Parse that
 * integers use directly. Failure at each stage is an empty optional.
 */
#include "engine/culture/number_text.h"

#include <charconv>

#include "engine/culture/decimal_digits.h"
#include "engine/culture/unicode.h"

namespace engine {
namespace {

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

/// Without the commas between groups of three digits, or nothing when one stands anywhere else.
std::optional<std::string> WithoutGroups(std::string_view text) {
    // Groups exist before the point or exponent only. A comma further on stays in the text, and
    // from_chars then stops at it, so "1.5,000" is refused.
    const std::string_view whole = text.substr(0, text.find_first_of(".eE"));
    std::string out;
    for (std::size_t i = 0; i < whole.size(); ++i) {
        if (whole[i] != ',') {
            out += whole[i];
            continue;
        }
        // A comma must have the next comma or the end exactly four places on: in "1,500" that is 5
        // - 1 = 4, in "1,50" it is 3.
        const std::size_t next = std::min(whole.find(',', i + 1), whole.size());
        if (i == 0 || !IsDigit(whole[i - 1]) || next - i != 4) return {};
    }
    return out.append(text.substr(whole.size()));
}

template <class Number>
std::optional<Number> Parse(std::string_view text) {
    text = Trim(text);
    const bool plus = text.starts_with('+');
    // from_chars takes a minus but no plus, so the plus is removed here, and "+-5" has to be
    // refused by hand.
    if (plus) text.remove_prefix(1);
    if (plus && text.starts_with('-')) return {};
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // Everything must have been read: "12x" stops early, an empty text or a number out of range
    // sets the error.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

template <class Number>
std::optional<Number> ParseFraction(std::string_view text) {
    // from_chars would read "inf" and "nan" as well.
    if (text.find_first_not_of("0123456789+-.,eE \t\r\n\v\f") != text.npos) return {};
    if (text.find(',') == text.npos) return Parse<Number>(text);
    const auto plain = WithoutGroups(Trim(text));
    return plain ? Parse<Number>(*plain) : std::nullopt;
}

template <class Number>
std::string FractionToText(Number number) {
    if (std::isnan(number)) return "NaN";
    if (std::isinf(number)) return number > 0 ? "Infinity" : "-Infinity";
    return DecimalDigits::Of(number).ToText();
}

}  // namespace

std::string ToText(std::int64_t number) { return std::to_string(number); }
std::string ToText(double number) { return FractionToText(number); }
std::string ToText(float number) { return FractionToText(number); }

std::optional<double> ParseDouble(std::string_view text) { return ParseFraction<double>(text); }
std::optional<float> ParseFloat(std::string_view text) { return ParseFraction<float>(text); }
std::optional<std::int64_t> ParseInt64(std::string_view text) { return Parse<std::int64_t>(text); }

}  // namespace engine

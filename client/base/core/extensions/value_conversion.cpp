#include "client/base/core/extensions/value_conversion.h"

#include <cmath>
#include <limits>

#include "engine/culture/number_text.h"
#include "engine/culture/unicode.h"

namespace Kestrow::SDK::Extensions {
namespace {

using engine::Value;

std::string Describe(const Value& value) {
    switch (value.GetKind()) {
        case Value::Kind::Nothing:
            return "Nothing";
        case Value::Kind::Text:
            return "The text '" + *value.If<std::string>() + "'";
        case Value::Kind::Color:
            return "A colour";
        case Value::Kind::List:
            return "A list";
        case Value::Kind::Table:
            return "A table";
        case Value::Kind::Object:
            return "An object";
        default:
            return "The value " + ConvertToText(value);
    }
}

/// The number that a number, a text or a truth stands for.
template <class T, auto Parse>
T ConvertToFraction(const Value& value) {
    if (const float* narrow = value.If<float>()) return T(*narrow);
    if (value.IsNumber()) {
        const double wide = value.ToDouble();
        if (!std::isinf(wide) && std::abs(wide) > double(std::numeric_limits<T>::max()))
            ThrowInvalidCast(value, "a number of this width");
        return T(wide);
    }
    if (const bool* flag = value.If<bool>()) return T(*flag);
    if (const auto* text = value.If<std::string>())
        if (const auto number = Parse(*text)) return *number;
    ThrowInvalidCast(value, "a number");
}

}  // namespace

void ThrowInvalidCast(const Value& value, std::string_view target) {
    throw engine::InvalidCastException(Describe(value) + " is not " + std::string(target));
}

bool ConvertToBool(const Value& value) {
    if (const bool* flag = value.If<bool>()) return *flag;
    if (value.IsNumber()) return value.ToDouble() != 0;
    if (const auto* text = value.If<std::string>()) {
        const std::string word = engine::FoldCase(engine::Trim(*text));
        if (word == "true") return true;
        if (word == "false") return false;
    }
    ThrowInvalidCast(value, "true or false");
}

std::int64_t ConvertToInteger(const Value& value, std::int64_t least, std::int64_t most) {
    std::optional<std::int64_t> number;
    if (const auto* text = value.If<std::string>()) {
        number = engine::ParseInt64(*text);
    } else if (const bool* flag = value.If<bool>()) {
        number = *flag;
    } else if (const auto* large = value.If<std::uint64_t>(); large && *large > std::uint64_t(INT64_MAX)) {
        number = {};
    } else if (value.IsInteger()) {
        number = value.ToInt64();
    } else if (value.IsNumber()) {
        const double rounded = std::nearbyint(value.ToDouble());
        if (rounded >= -0x1p63 && rounded < 0x1p63) number = std::int64_t(rounded);
    }
    if (!number || *number < least || *number > most)
        ThrowInvalidCast(value, "an integer from " + engine::ToText(least) + " to " + engine::ToText(most));
    return *number;
}

double ConvertToDouble(const Value& value) { return ConvertToFraction<double, engine::ParseDouble>(value); }
float ConvertToFloat(const Value& value) { return ConvertToFraction<float, engine::ParseFloat>(value); }

std::string ConvertToText(const Value& value) {
    if (const auto* text = value.If<std::string>()) return *text;
    if (const bool* flag = value.If<bool>()) return *flag ? "True" : "False";
    if (const float* number = value.If<float>()) return engine::ToText(*number);
    if (const double* number = value.If<double>()) return engine::ToText(*number);
    if (const auto* number = value.If<std::uint64_t>()) return std::to_string(*number);
    if (value.IsInteger()) return engine::ToText(value.ToInt64());
    ThrowInvalidCast(value, "a text");
}

}  // namespace Kestrow::SDK::Extensions

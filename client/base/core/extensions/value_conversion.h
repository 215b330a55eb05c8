#pragma once

#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>

#include "engine/base/errors.h"
#include "engine/data/value.h"

/// Turns dynamic values into the types that a program works with. Numbers turn into one another as long as they fit
/// (halves round to the even neighbour), texts into the number or truth that they spell, true into 1. Written the same
/// on every device, whatever its language. Anything else throws an engine::InvalidCastException that says why.
namespace Kestrow::SDK::Extensions {

bool ConvertToBool(const engine::Value& value);
std::int64_t ConvertToInteger(const engine::Value& value, std::int64_t least, std::int64_t most);
double ConvertToDouble(const engine::Value& value);
float ConvertToFloat(const engine::Value& value);
std::string ConvertToText(const engine::Value& value);
[[noreturn]] void ThrowInvalidCast(const engine::Value& value, std::string_view target);

template <class T>
T ConvertValue(const engine::Value& value) {
    if constexpr (std::same_as<T, bool>) {
        return ConvertToBool(value);
    } else if constexpr (std::integral<T>) {
        static_assert(!std::same_as<T, std::uint64_t>, "data has signed 64-bit integers");
        return T(ConvertToInteger(value, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    } else if constexpr (std::same_as<T, float>) {
        return ConvertToFloat(value);
    } else if constexpr (std::same_as<T, double>) {
        return ConvertToDouble(value);
    } else if constexpr (std::same_as<T, std::string>) {
        return ConvertToText(value);
    } else if constexpr (requires { requires std::same_as<T, std::optional<typename T::value_type>>; }) {
        return ConvertValue<typename T::value_type>(value);
    } else {
        if (const T* same = value.If<T>()) return *same;
        ThrowInvalidCast(value, std::same_as<T, engine::Table> ? "a table" : "a list");
    }
}

}  // namespace Kestrow::SDK::Extensions

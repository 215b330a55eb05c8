#pragma once

#include <map>
#include <string>
#include <string_view>
#include <type_traits>

#include "client/base/core/extensions/value_conversion.h"

/// Typed reads out of tables that came from outside. A read never throws: what is missing, or doesn't make sense as the
/// wanted type, gives the caller's default; the latter is logged.
///   const int level = HashtableExtensions::Get(player, "level", 1);
///   const auto name = HashtableExtensions::Get(answer, "user.name", "Guest");
namespace Kestrow::SDK::Extensions::HashtableExtensions {

/// The value under the whole key, or else inside the tables that the pieces of a dotted key name. `key` is left with
/// the piece that was looked up last.
const engine::Value* FindPath(const engine::Table& h, std::string_view& key);
void LogFailedRead(std::string_view key, const std::exception& error);

/// What can be empty: such an entry that holds nothing reads as empty, not as the default.
template <class T>
concept CanBeEmpty =
    std::same_as<T, std::string> || std::same_as<T, engine::Table> || std::same_as<T, engine::ValueList>;

/// Converts as ConvertValue does.
template <class T>
requires(!std::same_as<T, engine::Value>) T Get(const engine::Table& h, std::string_view key, T defaultValue) {
    const engine::Value* value = FindPath(h, key);
    if (!value) return defaultValue;
    if (value->IsNothing()) return CanBeEmpty<T> ? T() : defaultValue;
    try {
        return ConvertValue<T>(*value);
    } catch (const std::exception& error) {
        LogFailedRead(key, error);
        return defaultValue;
    }
}
inline std::string Get(const engine::Table& h, std::string_view key, const char* defaultValue) {
    return Get<std::string>(h, key, defaultValue);
}
/// The value as it stands under exactly this key.
inline engine::Value Get(const engine::Table& h, std::string_view key, engine::Value defaultValue) {
    const engine::Value* value = h.Find(key);
    return value ? *value : defaultValue;
}
inline engine::Table GetHash(const engine::Table& h, std::string_view key, engine::Table defaultValue = {}) {
    return Get(h, key, std::move(defaultValue));
}

/// Only a value of exactly this type counts: no conversion, no dotted keys, no log line. What can be empty is so when
/// there is nothing.
template <class T>
bool TryGet(const engine::Table& h, std::string_view key, T& result) {
    const engine::Value* value = h.Find(key);
    if (CanBeEmpty<T> && (!value || value->IsNothing())) {
        result = T();
        return true;
    }
    const T* held = value ? value->If<T>() : nullptr;
    if (held) result = *held;
    return held;
}
template <class T>
T GetOrDefault(const engine::Table& h, std::string_view key, T defaultValue = {}) {
    TryGet(h, key, defaultValue);
    return defaultValue;
}

/// For request parameters, which are texts. Throws an engine::InvalidCastException when a value is something else.
std::map<std::string, std::string> ToDictionary(const engine::Table& h);

}  // namespace Kestrow::SDK::Extensions::HashtableExtensions

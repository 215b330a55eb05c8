#pragma once

#include "client/base/core/extensions/hashtable_extensions.h"

/// Reads from any map with texts as keys as HashtableExtensions::Get does from a table: Get(parameters, "time", -1).
/// What doesn't make sense as the wanted type is logged as an error.
namespace Kestrow::SDK::Extensions::DictionaryExtensions {

using HashtableExtensions::Get;
void LogFailedRead(std::string_view key, const std::exception& error);

template <class Dictionary, class T>
T Get(const Dictionary& dict, std::string_view key, T defaultValue) {
    const auto found = dict.find(std::string(key));
    if (found == dict.end()) {
        const auto outer = dict.find(std::string(key.substr(0, key.find('.'))));
        if (outer == dict.end()) return defaultValue;
        return Get(engine::Table{{outer->first, outer->second}}, key, std::move(defaultValue));
    }
    const engine::Value value = found->second;
    if (value.IsNothing()) return HashtableExtensions::CanBeEmpty<T> ? T() : defaultValue;
    try {
        return ConvertValue<T>(value);
    } catch (const std::exception& error) {
        LogFailedRead(key, error);
        return defaultValue;
    }
}

}  // namespace Kestrow::SDK::Extensions::DictionaryExtensions

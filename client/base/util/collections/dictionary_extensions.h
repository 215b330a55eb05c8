#pragma once

#include "client/base/core/extensions/hashtable_extensions.h"

namespace Kestrow::SDK::Extensions::DictionaryExtensions {

/// Reads from any map with texts as keys as HashtableExtensions::Get does from a table: Get(parameters, "time", -1).
template <class Dictionary, class T>
T Get(const Dictionary& dict, std::string_view key, T defaultValue) {
    auto found = dict.find(std::string(key));
    if (found == dict.end()) found = dict.find(std::string(key.substr(0, key.find('.'))));
    if (found == dict.end()) return defaultValue;
    return HashtableExtensions::Get(engine::Table{{found->first, found->second}}, key, std::move(defaultValue));
}

}  // namespace Kestrow::SDK::Extensions::DictionaryExtensions

#pragma once

#include <utility>

namespace Kestrow::SDK::Containers {

/// The value under the key, or `def`; the map stays as it is.
template <class Map>
typename Map::mapped_type GetOrDefault(const Map& dict, const typename Map::key_type& key,
                                       typename Map::mapped_type def = {}) {
    const auto found = dict.find(key);
    return found == dict.end() ? std::move(def) : found->second;
}

/// The value under the key, added when there is none. In a map of owning pointers that is a new object.
template <class Map>
typename Map::mapped_type& GetOrCreate(Map& dict, const typename Map::key_type& key) {
    const auto [entry, isNew] = dict.try_emplace(key);
    if constexpr (requires { typename Map::mapped_type::element_type; })
        if (isNew) entry->second.reset(new typename Map::mapped_type::element_type());
    return entry->second;
}

}  // namespace Kestrow::SDK::Containers

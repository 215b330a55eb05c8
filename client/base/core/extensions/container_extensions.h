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

}  // namespace Kestrow::SDK::Containers

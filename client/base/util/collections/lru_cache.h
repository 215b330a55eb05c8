#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <list>
#include <string>
#include <unordered_map>

namespace Kestrow::SDK::Containers {

/// How a cache is bounded: by the number of its items, or with SizeConstraint by their sizes together, which the items
/// tell with GetSize().
struct LRUCacheFeatureFlag {};
struct SizeConstraint : LRUCacheFeatureFlag {};

/// Keeps items by name and drops the one that was used least recently when there are too many.
template <class T, std::derived_from<LRUCacheFeatureFlag> Flag = LRUCacheFeatureFlag>
class LRUCache {
public:
    /// Gets each item that the cache drops, but not those that are replaced or cleared.
    using RemoveCallback = std::function<void(T&)>;

    explicit LRUCache(std::int64_t maxCacheSize, RemoveCallback onRemove = {})
        : maxCacheSize_(maxCacheSize), onRemove_(std::move(onRemove)) {}

    void AddToCache(const std::string& key, T item) {
        if (T* present = GetFromCache(key)) {
            *present = std::move(item);
        } else {
            items_.emplace_front(key, std::move(item));
            places_[key] = items_.begin();
        }
        CleanupCache();
    }

    /// The item, now the most recent one; none when it isn't there. Valid until the next change.
    T* GetFromCache(const std::string& key) {
        const auto place = places_.find(key);
        if (place == places_.end()) return nullptr;
        items_.splice(items_.begin(), items_, place->second);
        return &place->second->second;
    }

    void RemoveFromCache(const std::string& key) {
        if (!places_.contains(key)) return;
        Drop(key);
        CleanupCache();
    }
    void Clear() {
        places_.clear();
        items_.clear();
    }

    std::size_t Count() const { return items_.size(); }
    std::int64_t MaxCacheSize() const { return maxCacheSize_; }

private:
    using Items = std::list<std::pair<std::string, T>>;  // the most recent first
    static constexpr bool UsesSize = std::derived_from<Flag, SizeConstraint>;

    void CleanupCache() {
        while (!items_.empty() && IsTooLarge()) Drop(std::string(items_.back().first));
    }

    bool IsTooLarge() const {
        if constexpr (UsesSize) {
            std::int64_t total = 0;
            for (const auto& [key, item] : items_) total += item.GetSize();
            return total >= maxCacheSize_;
        } else {
            return std::int64_t(items_.size()) > maxCacheSize_;
        }
    }

    void Drop(const std::string& key) {
        const auto place = places_.find(key);
        Items dropped;
        dropped.splice(dropped.begin(), items_, place->second);
        places_.erase(place);
        if (onRemove_) onRemove_(dropped.front().second);
    }

    Items items_;
    std::unordered_map<std::string, typename Items::iterator> places_;
    std::int64_t maxCacheSize_;
    RemoveCallback onRemove_;
};

}  // namespace Kestrow::SDK::Containers

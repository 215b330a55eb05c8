#pragma once

#include <algorithm>
#include <mutex>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "client/base/util/collections/weak_references.h"
#include "engine/base/ref.h"

namespace Kestrow::SDK::Containers {

/// Objects that others own, in order of addition. Those that died keep their place until a search comes by, or
/// Cleanup; walks pass over them. Any thread may call it.
template <class T>
class WeakList {
public:
    /// Once only.
    void Add(T* item) {
        const std::lock_guard guard(lock_);
        if (std::find(entries_.begin(), entries_.end(), item) == entries_.end())
            WeakReferenceExtensions::Add(entries_, item);
    }
    /// Also a second time. Throws a std::out_of_range beyond the end.
    void Insert(int index, T* item) {
        if (!item) return;
        const std::lock_guard guard(lock_);
        if (index < 0 || index > int(entries_.size()))
            throw std::out_of_range("The list has no place " + std::to_string(index));
        entries_.insert(entries_.begin() + index, item);
    }
    void Remove(T* item) {
        const std::lock_guard guard(lock_);
        std::erase_if(entries_, [item](const auto& entry) { return !entry || entry == item; });
    }
    void RemoveAt(int index) {
        const std::lock_guard guard(lock_);
        if (Has(index)) entries_.erase(entries_.begin() + index);
    }
    void Clear() {
        const std::lock_guard guard(lock_);
        entries_.clear();
    }

    bool Contains(const T* item) { return IndexOf(item) >= 0; }
    /// -1 when it isn't there. The dead ones before it are dropped first.
    int IndexOf(const T* item) {
        const std::lock_guard guard(lock_);
        for (int i = 0; item && SkipDead(i); ++i)
            if (entries_[std::size_t(i)] == item) return i;
        return -1;
    }

    /// None for a dead one, and beyond the list.
    T* operator[](int index) const {
        const std::lock_guard guard(lock_);
        return Has(index) ? entries_[std::size_t(index)].Get() : nullptr;
    }
    void Set(int index, T* item) {
        const std::lock_guard guard(lock_);
        if (Has(index)) entries_[std::size_t(index)] = item;
    }
    /// With the dead ones.
    int Count() const {
        const std::lock_guard guard(lock_);
        return int(entries_.size());
    }
    void Cleanup() { Remove(nullptr); }

    /// The living ones without gaps, as far as there is room from that index on.
    void CopyTo(std::span<T*> array, int arrayIndex = 0) {
        const std::lock_guard guard(lock_);
        for (int i = 0; std::size_t(arrayIndex + i) < array.size() && SkipDead(i); ++i)
            array[std::size_t(arrayIndex + i)] = entries_[std::size_t(i)].Get();
    }

    /// The function may change the list; what it adds is not visited.
    template <class Function>
    void ForEach(Function function) const {
        for (const auto& entry : Entries())
            if (T* item = entry.Get()) function(*item);
    }

private:
    std::vector<engine::Ref<T>> Entries() const {
        const std::lock_guard guard(lock_);
        return entries_;
    }

    // Whoever calls these holds the lock.

    bool Has(int index) const { return index >= 0 && index < int(entries_.size()); }
    /// Whether a living one stands there, once the dead ones are out of the way.
    bool SkipDead(int index) {
        while (Has(index) && !entries_[std::size_t(index)]) entries_.erase(entries_.begin() + index);
        return Has(index);
    }

    mutable std::mutex lock_;
    std::vector<engine::Ref<T>> entries_;
};

}  // namespace Kestrow::SDK::Containers

#pragma once

#include <algorithm>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "client/base/util/collections/weak_references.h"
#include "engine/base/ref.h"

namespace Kestrow::SDK::Containers {

/// Objects that others own, in order of addition. Those that died keep their place until a search comes by, or
/// Cleanup; walks pass over them.
template <class T>
class WeakList {
public:
    /// Once only.
    void Add(T* item) {
        if (std::find(entries_.begin(), entries_.end(), item) == entries_.end())
            WeakReferenceExtensions::Add(entries_, item);
    }
    /// Also a second time. Throws a std::out_of_range beyond the end.
    void Insert(int index, T* item) {
        if (!item) return;
        if (index < 0 || index > Count()) throw std::out_of_range("The list has no place " + std::to_string(index));
        entries_.insert(entries_.begin() + index, item);
    }
    void Remove(T* item) {
        std::erase_if(entries_, [item](const auto& entry) { return !entry || entry == item; });
    }
    void RemoveAt(int index) {
        if (Has(index)) entries_.erase(entries_.begin() + index);
    }
    void Clear() { entries_.clear(); }

    bool Contains(const T* item) { return IndexOf(item) >= 0; }
    /// -1 when it isn't there. The dead ones before it are dropped first.
    int IndexOf(const T* item) {
        for (int i = 0; item && SkipDead(i); ++i)
            if (entries_[std::size_t(i)] == item) return i;
        return -1;
    }

    /// None for a dead one, and beyond the list.
    T* operator[](int index) const { return Has(index) ? entries_[std::size_t(index)].Get() : nullptr; }
    void Set(int index, T* item) {
        if (Has(index)) entries_[std::size_t(index)] = item;
    }
    /// With the dead ones.
    int Count() const { return int(entries_.size()); }
    void Cleanup() { Remove(nullptr); }

    /// The living ones without gaps, as far as there is room from that index on.
    void CopyTo(std::span<T*> array, int arrayIndex = 0) {
        for (int i = 0; std::size_t(arrayIndex + i) < array.size() && SkipDead(i); ++i)
            array[std::size_t(arrayIndex + i)] = (*this)[i];
    }

    /// The function may change the list; what it adds is not visited.
    template <class Function>
    void ForEach(Function function) const {
        const auto entries = entries_;
        for (const auto& entry : entries)
            if (T* item = entry.Get()) function(*item);
    }

private:
    bool Has(int index) const { return index >= 0 && index < Count(); }
    /// Whether a living one stands there, once the dead ones are out of the way.
    bool SkipDead(int index) {
        while (Has(index) && !(*this)[index]) RemoveAt(index);
        return Has(index);
    }

    std::vector<engine::Ref<T>> entries_;
};

}  // namespace Kestrow::SDK::Containers

#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/ref.h"

namespace Kestrow::SDK::Containers {

/// Objects that others own, each once, in order of addition. Those that died are passed over.
template <class T>
class WeakList {
public:
    void Add(T* item) {
        if (item && !Contains(item)) entries_.push_back(item);
    }
    void Remove(T* item) {
        std::erase_if(entries_, [item](const auto& entry) { return !entry || entry == item; });
    }
    bool Contains(const T* item) const {
        return item && std::find(entries_.begin(), entries_.end(), item) != entries_.end();
    }
    void Clear() { entries_.clear(); }

    /// The dead ones count until Cleanup.
    std::size_t Count() const { return entries_.size(); }
    void Cleanup() {
        std::erase_if(entries_, [](const auto& entry) { return !entry; });
    }

    /// The function may change the list; what it adds is not visited.
    template <class Function>
    void ForEach(Function function) const {
        const auto entries = entries_;
        for (const auto& entry : entries)
            if (T* item = entry.Get()) function(*item);
    }

private:
    std::vector<engine::Ref<T>> entries_;
};

}  // namespace Kestrow::SDK::Containers

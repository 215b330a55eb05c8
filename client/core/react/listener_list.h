#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <memory>
#include <vector>

#include "engine/base/delegate.h"

namespace Kestrow::SDK::React {

/// Names one subscription; never used twice in one run.
inline std::uint64_t NextSubscriptionNumber() {
    static std::uint64_t last = 0;
    return ++last;
}

/// The listeners of an event or a property. A walk calls each listener that was there at its start and still is when
/// its turn comes, once, the newest first. Meanwhile listeners may add, remove, walk again and even destroy the owner.
/// Listeners whose target died drop out by themselves.
template <class... Args>
class ListenerList {
public:
    using Listener = engine::Delegate<void(Args...)>;

    ListenerList() = default;
    /// Whoever listens to the original doesn't listen to the copy.
    ListenerList(const ListenerList&) {}
    ListenerList& operator=(const ListenerList&) { return *this; }
    ~ListenerList() { Clear(); }

    std::size_t Count() const {
        return entries_ ? std::count_if(entries_->begin(), entries_->end(), IsAlive) : std::size_t(0);
    }

    bool Contains(const Listener& listener) const { return entries_ && Find(listener) != entries_->end(); }

    std::uint64_t Add(Listener listener) {
        if (!entries_) entries_ = std::make_shared<Entries>();
        if (entries_->size() == entries_->capacity())
            std::erase_if(*entries_, [](const Entry& entry) { return !IsAlive(entry); });
        entries_->push_back({NextSubscriptionNumber(), std::move(listener)});
        return entries_->back().number;
    }

    /// It leaves the list after its next call.
    void MarkOnce(const Listener& listener) {
        if (Contains(listener)) Find(listener)->once = true;
    }

    bool Remove(const Listener& listener) { return Contains(listener) && (entries_->erase(Find(listener)), true); }
    bool Remove(std::uint64_t number) {
        return entries_ && std::erase_if(*entries_, [=](const Entry& entry) { return entry.number == number; }) > 0;
    }
    void Clear() {
        if (entries_) entries_->clear();
    }

    /// `call` gets each listener in turn.
    template <class Call>
    void ForEachNewestFirst(Call call) const {
        const std::shared_ptr<Entries> entries = entries_;
        if (!entries) return;
        std::uint64_t last = std::numeric_limits<std::uint64_t>::max();
        // Found anew for each step by its number, since any call may have moved it.
        while (Entry* next = NewestBefore(*entries, last)) {
            last = next->number;
            if (IsAlive(*next)) call(next->listener);
            std::erase_if(*entries,
                          [=](const Entry& entry) { return entry.number == last && (entry.once || !IsAlive(entry)); });
        }
    }

private:
    struct Entry {
        std::uint64_t number;
        Listener listener;
        bool once = false;
    };
    using Entries = std::vector<Entry>;  // the numbers grow from front to back

    static bool IsAlive(const Entry& entry) { return entry.listener.IsAlive(); }

    typename Entries::iterator Find(const Listener& listener) const {
        return std::find_if(entries_->begin(), entries_->end(),
                            [&](const Entry& entry) { return entry.listener == listener; });
    }

    static Entry* NewestBefore(Entries& entries, std::uint64_t number) {
        const auto end = std::partition_point(entries.begin(), entries.end(),
                                              [=](const Entry& entry) { return entry.number < number; });
        return end == entries.begin() ? nullptr : &*std::prev(end);
    }

    std::shared_ptr<Entries> entries_;  ///< made with the first listener; a walk holds on to it
};

}  // namespace Kestrow::SDK::React

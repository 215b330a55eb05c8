#pragma once

#include <algorithm>
#include <cstdint>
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

    bool Contains(const Listener& listener) const { return Find(listener) < Size(); }

    std::uint64_t Add(Listener listener) {
        if (!entries_) entries_ = std::make_shared<Entries>();
        if (entries_->size() == entries_->capacity())
            for (std::size_t i = entries_->size(); i-- > 0;)
                if (i < entries_->size() && !IsAlive((*entries_)[i])) RemoveAt(*entries_, i);
        entries_->push_back({NextSubscriptionNumber(), std::move(listener)});
        return entries_->back().number;
    }

    /// It leaves the list after its next call.
    void MarkOnce(const Listener& listener) {
        const std::size_t position = Find(listener);
        if (position < Size()) (*entries_)[position].once = true;
    }

    bool Remove(const Listener& listener) {
        const std::size_t position = Find(listener);
        return position < Size() && RemoveAt(*entries_, position);
    }
    bool Remove(std::uint64_t number) {
        const std::size_t position = entries_ ? CountBefore(*entries_, number, 0) : 0;
        return position < Size() && (*entries_)[position].number == number && RemoveAt(*entries_, position);
    }
    void Clear() {
        if (entries_) Entries().swap(*entries_);
    }

    /// `call` gets each listener in turn.
    template <class Call>
    void ForEachNewestFirst(Call call) const {
        const std::shared_ptr<Entries> entries = entries_;
        std::size_t next = entries ? entries->size() : 0;
        while (next-- > 0) {
            const std::uint64_t number = (*entries)[next].number;
            if (IsAlive((*entries)[next])) call((*entries)[next].listener);
            next = CountBefore(*entries, number, next);  // the call may have moved them all
            if (next == entries->size() || (*entries)[next].number != number) continue;
            if (IsAlive((*entries)[next]) && !(*entries)[next].once) continue;
            RemoveAt(*entries, next);
            next = CountBefore(*entries, number, next);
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

    std::size_t Size() const { return entries_ ? entries_->size() : 0; }

    /// Its position, or Size().
    std::size_t Find(const Listener& listener) const {
        std::size_t position = 0;
        while (position < Size() && !((*entries_)[position].listener == listener)) ++position;
        return position;
    }

    /// What the listener holds may end with it, and change this very list: so it ends last.
    static bool RemoveAt(Entries& entries, std::size_t position) {
        const Entry removed = std::move(entries[position]);
        entries.erase(entries.begin() + position);
        return true;
    }

    /// How many entries have a smaller number; `guess` is nearly always right.
    static std::size_t CountBefore(const Entries& entries, std::uint64_t number, std::size_t guess) {
        if (guess < entries.size() && entries[guess].number == number) return guess;
        return std::partition_point(entries.begin(), entries.end(),
                                    [=](const Entry& entry) { return entry.number < number; }) -
               entries.begin();
    }

    std::shared_ptr<Entries> entries_;  ///< made with the first listener; a walk holds on to it
};

extern template class ListenerList<>;

}  // namespace Kestrow::SDK::React

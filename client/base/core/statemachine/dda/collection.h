#pragma once

#include <algorithm>
#include <deque>

#include "client/base/core/statemachine/dda/game_event.h"

namespace Kestrow::SDK::DDA {

/// A shared list: a game event that is raised with each item that is added or removed. Clear, as for every game event,
/// drops the listeners and leaves the items. Changing a read-only collection throws a ReadOnlyException; only Set may.
template <class T>
class BaseCollection : public BaseGameEvent<T> {
public:
    template <class Kind>
    static void Describe(engine::ClassBuilder<Kind>& type) {
        BaseGameEvent<T>::Describe(type);
        type.Field("list", &BaseCollection::list_)
            .Field("isReadOnly", &BaseCollection::isReadOnly_)
            .Field("editorEvent", &BaseCollection::calls_);
    }

    /// Raised with the listeners, unless the event is a safe one.
    React::Event<const BaseCollection&> EditorEvent;

    void Add(const T& item) {
        RequireWritable();
        list_.push_back(item);
        this->Invoke(item);
    }
    /// False when there is an equal item.
    bool AddUnique(const T& item) {
        if (Contains(item)) return false;
        Add(item);
        return true;
    }
    /// The first equal item; false when there is none.
    bool Remove(const T& item) {
        RequireWritable();
        const auto found = std::find(list_.begin(), list_.end(), item);
        if (found == list_.end()) return false;
        const T removed = *found;  // `item` may be the one in the list
        list_.erase(found);
        this->Invoke(removed);
        return true;
    }

    // These tell nobody.
    void Insert(std::size_t index, const T& item) {
        RequireWritable();
        list_.insert(list_.begin() + std::ptrdiff_t(CheckedIndex(index, list_.size() + 1)), item);
    }
    void RemoveAt(std::size_t index) {
        RequireWritable();
        list_.erase(list_.begin() + std::ptrdiff_t(CheckedIndex(index, list_.size())));
    }
    void Set(std::size_t index, const T& item) { list_[CheckedIndex(index, list_.size())] = item; }

    bool Contains(const T& item) const { return std::find(list_.begin(), list_.end(), item) != list_.end(); }
    using BaseGameEvent<T>::Contains;
    const std::deque<T>& List() const { return list_; }
    bool IsReadOnly() const { return isReadOnly_; }

protected:
    void Loaded() override { AddCalls(EditorEvent, calls_); }
    void InvokeEvent(T item) override {
        BaseGameEvent<T>::InvokeEvent(item);
        if (!this->IsSafeInvoke()) EditorEvent.Invoke(*this);
    }

private:
    void RequireWritable() const {
        if (isReadOnly_) throw ReadOnlyException("Collection", this->Name());
    }
    static std::size_t CheckedIndex(std::size_t index, std::size_t end) {
        if (index >= end) throw std::out_of_range("The collection has no place " + std::to_string(index));
        return index;
    }

    std::deque<T> list_;  // whose items have an address also when they are bools
    bool isReadOnly_ = false;
    std::vector<engine::EventCall> calls_;
};

}  // namespace Kestrow::SDK::DDA

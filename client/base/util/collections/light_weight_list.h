#pragma once

#include <algorithm>
#include <stdexcept>
#include <string>
#include <vector>

namespace Kestrow::SDK::Containers {

/// For what comes and goes every frame: the list keeps its room, and taking from an empty one answers the default
/// value. An index that isn't there throws a std::out_of_range.
template <class T>
class LightWeightList {
public:
    static constexpr int INITIAL_SIZE = 64;

    int Count() const { return int(data_.size()); }
    T operator[](int index) const {
        CheckOutOfRange(index, Count());
        return data_[std::size_t(index)];
    }
    T First() const { return data_.empty() ? T() : data_.front(); }
    T Last() const { return data_.empty() ? T() : data_.back(); }

    void Add(T item) { Insert(std::move(item), Count()); }
    void AddStart(T item) { Insert(std::move(item), 0); }
    void Insert(T item, int index) {
        CheckOutOfRange(index, Count() + 1);
        if (data_.capacity() == 0) data_.reserve(INITIAL_SIZE);
        data_.insert(data_.begin() + index, std::move(item));
    }

    // Each answers what it took out.

    T RemoveAt(int index) {
        if (data_.empty()) return T();
        CheckOutOfRange(index, Count());
        T taken = std::move(data_[std::size_t(index)]);
        data_.erase(data_.begin() + index);
        return taken;
    }
    T RemoveEnd() { return RemoveAt(Count() - 1); }
    /// The first equal one.
    T Remove(const T& item) {
        const auto found = std::find(data_.begin(), data_.end(), item);
        return found == data_.end() ? T() : RemoveAt(int(found - data_.begin()));
    }

    void Clear() { data_.clear(); }

private:
    void CheckOutOfRange(int index, int end) const {
        if (index >= 0 && index < end) return;
        throw std::out_of_range(std::to_string(index) + " was not in range of [0.." + std::to_string(Count()) + ")");
    }

    std::vector<T> data_;
};

}  // namespace Kestrow::SDK::Containers

#pragma once

#include <algorithm>
#include <array>
#include <initializer_list>
#include <stdexcept>

namespace sandbox::rules {

/// A short list that lives inside its owner: thousands of movements are listed without an allocation for each.
template <class T, std::size_t Capacity>
class FixedList {
public:
    FixedList() = default;
    FixedList(std::initializer_list<T> items) {
        for (const T& item : items) Add(item);
    }

    void Add(const T& item) {
        if (size_ == Capacity) throw std::length_error("A fixed list is full");
        items_[size_++] = item;
    }

    const T* begin() const { return items_.data(); }
    const T* end() const { return begin() + size_; }
    std::size_t size() const { return size_; }
    bool empty() const { return size_ == 0; }
    bool Contains(const T& item) const { return std::find(begin(), end(), item) != end(); }

    friend bool operator==(const FixedList& a, const FixedList& b) {
        return std::equal(a.begin(), a.end(), b.begin(), b.end());
    }

private:
    std::array<T, Capacity> items_{};
    std::size_t size_ = 0;
};

}  // namespace sandbox::rules

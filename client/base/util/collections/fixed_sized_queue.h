#pragma once

#include <deque>

namespace KestrowLib {

/// Keeps the newest elements and drops the oldest beyond its size.
template <class T>
class FixedSizedQueue {
public:
    explicit FixedSizedQueue(std::size_t size) : size_(size) {}

    void Enqueue(T item) {
        queue_.push_back(std::move(item));
        Shrink();
    }
    void Clear() { queue_.clear(); }
    std::size_t Count() const { return queue_.size(); }

    std::size_t Size() const { return size_; }
    void SetSize(std::size_t size) {
        size_ = size;
        Shrink();
    }

    /// The oldest first.
    auto begin() const { return queue_.begin(); }
    auto end() const { return queue_.end(); }

private:
    void Shrink() {
        while (queue_.size() > size_) queue_.pop_front();
    }

    std::deque<T> queue_;
    std::size_t size_;
};

}  // namespace KestrowLib

#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace Kestrow::SDK::Caching {

/// Objects that are needed again and again for a moment: whoever borrows one gives it back by dropping it.
///   const auto children = ListPool<engine::Transform*>::Request();
///   children->push_back(…);
/// Any thread may borrow and give back.
template <class T>
class ObjectPool {
    struct Shelf {
        std::mutex lock;
        std::vector<std::unique_ptr<T>> waiting;
        int made = 0;
        std::function<void(T&)> onReturn;
    };
    struct GiveBack {
        void operator()(T* object) const {
            std::unique_ptr<T> returned(object);
            if (shelf->onReturn) shelf->onReturn(*returned);
            const std::lock_guard guard(shelf->lock);
            shelf->waiting.push_back(std::move(returned));
        }
        std::shared_ptr<Shelf> shelf;
    };

public:
    using Borrowed = std::unique_ptr<T, GiveBack>;

    /// Readies each object for its next user when it comes back.
    explicit ObjectPool(std::function<void(T&)> onReturn = {}) { shelf_->onReturn = std::move(onReturn); }

    /// The one that came back last, else a new one.
    Borrowed Request() {
        const std::lock_guard guard(shelf_->lock);
        if (shelf_->waiting.empty()) {
            ++shelf_->made;
            return Borrowed(new T(), GiveBack{shelf_});
        }
        T* object = shelf_->waiting.back().release();
        shelf_->waiting.pop_back();
        return Borrowed(object, GiveBack{shelf_});
    }

    /// How many it ever made.
    int Count() const {
        const std::lock_guard guard(shelf_->lock);
        return shelf_->made;
    }

private:
    std::shared_ptr<Shelf> shelf_ = std::make_shared<Shelf>();
};

/// Lists that keep their room from one user to the next.
template <class T>
class ListPool {
public:
    static typename ObjectPool<std::vector<T>>::Borrowed Request() {
        static ObjectPool<std::vector<T>> pool([](std::vector<T>& list) { list.clear(); });
        return pool.Request();
    }
};

}  // namespace Kestrow::SDK::Caching

#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>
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
        std::function<void(T&)> onReturn, onRequest;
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

    /// Each object is readied for its next user when it comes back, or when it is handed out.
    explicit ObjectPool(std::function<void(T&)> onReturn = {}, std::function<void(T&)> onRequest = {}) {
        shelf_->onReturn = std::move(onReturn);
        shelf_->onRequest = std::move(onRequest);
    }

    /// The one that came back last, else a new one.
    Borrowed Request() {
        Borrowed object = Take();
        if (shelf_->onRequest) shelf_->onRequest(*object);
        return object;
    }

    /// Drops what waits here.
    void Clear() {
        std::vector<std::unique_ptr<T>> dropped;  // goes after the lock
        const std::lock_guard guard(shelf_->lock);
        dropped.swap(shelf_->waiting);
    }

    /// How many it ever made.
    int Count() const {
        const std::lock_guard guard(shelf_->lock);
        return shelf_->made;
    }

private:
    Borrowed Take() {
        const std::lock_guard guard(shelf_->lock);
        if (shelf_->waiting.empty()) {
            ++shelf_->made;
            return Borrowed(new T(), GiveBack{shelf_});
        }
        T* object = shelf_->waiting.back().release();
        shelf_->waiting.pop_back();
        return Borrowed(object, GiveBack{shelf_});
    }

    std::shared_ptr<Shelf> shelf_ = std::make_shared<Shelf>();
};

/// One pool for the whole program, of what is empty whenever it is borrowed and keeps its room meanwhile.
template <class T>
class SharedPool {
public:
    static typename ObjectPool<T>::Borrowed Request() { return Pool().Request(); }
    static void Reset() { Pool().Clear(); }

private:
    static ObjectPool<T>& Pool() {
        static ObjectPool<T> pool([](T& object) { object.clear(); });
        return pool;
    }
};

template <class T>
using ListPool = SharedPool<std::vector<T>>;
/// For texts that are put together piece by piece.
using StringPool = SharedPool<std::string>;

/// Makes objects for whoever asks, and who then keeps them: nothing comes back, so nothing lies ready.
template <class T>
class ObjectCachePool {
public:
    explicit ObjectCachePool(std::function<std::unique_ptr<T>()> make = std::make_unique<T>) : make_(std::move(make)) {}
    std::unique_ptr<T> GetInstance() { return make_(); }

private:
    std::function<std::unique_ptr<T>()> make_;
};

}  // namespace Kestrow::SDK::Caching

#pragma once

#include <memory>
#include <utility>
#include <vector>

namespace engine {

/// Work that belongs to an object and is told when the object goes.
class Dependent {
public:
    virtual ~Dependent() = default;
    virtual void OwnerEnded() = 0;
};

/// Shares an object whose class is forgotten. Compiled once, while std::make_shared is compiled for each class.
std::shared_ptr<void> Share(void* object, void (*destroy)(void*));
template <class T>
std::shared_ptr<void> Share(T* object) {
    return Share(object, [](void* shared) { delete static_cast<T*>(shared); });
}

/// Base of everything that a callback or a Ref may outlive. Derive virtually, so that a class with several such
/// bases has one life. Main thread only.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {}
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked();

    /// Expires when this object dies, or earlier when it calls EndWatch().
    std::weak_ptr<const void> Watch() const { return GetLife(); }
    bool IsWatchable() const { return !ended_; }

    /// The coroutines of the object's methods are bound to it: they end when it does.
    void Bind(std::shared_ptr<Dependent> dependent) const;

protected:
    /// From now on every Ref and Delegate to this object reads as dead, though its memory may live a little longer, and
    /// its waiting coroutines are gone. A class whose coroutines clean up after themselves by touching the object calls
    /// this first in its destructor.
    void EndWatch();

private:
    struct Life {
        std::vector<std::weak_ptr<Dependent>> dependents;
    };
    const std::shared_ptr<Life>& GetLife() const {
        if (!life_ && !ended_) BeginWatch();
        return life_;
    }
    void BeginWatch() const;

    mutable std::shared_ptr<Life> life_;
    bool ended_ = false;
};

}  // namespace engine

#pragma once

#include <concepts>
#include <memory>

#include "engine/base/errors.h"
#include "engine/base/tracked.h"

namespace engine {

/// Observes an object that somebody else owns. Reads as none once the object is destroyed.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : object_(object), wasSet_(object != nullptr) {
        if (object) life_ = static_cast<const Tracked*>(object)->Watch();
    }
    template <class Other>
    requires std::convertible_to<Other*, T*> Ref(const Ref<Other>& other) : Ref(static_cast<T*>(other.Get())) {}
    template <class Other>
    requires std::convertible_to<Other*, T*> Ref(const std::shared_ptr<Other>& owner) : Ref(owner.get()) {}

    /// The object, or nothing. Don't keep the pointer longer than the call it came with.
    T* Get() const { return life_.expired() ? nullptr : object_; }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* object = Get()) return *object;
        throw MissingReferenceException(wasSet_ ? "The object was destroyed but is still being accessed"
                                                : "The reference was never set");
    }

    /// True also after the object died: tells "destroyed" from "never set".
    bool WasSet() const { return wasSet_; }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

private:
    T* object_ = nullptr;
    std::weak_ptr<const void> life_;
    bool wasSet_ = false;
};

}  // namespace engine

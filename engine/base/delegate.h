#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

#include "engine/base/tracked.h"

namespace engine {

template <class Signature>
class Delegate;

/// A callback with identity that knows whether its target still lives. Calling it after the target died does nothing
/// and answers a default value. Copies share their closure; calling and copying allocate nothing.
template <class Result, class... Args>
class Delegate<Result(Args...)> {
public:
    Delegate() = default;
    Delegate(std::nullptr_t) {}

    /// A method of a living object: equal to every other delegate to the same method of the same target.
    template <auto Method, class Target>
    static Delegate Of(Target* target) {
        Delegate made;
        if (!target) return made;
        made.call_ = [](void* object, Args... args) -> Result {
            return (static_cast<Target*>(object)->*Method)(std::forward<Args>(args)...);
        };
        made.target_ = const_cast<void*>(static_cast<const void*>(target));
        made.method_ = &MethodTag<Method>;
        made.life_ = static_cast<const Tracked*>(target)->Watch();
        made.owned_ = true;
        return made;
    }

    /// Any function, dropped together with its owner. Equal only to its own copies.
    template <class Function>
    requires std::is_invocable_r_v<Result, Function&, Args...> Delegate(const Tracked& owner, Function function)
        : Delegate(Free(std::move(function))) {
        life_ = owner.Watch();
        owned_ = true;
    }

    /// A function that needs no owner because it captures nothing that can die before it.
    template <class Function>
    requires std::is_invocable_r_v<Result, Function&, Args...>
    static Delegate Free(Function function) {
        Delegate made;
        auto closure = Share(new Function(std::move(function)));
        made.call_ = [](void* object, Args... args) -> Result {
            return std::invoke(*static_cast<Function*>(object), std::forward<Args>(args)...);
        };
        made.target_ = closure.get();
        made.closure_ = std::move(closure);
        return made;
    }

    Result operator()(Args... args) const {
        if (!IsAlive()) return Result();
        // The closure, and a target that is held by its life alone, must outlast a call that drops this delegate.
        const auto keepClosure = closure_;
        const auto call = call_;
        void* const target = target_;
        return call(target, std::forward<Args>(args)...);
    }

    /// False for an empty delegate and once the target has died.
    bool IsAlive() const { return call_ && (!owned_ || !life_.expired()); }
    explicit operator bool() const { return call_ != nullptr; }

    std::size_t Hash() const { return std::hash<const void*>()(target_) ^ (std::hash<const void*>()(method_) * 31); }
    friend bool operator==(const Delegate& a, const Delegate& b) {
        return a.target_ == b.target_ && a.method_ == b.method_ && !a.life_.owner_before(b.life_) &&
               !b.life_.owner_before(a.life_);
    }

private:
    template <auto Method>
    static inline char MethodTag = 0;

    Result (*call_)(void*, Args...) = nullptr;
    void* target_ = nullptr;
    const void* method_ = nullptr;
    std::shared_ptr<void> closure_;
    std::weak_ptr<const void> life_;
    bool owned_ = false;
};

/// Takes a callback out of its place before it is called, for those that answer once.
template <class Signature>
Delegate<Signature> Take(Delegate<Signature>& callback) {
    return std::exchange(callback, {});
}

}  // namespace engine

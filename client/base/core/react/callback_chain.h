#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/base/delegate.h"

namespace Kestrow::SDK::React {

/// Callbacks that an object offers as a public member, called in the order in which they were added:
///   button.OnTouched += Button::Callback::Of<&Shop::OnBuy>(this);   // besides those that are there
///   button.OnTouched = Button::Callback::Of<&Shop::OnBuy>(this);    // in place of them
/// Those whose target died are skipped. A call goes to all that were there when it began, whatever they change. For
/// things that many observe use Event.
template <class... Args>
class CallbackChain {
public:
    using Callback = engine::Delegate<void(Args...)>;

    CallbackChain() = default;
    /// Whoever wants to hear of the original doesn't hear of the copy.
    CallbackChain(const CallbackChain&) {}
    CallbackChain& operator=(const CallbackChain&) { return *this; }
    CallbackChain& operator=(Callback callback) {
        callbacks_ = nullptr;
        return *this += std::move(callback);
    }
    CallbackChain& operator+=(Callback callback) {
        if (!callback) return *this;
        auto longer = callbacks_ ? std::make_shared<Callbacks>(*callbacks_) : std::make_shared<Callbacks>();
        longer->push_back(std::move(callback));
        callbacks_ = std::move(longer);
        return *this;
    }
    void Remove(const Callback& callback) {
        if (!callbacks_) return;
        auto shorter = std::make_shared<Callbacks>(*callbacks_);
        std::erase(*shorter, callback);
        callbacks_ = std::move(shorter);
    }
    void Clear() { callbacks_ = nullptr; }
    explicit operator bool() const { return callbacks_ && !callbacks_->empty(); }

    void operator()(Args... args) const { Call(callbacks_, args...); }
    /// For what happens once: nobody is called a second time.
    void InvokeAndClear(Args... args) { Call(std::exchange(callbacks_, nullptr), args...); }

private:
    using Callbacks = std::vector<Callback>;
    static void Call(std::shared_ptr<const Callbacks> callbacks, Args... args) {
        if (!callbacks) return;
        for (const Callback& callback : *callbacks) callback(args...);
    }

    std::shared_ptr<const Callbacks> callbacks_;
};

}  // namespace Kestrow::SDK::React

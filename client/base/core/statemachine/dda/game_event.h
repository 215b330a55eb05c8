#pragma once

#include <optional>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/react/event.h"
#include "client/base/core/statemachine/dda/stack_trace.h"
#include "engine/assets/data_asset.h"
#include "engine/scene/event_call.h"

namespace Kestrow::SDK::DDA {

/// Lets an event call what a file lists for it, in that order.
template <class... Args>
void AddCalls(React::Event<Args...>& event, const std::vector<engine::EventCall>& calls) {
    for (auto call = calls.rbegin(); call != calls.rend(); ++call)
        event.AddListener(React::Event<Args...>::EventDelegate::Free(*call));
}

/// Hears a game event from AddListener to RemoveListener.
template <class... Args>
class IGameEventListener : public virtual engine::Tracked {
public:
    virtual void OnInvoked(Args... args) = 0;
};

/// An event that is an asset: whoever raises it and whoever hears it know the asset instead of each other. An event
/// that never had a listener does nothing at all when it is invoked.
template <class... Args>
class BaseGameEvent : public engine::DataAsset, public Traceable {
public:
    using Listener = IGameEventListener<Args...>;

    /// Each kind is a class of its own without a body, see kinds.h.
    template <class Kind>
    static void Describe(engine::ClassBuilder<Kind>& type) {
        type.template Base<DataAsset>().Field("isSafeInvoke", &BaseGameEvent::isSafeInvoke_);
        if constexpr (sizeof...(Args) == 0)
            type.Operation("invoke", &BaseGameEvent::Invoke);
        else
            type.Property("invoke", nullptr, &BaseGameEvent::Invoke);
    }

    void AddListener(Listener* listener) { Event().template AddListener<&Listener::OnInvoked>(listener); }
    /// For one invocation.
    void AddListenerOnce(Listener* listener) { Event().template AddListenerOnce<&Listener::OnInvoked>(listener); }
    bool Contains(Listener* listener) const { return onEvent_ && onEvent_->Contains(DelegateOf(listener)); }
    /// True also for an event that never had a listener.
    bool RemoveListener(Listener* listener) { return !onEvent_ || onEvent_->RemoveListener(DelegateOf(listener)); }
    void Clear() {
        if (onEvent_) onEvent_->Clear();
    }

    /// A safe event logs what a listener throws; others let it out.
    void Invoke(Args... args) {
        if (!onEvent_) return;
        if (!isSafeInvoke_) return InvokeEvent(args...);
        try {
            InvokeEvent(args...);
        } catch (...) {
            Diagnostics::CoreLogger::DDA().Fatal(std::current_exception(),
                                                 this)("Failed to invoke GameEvent. Check exception for more info.");
        }
    }
    bool IsSafeInvoke() const { return isSafeInvoke_; }

protected:
    virtual void InvokeEvent(Args... args) { onEvent_->Invoke(args...); }

private:
    static auto DelegateOf(Listener* listener) {
        return React::Event<Args...>::EventDelegate::template Of<&Listener::OnInvoked>(listener);
    }
    React::Event<Args...>& Event() { return onEvent_ ? *onEvent_ : onEvent_.emplace(); }

    bool isSafeInvoke_ = false;
    std::optional<React::Event<Args...>> onEvent_;
};

class ReadOnlyException : public engine::EngineException {
public:
    ReadOnlyException(const std::string& kind, const std::string& name)
        : EngineException(kind + " '" + name + "' is readonly.") {}
};

}  // namespace Kestrow::SDK::DDA

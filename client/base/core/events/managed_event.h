#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>

#include "engine/base/delegate.h"

namespace KestrowLib::Events {

/// How managers with a queue treat the events of a class.
struct EventInfoAttribute {
    /// Else an event that nobody hears waits until somebody listens.
    bool RejectIfNoListener = true;
};

/// Base of every record that travels through an event manager or the command service. A new one is a plain class:
///   struct GiftOpenedEvent : IManagedEvent { int amount = 0; };
class IManagedEvent {
public:
    virtual ~IManagedEvent() = default;
    virtual EventInfoAttribute EventInfo() const { return {}; }
    /// For the log: the name of its class, unless it knows better.
    virtual std::string ToString() const;
};

/// Asks instead of telling: only the listener that came last gets it, and answers for all by calling the validator.
/// When nobody listens, whoever asks goes on by itself.
class IValidationEvent : public IManagedEvent {
public:
    engine::Delegate<void(bool isValid)> EventValidator;
};

/// Equal for the same method of the same object.
template <std::derived_from<IManagedEvent> TEvent>
using EventDelegate = engine::Delegate<void(const TEvent&)>;

/// A listener of any event, as event managers keep it. An EventDelegate turns into one by itself.
class ManagedListener {
public:
    template <class TEvent>
    ManagedListener(engine::Delegate<void(const TEvent&)> listener, std::string_view method = {})
        : call_(std::make_shared<CallOf<TEvent>>(std::move(listener))), eventType_(&typeid(TEvent)), method_(method) {}

    /// A method void OnGift(const GiftOpenedEvent&): the event is that of its parameter.
    template <auto Method, class Target>
    static ManagedListener Of(Target* target) {
        return {DelegateTo<Method>(Method, target), __PRETTY_FUNCTION__};
    }

    std::type_index EventType() const { return *eventType_; }
    bool IsAlive() const { return call_->IsAlive(); }
    void operator()(const IManagedEvent& event) const { call_->Invoke(event); }
    friend bool operator==(const ManagedListener& a, const ManagedListener& b) {
        return a.EventType() == b.EventType() && a.call_->Equals(*b.call_);
    }
    std::string EventName() const;
    /// "Shop::OnGift", as far as it is known.
    std::string ToString() const;

private:
    struct Call {
        virtual ~Call() = default;
        virtual void Invoke(const IManagedEvent& event) const = 0;
        virtual bool IsAlive() const = 0;
        virtual bool Equals(const Call& other) const = 0;
    };
    template <std::derived_from<IManagedEvent> TEvent>
    struct CallOf : Call {
        explicit CallOf(EventDelegate<TEvent> target) : listener(std::move(target)) {}
        void Invoke(const IManagedEvent& event) const override { listener(static_cast<const TEvent&>(event)); }
        bool IsAlive() const override { return listener.IsAlive(); }
        bool Equals(const Call& other) const override { return listener == static_cast<const CallOf&>(other).listener; }
        EventDelegate<TEvent> listener;
    };

    template <auto Method, class Target, class Owner, class TEvent>
    static EventDelegate<TEvent> DelegateTo(void (Owner::*)(const TEvent&), Target* target) {
        return EventDelegate<TEvent>::template Of<Method>(target);
    }
    template <auto Method, class Target, class Owner, class TEvent>
    static EventDelegate<TEvent> DelegateTo(void (Owner::*)(const TEvent&) const, Target* target) {
        return EventDelegate<TEvent>::template Of<Method>(target);
    }

    std::shared_ptr<const Call> call_;
    const std::type_info* eventType_;
    std::string_view method_;
};

}  // namespace KestrowLib::Events

#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <typeinfo>
#include <utility>

#include "client/base/core/ioc/service.h"
#include "engine/base/delegate.h"

namespace Kestrow::SDK::React {

/// Base of every signal, a plain record: struct DiceRolled : Signal { int value = 0; };
struct Signal {};

/// Identifies a signal's class: there is one for each.
struct SignalClass {
    const std::type_info& info;
};
using SignalType = const SignalClass*;
template <class TSignal>
inline const SignalClass signalClassOf{typeid(TSignal)};

/// Names a subscription for Unsubscribe; empty until Subscribe gave it.
struct SignalToken {
    std::uint64_t Token = 0;
    React::SignalType SignalType = nullptr;
    bool IsAssigned = false;

    void UnAssign() { IsAssigned = false; }
};

/// One subscription, as the bus keeps it.
class ISignalSubscriber {
public:
    virtual ~ISignalSubscriber() = default;
    virtual void Publish(const Signal& signal) const = 0;
    /// Of the same signal class.
    virtual bool HasSameAction(const ISignalSubscriber& other) const = 0;
    virtual bool IsAlive() const = 0;
};

template <std::derived_from<Signal> TSignal>
class SignalSubscriber : public ISignalSubscriber {
public:
    using Callback = engine::Delegate<void(const TSignal&)>;

    explicit SignalSubscriber(Callback action) : action_(std::move(action)) {}
    void Publish(const Signal& signal) const override { action_(static_cast<const TSignal&>(signal)); }
    bool HasSameAction(const ISignalSubscriber& other) const override {
        return action_ == static_cast<const SignalSubscriber&>(other).action_;
    }
    bool IsAlive() const override { return action_.IsAlive(); }

private:
    Callback action_;
};

/// The channel by which the systems of the game tell one another what happened, without knowing one another:
///   signals_->Subscribe<&DicePanel::OnRolled>(this);              // void OnRolled(const DiceRolled& signal)
///   signals_->Publish(DiceRolled{.value = 6});
/// A signal reaches the subscribers of exactly the class that the publisher names, at once, the oldest first. Whoever
/// dies is unsubscribed. Exceptions end the publishing and reach the publisher.
class ISignalBus : public KestrowLib::IOC::IService {
public:
    template <std::derived_from<Signal> TSignal>
    SignalToken Subscribe(engine::Delegate<void(const TSignal&)> action) {
        if (!action) throw engine::ArgumentNullException("action");
        return Subscribe(&signalClassOf<TSignal>, std::make_unique<SignalSubscriber<TSignal>>(std::move(action)));
    }
    /// The signal's class is that of the method's parameter.
    template <auto Method, class Target>
    SignalToken Subscribe(Target* target) {
        return Subscribe(MethodOf(Method).template Bind<Method>(target));
    }
    /// False when nobody has ever subscribed to this class.
    template <std::derived_from<Signal> TSignal>
    bool Publish(const TSignal& signal) {
        return Publish(&signalClassOf<TSignal>, signal);
    }
    /// False for a token that isn't assigned; a second time is harmless.
    virtual bool Unsubscribe(SignalToken signalToken) = 0;

protected:
    virtual SignalToken Subscribe(SignalType type, std::unique_ptr<ISignalSubscriber> subscriber) = 0;
    virtual bool Publish(SignalType type, const Signal& signal) = 0;

private:
    template <class TSignal>
    struct Binder {
        template <auto Method, class Target>
        static auto Bind(Target* target) {
            return engine::Delegate<void(const TSignal&)>::template Of<Method>(target);
        }
    };
    template <class Owner, class TSignal>
    static Binder<std::remove_cvref_t<TSignal>> MethodOf(void (Owner::*)(TSignal)) {
        return {};
    }
    template <class Owner, class TSignal>
    static Binder<std::remove_cvref_t<TSignal>> MethodOf(void (Owner::*)(TSignal) const) {
        return {};
    }
};

}  // namespace Kestrow::SDK::React

extern template const engine::Type& engine::TypeOf<Kestrow::SDK::React::ISignalBus>();

#pragma once

#include <functional>

#include "client/base/core/extensions/value_conversion.h"
#include "client/base/core/react/listener_list.h"
#include "engine/base/errors.h"

namespace Kestrow::SDK::React {

class DuplicatedSubscriptionException : public engine::EngineException {
public:
    DuplicatedSubscriptionException() : EngineException("Adding a duplicated subscription is not allowed") {}
};

/// Names a subscription for Unsubscribe; empty until Subscribe gave it.
struct RxPropertyToken {
    std::uint64_t Token = 0;
    bool IsAssigned() const { return Token != 0; }
};

/// A value that tells its observers when it changes:
///   RxProperty<int> Energy;
///   record.Energy.Subscribe<&EnergyCounter::OnEnergy>(this);
///   record.Energy.SetValue(7);
/// The newest observer is told first; one whose target died is gone. A copy has the value and no observers. What counts
/// as a change can be decided by another comparer.
template <class T, class EqualityComparer = std::equal_to<T>>
class RxProperty : public virtual engine::Tracked {
public:
    using Observer = engine::Delegate<void(const T&)>;

    RxProperty() = default;
    explicit RxProperty(T initialValue) : value_(std::move(initialValue)) {}

    const T& Value() const { return value_; }
    std::string ToString() const { return Extensions::ConvertToText(value_); }
    /// Tells the observers unless the value is equal to the present one.
    void SetValue(T value) {
        if (EqualityComparer()(value, value_)) return;
        value_ = value;  // observers get the value of this change, even when one of them sets the next
        observers_.ForEachNewestFirst([&](const Observer& observer) { observer(value); });
    }

    /// Doesn't deliver the present value.
    RxPropertyToken Subscribe(Observer action) {
        if (!action) throw engine::ArgumentNullException("action");
        if (observers_.Contains(action)) throw DuplicatedSubscriptionException();
        return {observers_.Add(std::move(action))};
    }
    template <auto Method, class Target>
    RxPropertyToken Subscribe(Target* target) {
        return Subscribe(Observer::template Of<Method>(target));
    }
    /// False only for a token that was never assigned.
    bool Unsubscribe(RxPropertyToken token) {
        observers_.Remove(token.Token);
        return token.IsAssigned();
    }

private:
    T value_{};
    ListenerList<const T&> observers_;
};

}  // namespace Kestrow::SDK::React

#pragma once

#include <unordered_map>
#include <vector>

#include "client/base/core/react/i_signal_bus.h"

namespace Kestrow::SDK::React {

class SignalBus : public ISignalBus {
public:
    SignalBus() = default;
    /// What the subscribers hold ends before the lists do: it may unsubscribe others.
    ~SignalBus() override { const auto former = std::exchange(subscriptions_, {}); }

    using ISignalBus::Publish;
    using ISignalBus::Subscribe;
    bool Unsubscribe(SignalToken signalToken) override;

protected:
    SignalToken Subscribe(SignalType type, std::unique_ptr<ISignalSubscriber> subscriber) override;
    bool Publish(SignalType type, const Signal& signal) override;

private:
    struct Subscription {
        SignalToken token;
        std::shared_ptr<const ISignalSubscriber> subscriber;
    };
    using Subscriptions = std::vector<Subscription>;

    /// A list is never changed, only replaced: a publish may be walking over it.
    std::unordered_map<SignalType, std::shared_ptr<const Subscriptions>> subscriptions_;
};

}  // namespace Kestrow::SDK::React

/*
 * Keeps one list of subscriptions for each signal class. Subscribe and Unsubscribe build a new
 * list and swap it in, so that a Publish under way goes on over the one it began with.
 */
#include "client/base/core/react/signal_bus.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/react/listener_list.h"

template const engine::Type& engine::TypeOf<Kestrow::SDK::React::ISignalBus>();

namespace Kestrow::SDK::React {

SignalToken SignalBus::Subscribe(SignalType type, std::unique_ptr<ISignalSubscriber> subscriber) {
    std::shared_ptr<const Subscriptions>& list = subscriptions_[type];
    auto changed = std::make_shared<Subscriptions>();
    for (const Subscription& present : list ? *list : *changed) {
        // A duplicate is logged and gets the token of the first subscription; the half-built copy
        // is dropped and the list stays as it was.
        if (present.subscriber->HasSameAction(*subscriber)) {
            Diagnostics::CoreLogger::React().Fatal()("Trying to add a duplicated signal of type {0} is not allowed",
                                                     engine::ReadableTypeName(type->info));
            return present.token;
        }
        // Dead subscribers are left out here, whenever another one joins their class.
        if (present.subscriber->IsAlive()) changed->push_back(present);
    }
    const SignalToken token{NextSubscriptionNumber(), type, true};
    changed->push_back({token, std::move(subscriber)});
    list = std::move(changed);
    return token;
}

bool SignalBus::Unsubscribe(SignalToken signalToken) {
    const auto list = signalToken.IsAssigned ? subscriptions_.find(signalToken.SignalType) : subscriptions_.end();
    if (list == subscriptions_.end()) return false;
    auto changed = std::make_shared<Subscriptions>(*list->second);
    // A token already removed matches nothing, and the result is still true.
    std::erase_if(*changed, [&](const Subscription& present) { return present.token.Token == signalToken.Token; });
    list->second = std::move(changed);
    return true;
}

bool SignalBus::Publish(SignalType type, const Signal& signal) {
    const auto list = subscriptions_.find(type);
    if (list == subscriptions_.end()) return false;
    // Holds the list during the walk: a subscriber added meanwhile waits for the next signal, and
    // one removed meanwhile still gets this one.
    const std::shared_ptr<const Subscriptions> present = list->second;
    for (const Subscription& subscription : *present) subscription.subscriber->Publish(signal);
    return true;
}

}  // namespace Kestrow::SDK::React

#include "client/core/react/signal_bus.h"

#include "client/core/diagnostics/core_logger.h"
#include "client/core/react/listener_list.h"

namespace Kestrow::SDK::React {

SignalToken SignalBus::Subscribe(SignalType type, std::unique_ptr<ISignalSubscriber> subscriber) {
    std::shared_ptr<Subscriptions>& list = subscriptions_[type];
    if (!list) list = std::make_shared<Subscriptions>();
    for (const Subscription& present : *list) {
        if (!present.subscriber->HasSameAction(*subscriber)) continue;
        Diagnostics::CoreLogger::React().Fatal()("Trying to add a duplicated signal of type {0} is not allowed",
                                                 engine::ReadableTypeName(type->info));
        return present.token;
    }
    Subscriptions& changed = ToChange(list);
    std::erase_if(changed, [](const Subscription& present) { return !present.subscriber->IsAlive(); });
    changed.push_back({{NextSubscriptionNumber(), type, true}, std::move(subscriber)});
    return changed.back().token;
}

bool SignalBus::Unsubscribe(SignalToken signalToken) {
    const auto list = signalToken.IsAssigned ? subscriptions_.find(signalToken.SignalType) : subscriptions_.end();
    if (list == subscriptions_.end()) return false;
    std::erase_if(ToChange(list->second),
                  [&](const Subscription& present) { return present.token.Token == signalToken.Token; });
    return true;
}

bool SignalBus::Publish(SignalType type, const Signal& signal) {
    const auto list = subscriptions_.find(type);
    if (list == subscriptions_.end()) return false;
    const std::shared_ptr<const Subscriptions> present = list->second;
    for (const Subscription& subscription : *present) subscription.subscriber->Publish(signal);
    return true;
}

SignalBus::Subscriptions& SignalBus::ToChange(std::shared_ptr<Subscriptions>& list) {
    if (list.use_count() > 1) list = std::make_shared<Subscriptions>(*list);
    return *list;
}

}  // namespace Kestrow::SDK::React

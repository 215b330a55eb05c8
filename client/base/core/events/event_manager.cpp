/*
 * Keeps a list of listeners for each class of event and calls them in the order in which they were
 * added. Add and Remove build a new list and put it in place of the old one, while TriggerEvent
 * holds on to the list it began with. Dead listeners stay in a list until the next Add for that
 * class, and count as absent until then.
 */
#include "client/base/core/events/event_manager.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/container_extensions.h"

namespace KestrowLib::Events {

void EventManager::Add(ManagedListener listener, bool once) {
    if (!listener.IsAlive() || HasListener(listener)) return;
    std::shared_ptr<const Chain>& chain = Kestrow::SDK::Containers::GetOrCreate(listeners_, listener.EventType());
    // Holds the old list to the end of the method, so that whatever ends with it finds the new one
    // in place.
    const std::shared_ptr<const Chain> former = chain;
    Chain changed;
    if (former) std::copy_if(former->begin(), former->end(), std::back_inserter(changed), IsAlive);
    changed.push_back({std::move(listener), once});
    chain = std::make_shared<const Chain>(std::move(changed));
}

bool EventManager::Remove(const ManagedListener& listener) {
    if (!HasListener(listener)) return false;
    const auto chain = listeners_.find(listener.EventType());
    const std::shared_ptr<const Chain> former = chain->second;
    Chain changed;
    std::copy_if(former->begin(), former->end(), std::back_inserter(changed),
                 [&](const Registration& present) { return !(present.listener == listener); });
    if (changed.empty())
        listeners_.erase(chain);
    else
        chain->second = std::make_shared<const Chain>(std::move(changed));
    return true;
}

// The map is empty before the old lists end, so calls back into the manager from there meet a
// valid state.
void EventManager::RemoveAll() { const auto former = std::exchange(listeners_, {}); }

bool EventManager::HasListener(const ManagedListener& listener) const {
    const auto chain = listeners_.find(listener.EventType());
    return chain != listeners_.end() &&
           std::any_of(chain->second->begin(), chain->second->end(),
                       [&](const Registration& present) { return present.listener == listener; });
}

bool EventManager::HasListener(std::type_index eventType) const {
    const auto chain = listeners_.find(eventType);
    return chain != listeners_.end() && std::any_of(chain->second->begin(), chain->second->end(), IsAlive);
}

bool EventManager::TriggerEvent(const IManagedEvent& event, bool* hasFailed) {
    // Beyond the early exit, this ensures a living listener, without which the search below would
    // find nothing to step back to.
    if (!HasListener(typeid(event))) return false;
    const std::shared_ptr<const Chain> chain = listeners_.find(typeid(event))->second;
    // A validation event starts at the newest living listener. Of three with the last one dead,
    // the search from the back stops at the second, base() points to the third, and prev steps
    // back to the second.
    const bool onlyNewest = dynamic_cast<const IValidationEvent*>(&event);
    const auto first =
        onlyNewest ? std::prev(std::find_if(chain->rbegin(), chain->rend(), IsAlive).base()) : chain->begin();
    try {
        // A listener for one event that Remove no longer finds was used up or removed in the
        // meantime, and is skipped.
        for (auto next = first; next != chain->end(); ++next) {
            // Taken out before its call, so that it gets one event even when it causes another.
            if (next->once && !Remove(next->listener)) continue;
            next->listener(event);
        }
    } catch (...) {
        // Never set to false here, so the caller has to do that beforehand.
        if (hasFailed) *hasFailed = true;
        KWLog::F(logCategory_, std::current_exception())("Failed to trigger event: {0}", event);
    }
    return true;
}

}  // namespace KestrowLib::Events

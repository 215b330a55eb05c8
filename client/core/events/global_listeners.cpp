/*
 * Keeps a record of the listeners that its owner added to the global event manager, so that they
 * can all be taken off together.
 */
#include "client/core/events/global_listeners.h"

#include "client/core/events/global_event_manager.h"

namespace KestrowLib::Events {

void GlobalListeners::AddEventListener(ManagedListener listener) {
    // The manager gets a copy and the record the original; moving first would hand over an emptied
    // listener.
    GlobalEventManager::AddListener(listener);
    added_.push_back(std::move(listener));
}

void GlobalListeners::AddEventListenerOnce(ManagedListener listener) {
    GlobalEventManager::AddListenerOnce(listener);
    // Firing doesn't take the entry out of this record; it stays until it is removed or everything
    // is cleared.
    added_.push_back(std::move(listener));
}

void GlobalListeners::RemoveEventListener(const ManagedListener& listener) {
    GlobalEventManager::RemoveListener(listener);
    std::erase(added_, listener);
}

void GlobalListeners::ClearEventListeners() {
    // The exchange empties the record before the first removal, and the loop walks the old list,
    // which lives until the loop ends.
    for (const ManagedListener& listener : std::exchange(added_, {})) GlobalEventManager::RemoveListener(listener);
}

}  // namespace KestrowLib::Events

#include "client/base/core/events/global_listeners.h"

#include <algorithm>

#include "client/base/core/events/global_event_manager.h"

namespace KestrowLib::Events {
namespace {

/// Once each: long-lived managers may add the same listener after every scene travel.
void Remember(std::vector<ManagedListener>& added, ManagedListener listener) {
    if (std::find(added.begin(), added.end(), listener) == added.end()) added.push_back(std::move(listener));
}

}  // namespace

void GlobalListeners::AddEventListener(ManagedListener listener) {
    GlobalEventManager::AddListener(listener);
    Remember(added_, std::move(listener));
}

void GlobalListeners::AddEventListenerOnce(ManagedListener listener) {
    GlobalEventManager::AddListenerOnce(listener);
    Remember(added_, std::move(listener));
}

void GlobalListeners::RemoveEventListener(const ManagedListener& listener) {
    GlobalEventManager::RemoveListener(listener);
    std::erase(added_, listener);
}

void GlobalListeners::ClearEventListeners() {
    for (const ManagedListener& listener : std::exchange(added_, {})) GlobalEventManager::RemoveListener(listener);
}

}  // namespace KestrowLib::Events

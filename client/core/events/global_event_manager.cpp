/*
 * Forwards static event calls to the QueuedEventManager inside the singleton and turns the
 * application's pause and quit into events. The static methods go through With, which looks the
 * instance up anew on each call, so callers need no check of their own. Without an instance the
 * calls that return nothing do nothing, and those that return bool answer false.
 */
#include "client/core/events/global_event_manager.h"

#include "client/core/events/app_events.h"

namespace KestrowLib::Events {

/// What the operation answers, or false or nothing without a manager.
template <class Operation>
auto GlobalEventManager::With(Operation operation) {
    using Result = std::invoke_result_t<Operation, QueuedEventManager&>;
    GlobalEventManager* instance = Instance();
    // Result() is false for bool and a valid empty expression for void, so one return serves both
    // kinds of operation. The operation runs before With returns, which is why the callers'
    // lambdas may capture their parameters by reference.
    return instance ? operation(instance->manager_) : Result();
}

void GlobalEventManager::AddListener(ManagedListener listener) {
    // The move happens only inside the operation; without a manager the listener is simply
    // destroyed with the parameter.
    With([&](QueuedEventManager& manager) { manager.AddListener(std::move(listener)); });
}

void GlobalEventManager::AddListenerOnce(ManagedListener listener) {
    With([&](QueuedEventManager& manager) { manager.AddListenerOnce(std::move(listener)); });
}

void GlobalEventManager::RemoveListener(const ManagedListener& listener) {
    With([&](QueuedEventManager& manager) { manager.RemoveListener(listener); });
}

void GlobalEventManager::RemoveAll() {
    With([](QueuedEventManager& manager) { manager.RemoveAll(); });
}

bool GlobalEventManager::HasListener(const ManagedListener& listener) {
    return With([&](QueuedEventManager& manager) { return manager.HasListener(listener); });
}

bool GlobalEventManager::HasListener(std::type_index eventType) {
    return With([&](QueuedEventManager& manager) { return manager.HasListener(eventType); });
}

bool GlobalEventManager::TriggerEvent(const IManagedEvent& event) {
    // False can also mean that there is no manager, so it doesn't tell the caller which of the two
    // happened.
    return With([&](QueuedEventManager& manager) { return manager.TriggerEvent(event); });
}

bool GlobalEventManager::QueueEvent(std::shared_ptr<const IManagedEvent> event) {
    // The event is handed over only when a manager exists; otherwise this reference to it is
    // released on return and the caller gets false.
    return With([&](QueuedEventManager& manager) { return manager.QueueEvent(std::move(event)); });
}

bool GlobalEventManager::IsEventQueued(const IManagedEvent& event) {
    return With([&](QueuedEventManager& manager) { return manager.IsEventQueued(event); });
}

void GlobalEventManager::DumpEventInfo() {
    With([](QueuedEventManager& manager) { manager.DumpEventInfo(); });
}

void GlobalEventManager::OnAwake() {
    // The override replaces the base class's step, so that has to be called explicitly.
    PersistentSingleton::OnAwake();
    manager_.SetLogCategory(CommonLogCategories::GlobalEventManager);
}

// The event is a temporary that ends with this statement, so a listener must copy what it wants to
// keep.
void GlobalEventManager::OnPause(bool paused) { TriggerEvent(AppLifeCyclePauseEvent(paused)); }

// Triggered rather than queued, so listeners hear of the shutdown during this call and not in a
// later pass that may not come.
void GlobalEventManager::OnAppQuit() { TriggerEvent(AppLifeCycleShutdownEvent()); }

}  // namespace KestrowLib::Events

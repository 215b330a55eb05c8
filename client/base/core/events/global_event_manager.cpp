/*
 * Offers one queued event manager to the whole program through static calls. The manager lives in
 * a persistent singleton, and each static method passes its work to With, which runs it there. The
 * same singleton turns pausing and quitting into events and drives the queue in the late update.
 */
#include "client/base/core/events/global_event_manager.h"

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/base/core/events/app_events.h"
#include "client/base/core/events/queued_event_manager.h"

namespace KestrowLib::Events {

namespace {

class GlobalEventManagerInstance : public PersistentSingleton<GlobalEventManagerInstance> {
public:
    QueuedEventManager manager;

protected:
    void OnAwake() override {
        PersistentSingleton::OnAwake();
        // Sets the failures of this manager apart in the log from those of others, which start out
        // with the EventManager category.
        manager.SetLogCategory(CommonLogCategories::GlobalEventManager);
    }
    void OnLateUpdate() override { manager.Update(); }
    // Comes for both directions, with false on the way back.
    void OnPause(bool paused) override { manager.TriggerEvent(AppLifeCyclePauseEvent(paused)); }
    void OnAppQuit() override { manager.TriggerEvent(AppLifeCycleShutdownEvent()); }
};

/// What the operation answers, or false or nothing without a manager.
template <class Operation>
auto With(Operation operation) {
    using Result = std::invoke_result_t<Operation, QueuedEventManager&>;
    GlobalEventManagerInstance* instance = GlobalEventManagerInstance::Instance();
    // Result() is false for the calls that answer a bool and nothing for the void ones, so both
    // kinds fit one expression.
    return instance ? operation(instance->manager) : Result();
}

}  // namespace

void GlobalEventManager::AddListener(ManagedListener listener) {
    // Without an instance the listener is dropped, not kept for later, and the caller isn't told.
    With([&](QueuedEventManager& manager) { manager.AddListener(std::move(listener)); });
}

void GlobalEventManager::AddListenerOnce(ManagedListener listener) {
    With([&](QueuedEventManager& manager) { manager.AddListenerOnce(std::move(listener)); });
}

void GlobalEventManager::RemoveListener(const ManagedListener& listener) {
    With([&](QueuedEventManager& manager) { manager.RemoveListener(listener); });
}

void GlobalEventManager::RemoveAll() {
    // Takes away everybody's listeners, as the whole program shares this manager.
    With([](QueuedEventManager& manager) { manager.RemoveAll(); });
}

bool GlobalEventManager::HasListener(const ManagedListener& listener) {
    return With([&](QueuedEventManager& manager) { return manager.HasListener(listener); });
}

bool GlobalEventManager::HasListener(std::type_index eventType) {
    // False may also mean that there is no manager; the same goes for the other calls that answer
    // a bool.
    return With([&](QueuedEventManager& manager) { return manager.HasListener(eventType); });
}

bool GlobalEventManager::TriggerEvent(const IManagedEvent& event) {
    return With([&](QueuedEventManager& manager) { return manager.TriggerEvent(event); });
}

bool GlobalEventManager::TriggerEvent(std::shared_ptr<const IManagedEvent> event) {
    return With([&](QueuedEventManager& manager) { return manager.TriggerEvent(std::move(event)); });
}

bool GlobalEventManager::QueueEvent(std::shared_ptr<const IManagedEvent> event) {
    // Takes shared ownership, since a queued event is needed after the caller has returned.
    return With([&](QueuedEventManager& manager) { return manager.QueueEvent(std::move(event)); });
}

bool GlobalEventManager::IsEventQueued(const IManagedEvent& event) {
    return With([&](QueuedEventManager& manager) { return manager.IsEventQueued(event); });
}

void GlobalEventManager::DumpEventInfo() {
    With([](QueuedEventManager& manager) { manager.DumpEventInfo(); });
}

}  // namespace KestrowLib::Events

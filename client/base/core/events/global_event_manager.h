#pragma once

#include "client/base/core/events/managed_event.h"

namespace KestrowLib::Events {

/// The event bus of the older code: the life of the application, scene travels, popups and what else everybody may want
/// to know.
///   GlobalEventManager::AddListener<&Shop::OnLogin>(this);        // void OnLogin(const AppLoginEvent&)
///   GlobalEventManager::TriggerEvent(AppLoginEvent());
/// Singletons use their own AddEventListener. All of this does nothing and answers false while the game isn't playing,
/// and once it has quit. The persistent singleton that keeps the listeners is in the source file, so that
/// sending an event takes in no more than events.
class GlobalEventManager {
public:
    static void AddListener(ManagedListener listener);
    static void AddListenerOnce(ManagedListener listener);
    static void RemoveListener(const ManagedListener& listener);
    static void RemoveAll();
    static bool HasListener(const ManagedListener& listener);
    static bool HasListener(std::type_index eventType);

    /// At once; false when nobody listens.
    static bool TriggerEvent(const IManagedEvent& event);
    /// True also for an event that now waits for its listener.
    static bool TriggerEvent(std::shared_ptr<const IManagedEvent> event);
    /// Makes the event only when somebody listens.
    template <std::derived_from<IManagedEvent> TEvent, std::invocable Factory>
    static bool TriggerEventConditional(Factory make) {
        return HasListener(typeid(TEvent)) && TriggerEvent(make());
    }
    /// In this frame's late pass; false when nobody listens now.
    static bool QueueEvent(std::shared_ptr<const IManagedEvent> event);
    /// This very object still waits.
    static bool IsEventQueued(const IManagedEvent& event);
    /// Writes to the log what waits and who listens, if the category GlobalEventManager is on.
    static void DumpEventInfo();

    template <auto Method, class Target>
    static void AddListener(Target* target) {
        AddListener(ManagedListener::Of<Method>(target));
    }
    template <auto Method, class Target>
    static void AddListenerOnce(Target* target) {
        AddListenerOnce(ManagedListener::Of<Method>(target));
    }
    template <auto Method, class Target>
    static void RemoveListener(Target* target) {
        RemoveListener(ManagedListener::Of<Method>(target));
    }
};

/// Its operations are also called by this name.
using PersistentEventManager = GlobalEventManager;

}  // namespace KestrowLib::Events

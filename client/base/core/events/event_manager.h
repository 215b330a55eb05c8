#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "client/base/core/diagnostics/common_log_categories.h"
#include "client/base/core/events/managed_event.h"

namespace KestrowLib::Events {

/// Hands events to the listeners of exactly their class, at once, the oldest first:
///   manager.AddListener<&Shop::OnGift>(this);                     // void OnGift(const GiftOpenedEvent&)
///   manager.TriggerEvent(GiftOpenedEvent(3));
/// A listener counts once; one whose target died is gone. What a listener throws is logged and ends that event: those
/// behind it aren't called. Most code uses GlobalEventManager.
class EventManager {
public:
    EventManager() = default;
    EventManager(const EventManager&) = delete;
    ~EventManager() { RemoveAll(); }

    /// Listeners added while an event is under way get the next one; those removed may still get this one.
    void AddListener(ManagedListener listener) { Add(std::move(listener), false); }
    /// Only for the next event. A listener that is there already stays for all.
    void AddListenerOnce(ManagedListener listener) { Add(std::move(listener), true); }
    void RemoveListener(const ManagedListener& listener) { Remove(listener); }
    bool HasListener(const ManagedListener& listener) const;
    /// Anyone: HasListener(typeid(GiftOpenedEvent)).
    bool HasListener(std::type_index eventType) const;
    void RemoveAll();

    template <auto Method, class Target>
    void AddListener(Target* target) {
        AddListener(ManagedListener::Of<Method>(target));
    }
    template <auto Method, class Target>
    void AddListenerOnce(Target* target) {
        AddListenerOnce(ManagedListener::Of<Method>(target));
    }
    template <auto Method, class Target>
    void RemoveListener(Target* target) {
        RemoveListener(ManagedListener::Of<Method>(target));
    }

    /// False when nobody listens. `hasFailed` becomes true when a listener threw.
    bool TriggerEvent(const IManagedEvent& event, bool* hasFailed = nullptr);

    /// Where failures are logged.
    void SetLogCategory(CommonLogCategories category) { logCategory_ = category; }

protected:
    struct Registration {
        ManagedListener listener;
        bool once;
    };
    using Chain = std::vector<Registration>;

    const auto& Listeners() const { return listeners_; }
    CommonLogCategories LogCategory() const { return logCategory_; }

private:
    void Add(ManagedListener listener, bool once);
    bool Remove(const ManagedListener& listener);
    static bool IsAlive(const Registration& registration) { return registration.listener.IsAlive(); }

    /// A list is never changed, only replaced: an event may be walking over it, and what a dropped listener held may
    /// remove others while the old list ends.
    std::unordered_map<std::type_index, std::shared_ptr<const Chain>> listeners_;
    CommonLogCategories logCategory_ = CommonLogCategories::EventManager;
};

}  // namespace KestrowLib::Events

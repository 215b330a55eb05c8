#pragma once

#include <vector>

#include "client/base/core/events/managed_event.h"

namespace KestrowLib::Events {

/// For classes that listen to the global event manager until they shut down:
///   AddEventListener<&Shop::OnGift>(this);                        // void OnGift(const GiftOpenedEvent&)
class GlobalListeners {
protected:
    void AddEventListener(ManagedListener listener);
    void AddEventListenerOnce(ManagedListener listener);
    void RemoveEventListener(const ManagedListener& listener);
    /// All that were added through this object.
    void ClearEventListeners();

    template <auto Method, class Target>
    void AddEventListener(Target* target) {
        AddEventListener(ManagedListener::Of<Method>(target));
    }
    template <auto Method, class Target>
    void AddEventListenerOnce(Target* target) {
        AddEventListenerOnce(ManagedListener::Of<Method>(target));
    }
    template <auto Method, class Target>
    void RemoveEventListener(Target* target) {
        RemoveEventListener(ManagedListener::Of<Method>(target));
    }

private:
    std::vector<ManagedListener> added_;
};

}  // namespace KestrowLib::Events

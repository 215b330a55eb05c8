#pragma once

#include "client/base/core/react/listener_list.h"

namespace Kestrow::SDK::React {

/// Logs the exception that is being handled.
void LogFailedListener();

/// Something that happens to one object, and whoever wants to know:
///   Event<int> LevelChanged;                                      // a public member of the one it happens to
///   pet.LevelChanged.AddListener<&PetPanel::OnLevelChanged>(this);
///   LevelChanged.Invoke(7);
/// The newest listener is called first. A listener counts once; one whose target died is gone.
template <class... Args>
class Event {
public:
    using EventDelegate = typename ListenerList<Args...>::Listener;

    void AddListener(EventDelegate listener) {
        if (listener && !Contains(listener)) listeners_.Add(std::move(listener));
    }
    /// Also marks a listener that is there already: it is gone after the next call.
    void AddListenerOnce(EventDelegate listener) {
        AddListener(listener);
        listeners_.MarkOnce(listener);
    }
    bool RemoveListener(const EventDelegate& listener) { return listeners_.Remove(listener); }
    bool Contains(const EventDelegate& listener) const { return listeners_.Contains(listener); }

    template <auto Method, class Target>
    void AddListener(Target* target) {
        AddListener(EventDelegate::template Of<Method>(target));
    }
    template <auto Method, class Target>
    void AddListenerOnce(Target* target) {
        AddListenerOnce(EventDelegate::template Of<Method>(target));
    }
    template <auto Method, class Target>
    bool RemoveListener(Target* target) {
        return RemoveListener(EventDelegate::template Of<Method>(target));
    }

    std::size_t Count() const { return listeners_.Count(); }
    void Clear() { listeners_.Clear(); }

    /// An exception leaves at once; the listeners after it aren't called.
    void Invoke(Args... args) const {
        listeners_.ForEachNewestFirst([&](const EventDelegate& listener) { listener(args...); });
    }
    /// An exception is logged and the others are called all the same.
    void InvokeSafe(Args... args) const {
        listeners_.ForEachNewestFirst([&](const EventDelegate& listener) {
            try {
                listener(args...);
            } catch (...) {
                LogFailedListener();
            }
        });
    }

private:
    ListenerList<Args...> listeners_;
};

}  // namespace Kestrow::SDK::React

#pragma once

#include <string>

#include "client/base/core/events/managed_event.h"

namespace KestrowLib {

class ISettingsGroup;

/// A settings group has changed. Each group has an event of its own:
///   struct AudioUserSettingsChangedEvent : BaseSettingsChangedEvent<AudioUserSettings> {
///       using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
///   };
template <class T>
struct BaseSettingsChangedEvent : Events::IManagedEvent {
    BaseSettingsChangedEvent() = default;
    BaseSettingsChangedEvent(std::string name, T* value) : Name(std::move(name)), Value(value) {}

    std::string Name;
    T* Value = nullptr;  ///< as long as the event is under way
};

/// Any settings group has changed.
struct GlobalSettingsChangedEvent : BaseSettingsChangedEvent<ISettingsGroup> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// For groups that announce nothing; never sent.
template <class T>
struct NoopChangedEvent : BaseSettingsChangedEvent<T> {
    using BaseSettingsChangedEvent<T>::BaseSettingsChangedEvent;
};

}  // namespace KestrowLib

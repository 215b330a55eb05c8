#pragma once

#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

/// Marks the groups that the project settings file fills. Registered in the TypeRegistry, such a class is found and
/// loaded by itself.
class IProjectSettings : public virtual engine::Tracked {};

/// A group of the project settings, which were fixed when the game was built. Its members are only read, and hold what
/// a new group holds until the file is loaded:
///   UISettings::Current().GetLayerIndex("Popups")
/// Where a member declares a default, a file without its key gives it that one instead.
template <class Self, class TEvent>
class ProjectSettingsGroup : public SettingsGroup<Self, TEvent>, public IProjectSettings {
protected:
    /// The default of members that start with a value, yet are empty when the file says nothing.
    static Kestrow::SDK::Serialization::HashableField Empty() {
        return Kestrow::SDK::Serialization::HashableField(nullptr);
    }
};

}  // namespace KestrowLib::Settings

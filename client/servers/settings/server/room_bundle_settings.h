#pragma once

#include <string>
#include <vector>

#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

struct SceneBundleDefinition : Record<SceneBundleDefinition> {
    std::string Name;
    std::string LoadingBundleName;
    std::vector<std::string> SceneBundleNames;

    static void Describe(ClassBuilder<SceneBundleDefinition>& type);
};

struct RoomBundleDefinition : Record<RoomBundleDefinition> {
    std::string Name;
    std::vector<std::string> SecondaryName;  ///< other names of the same room
    std::string LoadingBundleName;
    std::vector<std::string> RoomBundleNames;
    bool Enabled = true;
    bool UsesBundles = true;

    static void Describe(ClassBuilder<RoomBundleDefinition>& type);
};

struct RoomBundleSettingsChangedEvent : BaseSettingsChangedEvent<class RoomBundleSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// The bundles of content that rooms and scenes need.
class RoomBundleSettings : public SettingsGroup<RoomBundleSettings, RoomBundleSettingsChangedEvent> {
public:
    std::string InitialBundleName;  ///< fetched before the first scene
    std::vector<RoomBundleDefinition> AvailableRooms;
    std::vector<SceneBundleDefinition> AvailableScenes;

    // In any case of letters; none for an empty name.

    /// By its own name, else by one of its others.
    const RoomBundleDefinition* GetRoomByName(const std::string& name) const;
    const SceneBundleDefinition* GetSceneByName(const std::string& name) const;

    static void Describe(ClassBuilder<RoomBundleSettings>& type);
};

}  // namespace KestrowLib::Settings

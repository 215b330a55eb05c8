#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/servers/settings/settings_group.h"

namespace TandrelRudivirod::Domain {

using Kestrow::SDK::Serialization::Record;
using KestrowLib::BaseSettingsChangedEvent;
using KestrowLib::SettingsGroup;

/// Downloadable content, by the labels that it carries.
struct ResourceLocations : Record<ResourceLocations> {
    std::vector<std::string> Tags;
    std::int32_t MergeMode = 0;  ///< the first label's, all labels' together, or what all have in common
    bool LoadInTravel = false;   ///< kept in memory from the travel on

    static void Describe(ClassBuilder<ResourceLocations>& type);
};

struct AddressableResourceSettings : Record<AddressableResourceSettings> {
    std::vector<ResourceLocations> Locations;

    static void Describe(ClassBuilder<AddressableResourceSettings>& type);
};

/// What a scene needs to be there before the game travels to it.
struct SceneDefinition : Record<SceneDefinition> {
    std::string SceneName;
    std::string LoadingBundleName;
    std::vector<std::string> SceneBundleNames;
    bool UseRoomCustomization = false;
    AddressableResourceSettings Resources;

    static void Describe(ClassBuilder<SceneDefinition>& type);
};

struct RoomsSettingsChangedEvent : BaseSettingsChangedEvent<class RoomSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

class RoomSettings : public SettingsGroup<RoomSettings, RoomsSettingsChangedEvent> {
public:
    std::vector<SceneDefinition> AvailableScenes;

    /// In any case of letters; none for an empty name.
    static const SceneDefinition* GetSceneByName(const std::string& name);

    static void Describe(ClassBuilder<RoomSettings>& type);
};

}  // namespace TandrelRudivirod::Domain

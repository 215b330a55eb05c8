#include "client/servers/settings/server/room_bundle_settings.h"

#include "client/servers/settings/server/find_by_name.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;

const RoomBundleDefinition* RoomBundleSettings::GetRoomByName(const std::string& name) const {
    if (const auto* room = FindByName(AvailableRooms, name); room || name.empty()) return room;
    for (const RoomBundleDefinition& room : AvailableRooms)
        for (const std::string& other : room.SecondaryName)
            if (EqualsIgnoreCase(other, name)) return &room;
    return nullptr;
}

const SceneBundleDefinition* RoomBundleSettings::GetSceneByName(const std::string& name) const {
    return FindByName(AvailableScenes, name);
}

void SceneBundleDefinition::Describe(ClassBuilder<SceneBundleDefinition>& type) {
    type.Field("name", &SceneBundleDefinition::Name)
        .Field("loading_bundle_name", &SceneBundleDefinition::LoadingBundleName)
        .Field("scene_bundle_names", &SceneBundleDefinition::SceneBundleNames);
}

void RoomBundleDefinition::Describe(ClassBuilder<RoomBundleDefinition>& type) {
    type.Field("name", &RoomBundleDefinition::Name)
        .Field("secondary_name", &RoomBundleDefinition::SecondaryName)
        .Field("loading_bundle_name", &RoomBundleDefinition::LoadingBundleName)
        .Field("room_bundle_names", &RoomBundleDefinition::RoomBundleNames)
        .Field("enabled", &RoomBundleDefinition::Enabled)
        .Field("uses_bundles", &RoomBundleDefinition::UsesBundles);
}

void RoomBundleSettings::Describe(ClassBuilder<RoomBundleSettings>& type) {
    type.With(NameAttribute("room_bundles"))
        .With(SettingAttribute())
        .Field("initial_bundle_name", &RoomBundleSettings::InitialBundleName)
        .Field("available_rooms", &RoomBundleSettings::AvailableRooms)
        .Field("available_scenes", &RoomBundleSettings::AvailableScenes);
}

}  // namespace KestrowLib::Settings

#include "client/servers/settings/server/room_settings.h"

#include "client/servers/settings/server/find_by_name.h"

namespace TandrelRudivirod::Domain {

const SceneDefinition* RoomSettings::GetSceneByName(const std::string& name) {
    return KestrowLib::Settings::FindByName(Current().AvailableScenes, name, &SceneDefinition::SceneName);
}

void ResourceLocations::Describe(ClassBuilder<ResourceLocations>& type) {
    type.Field("tags", &ResourceLocations::Tags)
        .Field("mode", &ResourceLocations::MergeMode)
        .Field("load_in_travel", &ResourceLocations::LoadInTravel);
}

void AddressableResourceSettings::Describe(ClassBuilder<AddressableResourceSettings>& type) {
    type.Field("locations", &AddressableResourceSettings::Locations);
}

void SceneDefinition::Describe(ClassBuilder<SceneDefinition>& type) {
    type.Field("name", &SceneDefinition::SceneName)
        .Field("loading_bundle_name", &SceneDefinition::LoadingBundleName)
        .Field("scene_bundle_names", &SceneDefinition::SceneBundleNames)
        .Field("use_room_customization", &SceneDefinition::UseRoomCustomization)
        .Field("resources", &SceneDefinition::Resources);
}

void RoomSettings::Describe(ClassBuilder<RoomSettings>& type) {
    type.With(NameAttribute("rooms"))
        .With(SettingAttribute())
        .Field("available_scenes", &RoomSettings::AvailableScenes);
}

}  // namespace TandrelRudivirod::Domain

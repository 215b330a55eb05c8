/*
 * Looks a scene or a room up by name in the server's current bundle settings and copies the
 * bundles named there into the travel. Both lookups end in AddBundles, and a name that isn't found
 * leaves the travel untouched.
 */
#include "client/shell/travel/configured_bundles.h"

#include "client/servers/settings/server/room_bundle_settings.h"

namespace KestrowLib::GameBundleHelper {

void AddBundlesFromSceneSettings(TravelConfig& travel) {
    const auto* scene = Settings::RoomBundleSettings::Current().GetSceneByName(travel.SceneName);
    if (scene) AddBundles(scene->LoadingBundleName, scene->SceneBundleNames, travel);
}

void AddBundlesFromRoomSettings(const std::string& roomName, TravelConfig& travel) {
    const auto* room = Settings::RoomBundleSettings::Current().GetRoomByName(roomName);
    if (room) AddBundles(room->LoadingBundleName, room->RoomBundleNames, travel);
}

void AddBundles(const std::string& loadingBundle, const std::vector<std::string>& bundles, TravelConfig& travel) {
    // An empty loading bundle keeps the one set before, as the setter ignores it.
    travel.SetLoadingBundle(loadingBundle);
    for (const std::string& bundle : bundles) travel.AddMasterBundle(bundle);
}

}  // namespace KestrowLib::GameBundleHelper

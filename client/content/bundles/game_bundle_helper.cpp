/*
 * Collects the bundles for a travel by the names that the settings list for a scene or a room.
 * Calls for both can fill the same TravelBundles: master bundles add up without duplicates, while
 * the loading bundle is that of the last call that found its entry.
 */
#include "client/content/bundles/game_bundle_helper.h"

#include <algorithm>

#include "client/settings/server/asset_bundle_server_settings.h"
#include "client/settings/server/room_bundle_settings.h"
#include "engine/culture/culture.h"

namespace KestrowLib {

void TravelBundles::AddMasterBundle(AssetBundleManager::MasterBundle bundle) {
    if (!bundle) return;
    // Compared by name, not by pointer. A scene with a and b, followed by a room with b and c,
    // gives a, b and c.
    const auto isSame = [&](const auto& known) { return known->Name() == bundle->Name(); };
    if (std::ranges::none_of(MasterBundles, isSame)) MasterBundles.push_back(std::move(bundle));
}

namespace GameBundleHelper {
namespace {

void AddBundles(const std::vector<std::string>& names, const std::string& loadingBundle, TravelBundles& travel) {
    for (const std::string& name : names) travel.AddMasterBundle(GetMasterBundle(name));
    // Replaces the loading bundle of an earlier call.
    travel.LoadingBundle = GetMasterBundle(loadingBundle);
}

}  // namespace

std::shared_ptr<Settings::MasterBundleItem> FindMasterBundleWithName(const std::string& masterBundle) {
    auto* settings = Settings::AssetBundleServerSettings::Instance();
    // Missing settings or an empty name give null instead of a lookup.
    if (!settings || masterBundle.empty()) return nullptr;
    // Invariant rules keep the lookup independent of the device's language.
    return settings->FindMasterBundle(engine::Culture::Invariant().ToLower(masterBundle));
}

AssetBundleManager::MasterBundle GetMasterBundle(const std::string& masterBundle) {
    return AssetBundleManager::MasterBundleConfig::CreateOrNull(FindMasterBundleWithName(masterBundle));
}

void AddBundlesFromSceneSettings(const std::string& sceneName, TravelBundles& travel) {
    if (const auto* scene = Settings::RoomBundleSettings::Current().GetSceneByName(sceneName))
        AddBundles(scene->SceneBundleNames, scene->LoadingBundleName, travel);
}

void AddBundlesFromRoomSettings(const std::string& roomName, TravelBundles& travel) {
    if (const auto* room = Settings::RoomBundleSettings::Current().GetRoomByName(roomName))
        AddBundles(room->RoomBundleNames, room->LoadingBundleName, travel);
}

}  // namespace GameBundleHelper
}  // namespace KestrowLib

#include "client/screens/content/bundles/game_bundle_helper.h"

#include "client/servers/settings/server/asset_bundle_server_settings.h"
#include "client/servers/settings/server/room_bundle_settings.h"
#include "engine/culture/culture.h"

namespace KestrowLib::GameBundleHelper {

std::shared_ptr<Settings::MasterBundleItem> FindMasterBundleWithName(const std::string& masterBundle) {
    auto* settings = Settings::AssetBundleServerSettings::Instance();
    if (!settings || masterBundle.empty()) return nullptr;
    return settings->FindMasterBundle(engine::Culture::Invariant().ToLower(masterBundle));
}

AssetBundleManager::MasterBundle GetMasterBundle(const std::string& masterBundle) {
    return AssetBundleManager::MasterBundleConfig::CreateOrNull(FindMasterBundleWithName(masterBundle));
}

void AddBundlesFromSceneSettings(TravelConfig& travel) {
    const auto* scene = Settings::RoomBundleSettings::Current().GetSceneByName(travel.SceneName);
    if (!scene) return;
    for (const std::string& name : scene->SceneBundleNames) travel.AddMasterBundle(name);
    travel.SetLoadingBundle(scene->LoadingBundleName);
}

void AddBundlesFromRoomSettings(const std::string& roomName, TravelConfig& travel) {
    const auto* room = Settings::RoomBundleSettings::Current().GetRoomByName(roomName);
    if (!room) return;
    for (const std::string& name : room->RoomBundleNames) travel.AddMasterBundle(name);
    travel.SetLoadingBundle(room->LoadingBundleName);
}

}  // namespace KestrowLib::GameBundleHelper

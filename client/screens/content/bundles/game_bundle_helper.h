#pragma once

#include <string>

#include "client/screens/content/bundles/asset_bundle_manager.h"
#include "client/shell/travel/travel_config.h"

/// The bundles that the server's settings name for scenes and rooms.
namespace KestrowLib::GameBundleHelper {

/// In any case of letters; none for a name that no inventory has.
std::shared_ptr<Settings::MasterBundleItem> FindMasterBundleWithName(const std::string& masterBundle);
AssetBundleManager::MasterBundle GetMasterBundle(const std::string& masterBundle);

/// Nothing changes for a scene or a room that the settings don't know.
void AddBundlesFromSceneSettings(TravelConfig& travel);
void AddBundlesFromRoomSettings(const std::string& roomName, TravelConfig& travel);

}  // namespace KestrowLib::GameBundleHelper

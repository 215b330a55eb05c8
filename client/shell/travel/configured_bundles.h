#pragma once

#include <string>
#include <vector>

#include "client/shell/travel/travel_config.h"

/// The bundles that the server's settings for all games name for scenes and rooms. Nothing changes for a scene or a
/// room that they don't know.
namespace KestrowLib::GameBundleHelper {

void AddBundlesFromSceneSettings(TravelConfig& travel);
void AddBundlesFromRoomSettings(const std::string& roomName, TravelConfig& travel);
/// The first one is shown while the others come.
void AddBundles(const std::string& loadingBundle, const std::vector<std::string>& bundles, TravelConfig& travel);

}  // namespace KestrowLib::GameBundleHelper

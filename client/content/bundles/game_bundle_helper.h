#pragma once

#include <string>
#include <vector>

#include "client/content/bundles/asset_bundle_manager.h"

namespace KestrowLib {

/// What a travel has to bring before its scene can be shown.
struct TravelBundles {
    AssetBundleManager::MasterBundle LoadingBundle;  ///< of the screen that is shown meanwhile
    std::vector<AssetBundleManager::MasterBundle> MasterBundles;

    /// None is no bundle, and each counts once.
    void AddMasterBundle(AssetBundleManager::MasterBundle bundle);
};

/// The bundles that the server's settings name.
namespace GameBundleHelper {

/// In any case of letters; none for a name that no inventory has.
std::shared_ptr<Settings::MasterBundleItem> FindMasterBundleWithName(const std::string& masterBundle);
AssetBundleManager::MasterBundle GetMasterBundle(const std::string& masterBundle);

/// Nothing changes for a scene or a room that the settings don't know.
void AddBundlesFromSceneSettings(const std::string& sceneName, TravelBundles& travel);
void AddBundlesFromRoomSettings(const std::string& roomName, TravelBundles& travel);

}  // namespace GameBundleHelper
}  // namespace KestrowLib

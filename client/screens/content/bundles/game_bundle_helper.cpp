/*
 * Looks up a master bundle in the server settings by its name in small letters, and wraps it for
 * loading.
 */
#include "client/screens/content/bundles/game_bundle_helper.h"

#include "client/servers/settings/server/asset_bundle_server_settings.h"
#include "engine/culture/culture.h"

namespace KestrowLib::GameBundleHelper {

std::shared_ptr<Settings::MasterBundleItem> FindMasterBundleWithName(const std::string& masterBundle) {
    auto* settings = Settings::AssetBundleServerSettings::Instance();
    if (!settings || masterBundle.empty()) return nullptr;
    return settings->FindMasterBundle(engine::Culture::Invariant().ToLower(masterBundle));
}

AssetBundleManager::MasterBundle GetMasterBundle(const std::string& masterBundle) {
    // Each call makes a new wrapper, so two results for one name are different pointers to the
    // same kind of view.
    return AssetBundleManager::MasterBundleConfig::CreateOrNull(FindMasterBundleWithName(masterBundle));
}

}  // namespace KestrowLib::GameBundleHelper

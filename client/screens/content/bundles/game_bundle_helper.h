#pragma once

#include <string>

#include "client/screens/content/bundles/asset_bundle_manager.h"

/// The bundles that go together under one name.
namespace KestrowLib::GameBundleHelper {

/// In any case of letters; none for a name that no inventory has.
std::shared_ptr<Settings::MasterBundleItem> FindMasterBundleWithName(const std::string& masterBundle);
AssetBundleManager::MasterBundle GetMasterBundle(const std::string& masterBundle);

}  // namespace KestrowLib::GameBundleHelper

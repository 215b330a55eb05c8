/*
 * Records which version of a bundle was fetched under its guid, and asks the bundle manager
 * whether that bundle is loaded at the moment.
 */
#include "client/screens/content/bundles/local_bundle_cache.h"

#include "client/screens/content/bundles/asset_bundle_manager.h"

namespace KestrowLib::Settings {

void LocalBundleCache::Describe(ClassBuilder<LocalBundleCache>& type) {
    type.With(NameAttribute("bundles")).With(SettingAttribute()).Field("bundles", &LocalBundleCache::Bundles);
}

void LocalBundleCache::AddBundle(const BundleItem& bundle) {
    Item item;
    item.BaseName = bundle.BaseName();
    item.Version = bundle.Version();
    // An unknown guid gets a blank item here, which the comparison below then finds different from
    // a real one.
    Item& known = Bundles[bundle.GUID()];
    // Adding the same name and version again stops here, so listeners hear of real changes only.
    if (known == item) return;
    known = item;
    NotifyPropertyChanged(GetPropertyName(&Bundles));
}

bool LocalBundleCache::IsLoaded(const std::string& guid) const {
    const auto item = Bundles.find(guid);
    const auto* manager = AssetBundleManager::Instance();
    return item != Bundles.end() && manager && manager->HasAssetBundle(item->second.BaseName);
}

void LocalBundleCache::Item::Describe(ClassBuilder<Item>& type) {
    type.Field("name", &Item::BaseName).Field("version", &Item::Version);
}

}  // namespace KestrowLib::Settings

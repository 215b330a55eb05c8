/*
 * Binds the lists "bundlesRelease" and "bundlesDevelop" of the "bundle_meta" group to their
 * members, and the keys "guid" and "version" to the fields of each list entry.
 */
#include "client/servers/settings/server/bundle_meta_settings.h"

namespace KestrowLib::Settings {

void BundleMeta::Describe(ClassBuilder<BundleMeta>& type) {
    type.Field("guid", &BundleMeta::GUID).Field("version", &BundleMeta::Version);
}

void BundleMetaSettings::Describe(ClassBuilder<BundleMetaSettings>& type) {
    type.With(NameAttribute("bundle_meta"))
        .With(SettingAttribute())
        .Field("bundlesRelease", &BundleMetaSettings::BundlesRelease)
        .Field("bundlesDevelop", &BundleMetaSettings::BundlesDevelop);
}

}  // namespace KestrowLib::Settings

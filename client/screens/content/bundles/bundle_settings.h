#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/servers/settings/base_settings.h"
#include "client/servers/settings/server/bundle_meta_settings.h"

namespace KestrowLib {

/// What was known of the bundles when the game was built.
class BundleSettings : public BaseSettings<BundleSettings> {
public:
    struct CollectionSettingsEntry : Kestrow::SDK::Serialization::Record<CollectionSettingsEntry> {
        std::vector<std::string> CollectionIdList;

        static void Describe(engine::ClassBuilder<CollectionSettingsEntry>& type);
    };
    CollectionSettingsEntry CollectionSettings;
    std::vector<Settings::BundleMeta> BundleMetaData;

    static void Describe(engine::ClassBuilder<BundleSettings>& type);

    /// In small letters, each once. Nothing when the game came without these settings.
    static std::optional<std::vector<std::string>> GetCollectionIds();
    /// Its place in the list, in any case of letters; -1 when it isn't there.
    int FindBundleMeta(const std::string& bundleGUID) const;
};

}  // namespace KestrowLib

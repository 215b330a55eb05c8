/*
 * Answers two questions from the settings packed with the game: which collections there are, and
 * where a bundle's metadata stands in its list.
 */
#include "client/screens/content/bundles/bundle_settings.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/util/text/string_extensions.h"
#include "engine/assets/packaged_files.h"

namespace KestrowLib {

void BundleSettings::Describe(engine::ClassBuilder<BundleSettings>& type) {
    type.Base<DataAsset>()
        .Field("CollectionSettings", &BundleSettings::CollectionSettings)
        .Field("BundleMetaData", &BundleSettings::BundleMetaData);
}

std::optional<std::vector<std::string>> BundleSettings::GetCollectionIds() {
    // Tested before the instance is asked for, so that a missing file gives no value, which a
    // caller can tell from an empty list of ids.
    if (!engine::PackagedFileExists("settings/BundleSettings.json")) return {};
    std::vector<std::string> ids;
    // Blank ids are dropped, and the order of the first appearances is kept.
    for (const std::string& id : GetInstance().CollectionSettings.CollectionIdList)
        if (!id.empty() && std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
    return Extensions::MiscExt::ToLower(ids);
}

int BundleSettings::FindBundleMeta(const std::string& bundleGUID) const {
    using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;
    const auto meta = std::ranges::find_if(BundleMetaData, [&](const Settings::BundleMeta& candidate) {
        // An entry without a GUID never matches, so a search for an empty one gives -1 instead of
        // the first blank entry.
        return !candidate.GUID.empty() && EqualsIgnoreCase(candidate.GUID, bundleGUID);
    });
    return meta == BundleMetaData.end() ? -1 : int(meta - BundleMetaData.begin());
}

void BundleSettings::CollectionSettingsEntry::Describe(engine::ClassBuilder<CollectionSettingsEntry>& type) {
    type.Field("CollectionIdList", &CollectionSettingsEntry::CollectionIdList);
}

}  // namespace KestrowLib

/*
 * Turns bundle strings into shared items that know their place on disk and on the server.
 * GetOrCreateBundle hands out one item for each string; Parse checks and splits the text, then
 * derives names and paths in a fixed order. SetSource adds the remote address, at once or when the
 * server becomes known.
 */
#include "client/servers/settings/server/bundle_item.h"

#include <algorithm>
#include <unordered_map>

#include "client/base/core/neighbours/i_sprite_toolkit.h"
#include "client/base/util/collections/utils.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/base/util/text/path_utils.h"
#include "engine/app/application.h"
#include "engine/culture/number_text.h"

namespace KestrowLib::Settings {
namespace {

using Utils::CombinePaths;

struct KnownBundles {
    std::unordered_map<std::string, std::shared_ptr<BundleItem>> items;
};

std::vector<std::string> Split(const std::string& text, char separator) {
    // Starts with one part, so empty text gives one empty part. "a@@b" gives "a", "" and "b":
    // empty fields keep their place.
    std::vector<std::string> parts{""};
    for (const char c : text) {
        if (c == separator)
            parts.emplace_back();
        else
            parts.back() += c;
    }
    return parts;
}

/// These become parts of paths.
bool IsSafe(const std::string& part) {
    return part.find_first_of("/\\") == part.npos && part.find("..") == part.npos && part.find('\0') == part.npos;
}

std::string SuffixOf(const BundleItem& item) {
    // CollectionNoPlatforms (1026) includes the bit of Collection (2), hence the second check.
    // Sprite atlases work likewise with 2064 and 16.
    if (item.CheckType(BundleType::Collection) && !item.CheckType(BundleType::CollectionNoPlatforms))
        return "@" + ISpriteToolkit::Current().CurrentPlatform();
    if (item.CheckType(BundleType::SpriteAtlas) && !item.CheckType(BundleType::SpriteAtlasNoPlatforms))
        return ScreenUtils::GetPlatformQuality() == SpriteAtlasQuality::LD ? "@LD" : "@HD";
    return {};
}

}  // namespace

std::vector<engine::EnumValue> EnumNames(BundleType*) {
    // Combined names are sums of flags: CollectionPreInstalled is 1048576 + 2 = 1048578.
    return {{"None", 0},
            {"Collection", 2},
            {"ShoutBank", 4},
            {"Scene", 8},
            {"SpriteAtlas", 16},
            {"Addressable", 32},
            {"CollectionNoPlatforms", 1026},
            {"SpriteAtlasNoPlatforms", 2064},
            {"PreInstalled", 1048576},
            {"CollectionPreInstalled", 1048578},
            {"ShoutBankPreInstalled", 1048580},
            {"ScenePreInstalled", 1048584},
            {"SpriteAtlasPreInstalled", 1048592},
            {"CollectionNoPlatformsPreInstalled", 1049602},
            {"SpriteAtlasNoPlatformsPreInstalled", 1050640}};
}

std::shared_ptr<BundleItem> BundleItem::GetOrCreateBundle(const std::string& externalSource,
                                                          const std::string& bundleString) {
    auto& items = engine::Application::Current().Get<KnownBundles>().items;
    // The key is the whole string, so another version of the same bundle is another item.
    if (const auto known = items.find(bundleString); known != items.end()) {
        known->second->SetSource(externalSource);  // it may have been met before the server was
        return known->second;
    }
    const auto item = std::make_shared<BundleItem>();
    // Throws for a bad string before anything is stored, so the next request fails again instead
    // of finding a half-made item.
    item->Parse(externalSource, bundleString);
    return items[bundleString] = item;
}

void BundleItem::Parse(const std::string& externalSource, const std::string& bundleString) {
    const auto parts = Split(bundleString, SEPARATOR);
    // Checked before the first assignment, so a failure leaves the item as it was.
    if (parts.size() < 3 || parts.size() > 4 || !std::ranges::all_of(parts, IsSafe))
        throw InvalidBundleString("Invalid bundle string of '" + bundleString +
                                  "' expected is something like 'name@guid@version@type', bundle will not be used.");
    guid_ = parts[GUID_INDEX];
    baseName_ = parts[NAME_INDEX];
    const auto version = engine::ParseInt64(parts[VERSION_INDEX]);
    // Text that is no number, or one beyond 32 bits such as 3000000000, becomes version 0.
    version_ = version && std::in_range<std::int32_t>(*version) ? std::int32_t(*version) : 0;
    type_ = parts.size() > TYPE_INDEX ? Utils::EnumFromString<BundleType>(parts[TYPE_INDEX]) : BundleType::None;
    // Needs type_ from the line above, because SuffixOf reads it.
    name_ = baseName_ + SuffixOf(*this);
    FileName = guid_ + ".bundle";
    FolderName = GenerateBundleFolder(name_, guid_);
    LocalPath = Utils::ToSystemPath(
        CombinePaths({engine::Application::Current().Settings().assets, "bundles", FolderName, FileName}));
    // SetSource leaves an existing address alone, so the old one must go first.
    RemoteURL.clear();
    SetSource(externalSource);
}

void BundleItem::SetSource(const std::string& externalSource) {
    // The first address that isn't empty stays; an empty one leaves the item waiting for a later
    // call.
    if (externalSource.empty() || !RemoteURL.empty()) return;
    // name_ is baseName_ plus the suffix, so the rest is "@LD", for example, or nothing.
    const std::string suffix = name_.substr(baseName_.size());
    RemoteURL = Utils::CombineURL(
        {externalSource, GenerateBundleFolder(baseName_, guid_), std::to_string(version_), guid_ + suffix + ".bundle"});
}

}  // namespace KestrowLib::Settings

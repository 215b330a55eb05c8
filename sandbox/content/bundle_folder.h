#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/value.h"

namespace sandbox {

/// A folder that is served as a bundle of content:
///
///     season/bundle.json          {"type": "Collection", "masters": ["lobby"], "labels": ["season"], "keys": [...]}
///     season/sprites/coin.svg     all pictures of a folder become one collection, "definition" in a Collection and
///                                 the bundle's own name in an atlas; sprites.json as in assets/art
///     season/scenes/Season.json, templates/…, sounds/…, texts/…, data/…      as they are
///
/// A change of any file is a new version.
class BundleFolder {
public:
    explicit BundleFolder(std::string path);

    const std::string& Name() const { return name_; }
    /// "name@guid@version@type".
    std::string BundleString() const;
    /// Names in bundle.json under this key.
    std::vector<std::string> List(const std::string& key) const;
    /// Paths of what it holds, without extensions: "templates/card".
    std::vector<std::string> Assets() const;

    /// `suffix` tells how detailed the pictures are: "@1x" … "@4x", "@LD", "@HD" or nothing.
    std::string Pack(const std::string& suffix = {}) const;

private:
    struct File {
        std::string path, content;
    };
    bool IsPicture(const File& file) const;
    void AddSprites(std::vector<std::pair<std::string, std::string>>& files, const std::string& suffix) const;

    std::string path_, name_, guid_;
    engine::Table description_;
    std::vector<File> files_;
    std::int32_t version_ = 1;
};

/// The bundles in a folder, by their names.
std::vector<BundleFolder> BundleFolders(const std::string& folder);
/// Changes when any of them does.
std::string EditionOf(const std::vector<BundleFolder>& bundles);
/// The document that lists them all, as clients read it.
engine::Table BundleInventory(const std::vector<BundleFolder>& bundles);
/// The same by labels, for those who look for content instead of bundles.
engine::Table AddressableCatalog(const std::vector<BundleFolder>& bundles);

}  // namespace sandbox

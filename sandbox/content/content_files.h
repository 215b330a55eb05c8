#pragma once

#include <optional>
#include <string>

namespace sandbox {

struct ContentFile {
    std::string bytes;
    const char* kind;  ///< "image/png"
};

/// The static content by the paths that clients ask for, made of what lies in a folder:
///   content/…                             files, as they are
///   content/shop/coin.svg                 also "shop/coin/mobile/image.png", drawn for the screen that the path names,
///   content/shop/logoEs.svg               and in Spanish "shop/logo/mobile/imageEs.png" and "shop/mobile/logoEs.png"
///   content/pets/dragon.svg               every picture of "pets/dragon/…" that has no file of its own
///   bundles/season/…                      a bundle, see BundleFolder, with the inventory "bundle_inventory.json" and
///                                         the catalogue "addressables/…/catalog.json"
class ContentFiles {
public:
    explicit ContentFiles(std::string data) : data_(std::move(data)) {}

    std::optional<ContentFile> Find(const std::string& path) const;
    /// The picture that the player has chosen, by its path; else a face for each, see DrawFace. Nothing for nobody, an
    /// id below 1.
    std::optional<ContentFile> Avatar(std::int64_t player, int size, const std::string& chosen = {}) const;

    /// The string table "game/texts_es_MX": without one of that culture the language's of another country, else the
    /// English one.
    std::optional<std::string> Texts(const std::string& table) const;

private:
    std::optional<std::string> Read(const std::string& path) const;
    std::optional<ContentFile> FindPicture(const std::string& path) const;
    std::optional<ContentFile> FindBundle(const std::string& path) const;

    std::string data_;
};

}  // namespace sandbox

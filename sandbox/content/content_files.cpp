#include "sandbox/content/content_files.h"

#include <algorithm>

#include "engine/culture/regex.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "engine/gfx/image.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/content/bundle_folder.h"
#include "sandbox/content/faces.h"

namespace sandbox {
namespace {

constexpr char Json[] = "application/json;charset=utf-8";
constexpr char Png[] = "image/png";

const char* KindOf(const std::string& path) {
    static const std::map<std::string, const char*> kinds{{"json", Json},
                                                          {"txt", "text/plain;charset=utf-8"},
                                                          {"png", Png},
                                                          {"jpg", "image/jpeg"},
                                                          {"svg", "image/svg+xml"},
                                                          {"mp3", "audio/mpeg"},
                                                          {"html", "text/html;charset=utf-8"},
                                                          {"css", "text/css;charset=utf-8"},
                                                          {"js", "text/javascript;charset=utf-8"}};
    const auto kind = kinds.find(path.substr(path.rfind('.') + 1));
    return kind == kinds.end() ? "application/octet-stream" : kind->second;
}

std::optional<ContentFile> Draw(const std::string& picture, const std::string& name, float scale) {
    const auto image = engine::Image::Decode(picture, name, scale);
    auto png = image ? image->EncodePng() : std::nullopt;
    if (!png) return {};
    return ContentFile{std::move(*png), Png};
}

}  // namespace

std::optional<std::string> ContentFiles::Read(const std::string& path) const {
    const auto file = engine::PathInside(data_, path);
    if (!file) return {};
    return path.ends_with(".json") ? ReadJsonFile(*file) : engine::ReadWholeFile(*file);
}

std::optional<ContentFile> ContentFiles::Find(const std::string& path) const {
    if (auto file = Read("content/" + path)) return ContentFile{std::move(*file), KindOf(path)};
    if (path.ends_with(".bundle")) return FindBundle(path);
    const auto bundles = [&] { return BundleFolders(data_ + "/bundles"); };
    if (path == "bundle_inventory.json")
        return ContentFile{engine::WriteJson(BundleInventory(bundles())).value(), Json};
    if (path.starts_with("addressables/") && path.ends_with("/catalog.json"))
        return ContentFile{engine::WriteJson(AddressableCatalog(bundles())).value(), Json};
    return FindPicture(path);
}

std::optional<ContentFile> ContentFiles::FindPicture(const std::string& path) const {
    static const engine::Regex own("^(.+)/(mobile|mobilehd|tablethd)/image([A-Z][A-Za-z_]*)?\\.png$");
    static const engine::Regex beside("^(.+/|)(mobile|mobilehd|tablethd)/([^/]+)\\.[a-z]+$");
    auto parts = own.Match(path);
    if (!parts) parts = beside.Match(path);
    if (!parts) return {};
    const std::string name = std::string((*parts)[1]) + std::string((*parts)[3]);
    const float scale = (*parts)[2] == "mobile" ? 1 : (*parts)[2] == "mobilehd" ? 1.5f : 2.5f;
    for (const std::string& file : {name, name.substr(0, name.rfind('/'))})
        for (const char* extension : {".svg", ".png", ".jpg"})
            if (const auto picture = Read("content/" + file + extension)) return Draw(*picture, name, scale);
    return {};
}

/// "season@1a2b/7/1a2b@2x.bundle"
std::optional<ContentFile> ContentFiles::FindBundle(const std::string& path) const {
    static const engine::Regex address("^([^/@]+)@([^/@]+)/([0-9]+)/[^/@]+(@[^/@]+)?\\.bundle$");
    const auto parts = address.Match(path);
    const auto folder = parts ? engine::PathInside(data_ + "/bundles", std::string((*parts)[1])) : std::nullopt;
    if (!folder || !engine::FolderExists(*folder)) return {};
    const BundleFolder bundle(*folder);
    // An older version is gone once the folder has changed.
    std::string asked;
    for (int i = 1; i <= 3; ++i) asked += std::string((*parts)[std::size_t(i)]) + "@";
    if (!(bundle.BundleString() + "@").starts_with(asked)) return {};
    return ContentFile{bundle.Pack(std::string((*parts)[4])), KindOf(path)};
}

std::optional<std::string> ContentFiles::Texts(const std::string& table) const {
    static const engine::Regex cultureOf("^([^/]+)/(.+?)_([A-Za-z]{1,3})(_[A-Za-z]+)?$");
    const std::string folder = "translations/";
    if (auto own = Read(folder + table + ".properties")) return own;
    const auto parts = cultureOf.Match(table);
    const auto tables = parts ? engine::PathInside(data_, folder + std::string((*parts)[1])) : std::nullopt;
    if (!tables) return {};
    for (const std::string_view language : {(*parts)[3], std::string_view("en")})
        for (const std::string& file : engine::FilesIn(*tables))
            if (file.starts_with(std::string((*parts)[2]) + "_" + std::string(language) + "_"))
                return engine::ReadWholeFile(*tables + "/" + file);
    return {};
}

std::optional<ContentFile> ContentFiles::Avatar(std::int64_t player, int size, const std::string& chosen) const {
    const float wanted = float(std::clamp(size, 16, 1024));
    constexpr float ItemSize = 176, FaceSize = 100;
    if (const auto picture = chosen.empty() ? std::nullopt : Read("content/" + chosen + ".svg"))
        return Draw(*picture, "avatar", wanted / ItemSize);
    const auto table = engine::ParseJsonTable(Read("faces.json").value_or(""));
    if (player < 1 || !table) return {};
    return Draw(DrawFace(player, *table), "face", wanted / FaceSize);
}

}  // namespace sandbox

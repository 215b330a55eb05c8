#include "sandbox/content/content_files.h"

#include <algorithm>
#include <array>

#include "engine/culture/regex.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "engine/gfx/image.h"
#include "sandbox/content/bundle_folder.h"

namespace sandbox {
namespace {

constexpr char Json[] = "application/json;charset=utf-8";
constexpr char Png[] = "image/png";

const char* KindOf(const std::string& path) {
    static const std::map<std::string, const char*> kinds{{"json", Json},
                                                          {"txt", "text/plain;charset=utf-8"},
                                                          {"png", Png},
                                                          {"jpg", "image/jpeg"},
                                                          {"mp3", "audio/mpeg"}};
    const auto kind = kinds.find(path.substr(path.rfind('.') + 1));
    return kind == kinds.end() ? "application/octet-stream" : kind->second;
}

std::optional<ContentFile> Draw(const std::string& picture, const std::string& name, float scale) {
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(picture.data());
    const auto image = engine::Image::Decode({bytes, picture.size()}, name, scale);
    auto png = image ? image->EncodePng() : std::nullopt;
    if (!png) return {};
    return ContentFile{std::move(*png), Png};
}

}  // namespace

std::optional<std::string> ContentFiles::Read(const std::string& path) const {
    const auto file = engine::PathInside(data_, path);
    return file ? engine::ReadWholeFile(*file) : std::nullopt;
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
    for (const char* extension : {".svg", ".png", ".jpg"})
        if (const auto picture = Read("content/" + name + extension)) return Draw(*picture, name, scale);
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

ContentFile ContentFiles::Avatar(long long player, int width, int height) {
    static constexpr std::array Skies{"#7FC8F8", "#F9C784", "#B5E48C", "#F28482", "#CDB4DB", "#84DCC6"};
    static constexpr std::array Skins{"#FFDBAC", "#E0AC69", "#C68642", "#8D5524", "#F1C27D"};
    static constexpr std::array Hairs{"#2F1B0C", "#6B4423", "#D4A017", "#A52A2A", "#3A3A3A", "#E8E4D9", "#5A3E85"};
    const auto pick = [&](const auto& colors, long long step) {
        return colors[std::size_t(player / step) % colors.size()];
    };
    const std::string svg =
        std::string("<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"100\" height=\"100\" viewBox=\"0 0 100 100\">") +
        "<rect width=\"100\" height=\"100\" fill=\"" + pick(Skies, 1) + "\"/>" +
        "<ellipse cx=\"50\" cy=\"104\" rx=\"38\" ry=\"30\" fill=\"" + pick(Skies, 7) + "\" stroke=\"#00000033\"/>" +
        "<circle cx=\"50\" cy=\"40\" r=\"29\" fill=\"" + pick(Hairs, 3) + "\"/>" +
        "<circle cx=\"50\" cy=\"48\" r=\"24\" fill=\"" + pick(Skins, 2) + "\"/>" +
        "<circle cx=\"41\" cy=\"47\" r=\"3\" fill=\"#222\"/><circle cx=\"59\" cy=\"47\" r=\"3\" fill=\"#222\"/>" +
        "<path d=\"M40 57 Q50 " + std::to_string(62 + player % 8) + " 60 57\" stroke=\"#222\" stroke-width=\"2.5\" " +
        "fill=\"none\" stroke-linecap=\"round\"/></svg>";
    const float scale = float(std::clamp(std::min(width, height), 16, 1024)) / 100;
    return Draw(svg, "avatar", scale).value();
}

}  // namespace sandbox

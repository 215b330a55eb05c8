#include "sandbox/content/bundle_folder.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/content_bundle.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "engine/gfx/packed_pictures.h"
#include "sandbox/backend/json_reading.h"

namespace sandbox {
namespace {

using engine::Table;
using engine::ValueList;

/// The same for the same bytes, in every run.
std::uint32_t DigestOf(const std::string& bytes, std::uint32_t digest = 2166136261u) {
    for (const char c : bytes) digest = (digest ^ std::uint8_t(c)) * 16777619u;
    return digest;
}

std::string WithoutExtension(const std::string& path) { return path.substr(0, path.rfind('.')); }
std::string Stem(const std::string& path) { return WithoutExtension(path.substr(path.rfind('/') + 1)); }

/// Pixels of the texture for each pixel that a picture was drawn with.
float ScaleFor(const std::string& suffix) {
    static const std::map<std::string, float> scales{
        {"@1x", 1.f}, {"@2x", 1.5f}, {"@4x", 2.5f}, {"@LD", 1.f}, {"@HD", 2.f}};
    const auto scale = scales.find(suffix);
    return scale == scales.end() ? 1.5f : scale->second;
}

template <class Visitor>
void ForEachFile(const std::string& folder, const std::string& prefix, const Visitor& visit) {
    for (const std::string& name : engine::FilesIn(folder)) visit(prefix + name);
    for (const std::string& name : engine::FoldersIn(folder))
        ForEachFile(folder + "/" + name, prefix + name + "/", visit);
}

}  // namespace

BundleFolder::BundleFolder(std::string path) : path_(std::move(path)), name_(path_.substr(path_.rfind('/') + 1)) {
    std::uint32_t digest = DigestOf("");
    ForEachFile(path_, "", [&](const std::string& file) {
        const std::string whole = path_ + "/" + file;
        const std::string content =
            (file.ends_with(".json") ? ReadJsonFile(whole) : engine::ReadWholeFile(whole)).value_or("");
        digest = DigestOf(file + content, digest);
        if (file == "bundle.json") {
            const auto document = engine::ParseJson(content);
            if (const auto* table = document ? document->If<Table>() : nullptr) description_ = *table;
        } else if (file.find('/') != file.npos) {
            files_.push_back({file, content});
        }
    });
    char guid[9];
    std::snprintf(guid, sizeof guid, "%08x", DigestOf(name_));
    guid_ = guid;
    version_ = std::int32_t(digest % 1'000'000'000) + 1;
}

std::string BundleFolder::BundleString() const {
    const auto* type = description_["type"].If<std::string>();
    return name_ + "@" + guid_ + "@" + std::to_string(version_) + (type ? "@" + *type : "");
}

std::vector<std::string> BundleFolder::List(const std::string& key) const {
    std::vector<std::string> names;
    if (const auto* list = description_[key].If<ValueList>())
        for (const auto& name : *list)
            if (const auto* text = name.If<std::string>()) names.push_back(*text);
    return names;
}

std::vector<std::string> BundleFolder::Assets() const {
    std::vector<std::string> assets;
    for (const File& file : files_)
        if (!IsPicture(file)) assets.push_back(WithoutExtension(file.path));
    if (assets.size() < files_.size()) assets.push_back("collections/" + name_);
    return assets;
}

bool BundleFolder::IsPicture(const File& file) const { return file.path.starts_with("sprites/"); }

std::string BundleFolder::Pack(const std::string& suffix) const {
    engine::ContentBundle::Files files;
    for (const File& file : files_)
        if (!IsPicture(file)) files.emplace_back(file.path, file.content);
    AddSprites(files, suffix);
    return engine::ContentBundle::Pack(files);
}

void BundleFolder::AddSprites(engine::ContentBundle::Files& files, const std::string& suffix) const {
    const float scale = ScaleFor(suffix);
    std::vector<engine::PictureFile> pictures;
    Table details;
    for (const File& file : files_) {
        if (!IsPicture(file)) continue;
        if (file.path.ends_with(".json"))
            details = engine::ParseJsonTable(file.content).value_or(Table());
        else
            pictures.push_back({Stem(file.path), file.content, file.path.ends_with(".svg") ? scale : 1});
    }
    constexpr int Side = 2048;
    const auto packed = engine::PackedPictures::Draw(pictures, Side);
    if (packed.pages.empty()) return;  // no picture, or none that can be drawn
    ValueList sprites;
    for (std::size_t i = 0; i < pictures.size(); ++i) {
        const auto& place = packed.places[i];
        if (place.page != 0) continue;  // a collection has one texture
        const auto* own = details[pictures[i].name].If<Table>();
        Table sprite = own ? *own : Table();
        if (const auto* borders = sprite["borders"].If<ValueList>()) {
            ValueList scaled;
            for (const auto& border : *borders) scaled.push_back(border.ToDouble() * pictures[i].scale);
            sprite.Set("borders", scaled);
        }
        sprite.Set("name", pictures[i].name);
        sprite.Set("rect", ValueList{place.x, double(place.y + place.height) - place.content.y, double(place.content.x),
                                     double(place.content.y)});
        const double units = sprite["pixelsPerUnit"].ToDouble();
        sprite.Set("pixelsPerUnit", (units > 0 ? units : 1) * pictures[i].scale);
        sprites.push_back(sprite);
    }
    const auto* type = description_["type"].If<std::string>();
    const bool isAtlas = type && type->find("Atlas") != type->npos;
    const std::string name = "collections/" + (isAtlas ? name_ + (suffix == "@LD" ? suffix : "") : "definition");
    files.emplace_back(name + ".json",
                       engine::WriteJson(Table{{"texture", Stem(name + ".")}, {"sprites", sprites}}).value());
    files.emplace_back(name + ".png", packed.pages.front().EncodePng().value());
}

std::vector<BundleFolder> BundleFolders(const std::string& folder) {
    std::vector<BundleFolder> bundles;
    for (const std::string& name : engine::FoldersIn(folder)) bundles.emplace_back(folder + "/" + name);
    return bundles;
}

std::string EditionOf(const std::vector<BundleFolder>& bundles) {
    std::string all;
    for (const BundleFolder& bundle : bundles) all += bundle.BundleString();
    return std::to_string(DigestOf(all));
}

Table BundleInventory(const std::vector<BundleFolder>& bundles) {
    Table masters;
    ValueList strings;
    for (const BundleFolder& bundle : bundles) {
        for (const std::string& master : bundle.List("masters")) {
            if (!masters[master].IsList()) masters[master] = ValueList();
            masters[master].If<ValueList>()->push_back(std::int64_t(strings.size()));
        }
        strings.push_back(bundle.BundleString());
    }
    return {{"inventory", Table{{"masters", masters}, {"bundles", strings}}}};
}

Table AddressableCatalog(const std::vector<BundleFolder>& bundles) {
    ValueList locations;
    for (const BundleFolder& bundle : bundles) {
        const auto labels = bundle.List("labels");
        if (labels.empty()) continue;
        for (const std::string& asset : bundle.Assets())
            locations.push_back(Table{{"key", Stem(asset + ".")},
                                      {"asset", asset},
                                      {"labels", ValueList(labels.begin(), labels.end())},
                                      {"bundle", bundle.BundleString()}});
    }
    return {{"source", "{backend}/content"}, {"locations", locations}};
}

}  // namespace sandbox

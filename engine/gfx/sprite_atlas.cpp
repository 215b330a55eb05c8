/*
 * Loads a folder's pictures, packs them onto textures and hands them out as sprites that stay the
 * same objects when redrawn. DrawnPictures does the work that needs no atlas: it reads
 * sprites.json and the files, then draws them or takes them from the cache. Use turns its result
 * into textures and sprites. The constructor does both in turn; Follow runs the first on another
 * thread and calls Use itself once that is ready. Background work gets copies or a shared constant
 * result, so it touches no member of the atlas.
 */
#include "engine/gfx/sprite_atlas.h"

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "engine/console/console.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "engine/gfx/packed_pictures.h"
#include "engine/gfx/sprite.h"
#include "engine/gfx/texture.h"

namespace engine {
namespace {

/// The file "sprites.json".
class Details {
public:
    // A missing file is fine and leaves the table empty. The message set beforehand serves for
    // text that is valid JSON but no table.
    explicit Details(const std::string& path) {
        const std::optional<std::string> text = ReadTextFile(path);
        if (!text) return;
        JsonError error{"it must hold a table"};
        const std::optional<Value> value = ParseJson(*text, JsonNumbers::Doubles, &error);
        if (const Table* table = value ? value->If<Table>() : nullptr) {
            table_ = *table;
        } else {
            LogError(path + ":" + std::to_string(error.line) + ": " + error.message);
        }
    }

    const Value& Get(std::string_view picture, std::string_view name) const {
        static const Table none;
        const Table* own = table_[picture].If<Table>();
        return (own ? *own : none)[name];
    }
    bool IsTiled(std::string_view picture) const {
        const bool* tiled = Get(picture, "tiled").If<bool>();
        return tiled && *tiled;
    }
    float Number(std::string_view picture, std::string_view name, float otherwise) const {
        const Value& number = Get(picture, name);
        return number.IsNumber() ? float(number.ToDouble()) : otherwise;
    }
    /// Other names for pictures, with the pictures' own.
    std::map<std::string, std::string> OtherNames() const {
        std::map<std::string, std::string> names;
        for (const auto& [name, details] : table_)
            if (const auto* original = Get(name, "sameAs").If<std::string>()) names[name] = *original;
        return names;
    }
    /// Of a list; 0 where it is too short.
    template <std::size_t Count>
    std::array<float, Count> Numbers(std::string_view picture, std::string_view name,
                                     std::array<float, Count> numbers) const {
        // Without a list the numbers passed in are kept; a short one is filled up with 0, so
        // borders [40, 30] give 40, 30, 0, 0.
        const ValueList* list = Get(picture, name).If<ValueList>();
        for (std::size_t i = 0; list && i < Count; ++i)
            numbers[i] = i < list->size() ? float((*list)[i].ToDouble()) : 0;
        return numbers;
    }

private:
    Table table_;
};

bool IsAtlas(const std::string& subFolder) { return FileExists(subFolder + "/sprites.json"); }

void ListPictures(const std::string& folder, std::vector<std::filesystem::path>& paths) {
    for (const std::string& name : FilesIn(folder)) {
        const std::filesystem::path path = std::filesystem::path(folder) / name;
        const std::string kind = path.extension();
        if (kind == ".svg" || kind == ".png" || kind == ".jpg") paths.push_back(path);
    }
    // A folder with its own sprites.json is skipped with all below it, as its pictures belong to
    // another atlas.
    for (const std::string& name : FoldersIn(folder))
        if (const std::string below = folder + "/" + name; !IsAtlas(below)) ListPictures(below, paths);
}

/// In the order of their names.
std::vector<PictureFile> ReadPictures(const std::string& folder, float scale, const Details& details) {
    std::vector<std::filesystem::path> paths;
    ListPictures(folder, paths);
    if (paths.empty()) LogError("There are no pictures in " + folder);

    // The map sorts by name and finds clashes: of a/card.png and b/card.svg the one listed first
    // stays and the other is logged.
    std::map<std::string, PictureFile> pictures;
    for (const std::filesystem::path& path : paths) {
        const std::string name = path.stem();
        const bool isDrawn = path.extension() == ".svg";
        // An SVG follows the screen's scale; png and jpg keep their pixels and a scale of 1. A
        // file that can't be read goes on as empty text.
        PictureFile picture{name, ReadWholeFile(path).value_or(""), isDrawn ? scale : 1, details.IsTiled(name)};
        if (!pictures.emplace(name, std::move(picture)).second) LogError(path.string() + ": the name is taken");
    }
    std::vector<PictureFile> sorted;
    for (auto& [name, picture] : pictures) sorted.push_back(std::move(picture));
    return sorted;
}

}  // namespace

struct DrawnPictures {
    DrawnPictures(const std::string& folder, float scale, int largestSide, const std::string& cacheFile = "")
        : details(folder + "/sprites.json"), files(ReadPictures(folder, scale, details)) {
        std::optional<PackedPictures> kept;
        if (!cacheFile.empty()) kept = PackedPictures::Load(cacheFile, files);
        isKept = kept.has_value();
        packed = kept ? std::move(*kept) : PackedPictures::Draw(files, largestSide);
    }

    // Must stay before files: members are initialised in this order, and ReadPictures already asks
    // details which pictures are tiled.
    Details details;
    std::vector<PictureFile> files;
    PackedPictures packed;
    bool isKept;  ///< as the cache file has them
};

SpriteAtlas::SpriteAtlas(const std::string& folder, const Options& options)
    : folder_(folder), pixelsPerUnit_(options.pixelsPerUnit), scale_(options.scale) {
    const std::string& path = options.cacheFile;
    const int side = Texture::LargestSide();
    const auto drawn = std::make_shared<const DrawnPictures>(folder, scale_, side, path);
    // Comes before Use, whose sameAs entries may name pictures of these folders.
    FindSubFolders(path);
    Use(*drawn);
    if (path.empty() || drawn->isKept) return;
    std::vector<std::pair<std::string, std::string>> others;
    for (const SubFolder& other : subFolders_) others.emplace_back(other.path, other.cacheFile);
    // The thread shares ownership of drawn and copies the rest. Being a jthread, it is joined when
    // the atlas goes, which may then have to wait for the saving to end.
    saving_ = std::jthread([drawn, path, others, scale = scale_, side] {
        drawn->packed.Save(path, drawn->files);
        for (const auto& [otherFolder, cacheFile] : others) {  // so that whoever opens their screens needn't wait
            const DrawnPictures other(otherFolder, scale, side, cacheFile);
            if (!other.isKept) other.packed.Save(cacheFile, other.files);
        }
    });
}

void SpriteAtlas::FindSubFolders(const std::string& cacheFile) {
    for (const std::string& name : FoldersIn(folder_)) {
        // A cache file "ui" gives the folder "cards" the cache "ui.cards"; no cache here means
        // none there.
        SubFolder found{.path = folder_ + "/" + name, .cacheFile = cacheFile.empty() ? "" : cacheFile + "." + name};
        if (!IsAtlas(found.path)) continue;
        std::vector<std::filesystem::path> pictures;
        ListPictures(found.path, pictures);
        for (const auto& picture : pictures) found.names.push_back(picture.stem());
        for (const auto& [other, original] : Details(found.path + "/sprites.json").OtherNames())
            found.names.push_back(other);
        std::ranges::sort(found.names);
        subFolders_.push_back(std::move(found));
    }
}

void SpriteAtlas::Follow(float scale) {
    for (const SubFolder& other : subFolders_)
        if (other.atlas) other.atlas->Follow(scale);
    // One redraw runs at a time. If the scale goes from 1 to 2 and then to 3 while 2 is being
    // drawn, 2 is shown first and the next call after that starts 3.
    if (redrawing_.valid()) {
        if (redrawing_.wait_for(std::chrono::seconds(0)) == std::future_status::ready) Use(*redrawing_.get());
        return;
    }
    if (scale == scale_) return;
    scale_ = scale;
    redrawing_ = std::async(std::launch::async, [folder = folder_, scale, side = Texture::LargestSide()] {
        return std::make_shared<const DrawnPictures>(folder, scale, side);
    });
}

void SpriteAtlas::Use(const DrawnPictures& drawn) {
    textures_.clear();
    for (const Image& page : drawn.packed.pages) textures_.push_back(std::make_shared<Texture>(folder_, page));
    for (std::size_t i = 0; i < drawn.files.size(); ++i) {
        const PackedPictures::Place& place = drawn.packed.places[i];
        // Without a place on a page no new sprite is made, and one from before keeps its old
        // texture.
        if (place.page < 0) continue;
        const std::string& name = drawn.files[i].name;
        const float scale = drawn.files[i].scale;
        const auto [pivotX, pivotY] = drawn.details.Numbers<2>(name, "pivot", {0.5f, 0.5f});
        const auto [left, bottom, right, top] = drawn.details.Numbers<4>(name, "borders", {});

        Sprite& sprite = Own(name);
        sprite.texture = textures_[std::size_t(place.page)];
        // The content lies at the left and upper edge of its place: with y 10, height 20 and
        // content 18.5 high, the rectangle starts at 11.5.
        sprite.rect = {float(place.x), float(place.y + place.height) - place.content.y, place.content.x,
                       place.content.y};
        sprite.pivot = {pivotX, pivotY};
        // Pixels and pixels per unit grow alike: at 1 per unit, 100 pixels drawn at scale 2 become
        // 200 at 2 per unit and still measure 100 units.
        sprite.pixelsPerUnit = drawn.details.Number(name, "pixelsPerUnit", pixelsPerUnit_) * scale;
        sprite.borders = {left * scale, bottom * scale, right * scale, top * scale};
        // As far as the middle of the margin: beyond it a smaller picture would show its neighbours' edges.
        sprite.margin = drawn.files[i].tiled ? 0 : PackedPictures::Margin / 2.f;
        ++sprite.edition;
    }
    for (const auto& [name, original] : drawn.details.OtherNames()) {
        if (const auto same = Find(original)) {
            Sprite& sprite = Own(name);
            // Copies everything, name included, so the name is put back at once; the order of
            // sprites_ depends on it.
            sprite = *same;
            sprite.name = name;
        } else {
            LogError(folder_ + "/sprites.json: there is no " + original);
        }
    }
}

SpriteAtlas::SpriteList::const_iterator SpriteAtlas::Place(std::string_view name) const {
    return std::lower_bound(sprites_.begin(), sprites_.end(), name,
                            [](const auto& sprite, std::string_view key) { return sprite->name < key; });
}

// Reuses the sprite of that name, so pointers handed out earlier see the new picture; a new one
// goes in where the order stays intact.
Sprite& SpriteAtlas::Own(const std::string& name) {
    const auto place = Place(name);
    if (place != sprites_.end() && (*place)->name == name) return **place;
    const auto sprite = std::make_shared<Sprite>();
    sprite->name = name;
    sprites_.insert(place, sprite);
    return *sprite;
}

std::shared_ptr<const Sprite> SpriteAtlas::Find(std::string_view name) const {
    const auto place = Place(name);
    if (place != sprites_.end() && (*place)->name == name) return *place;
    // The atlas's own names win over those of sub-folders. A sub-folder's atlas is made on the
    // first hit, at the current scale, and loads on the calling thread.
    for (SubFolder& other : subFolders_) {
        if (!std::ranges::binary_search(other.names, name)) continue;
        const Options options{.scale = scale_, .pixelsPerUnit = pixelsPerUnit_, .cacheFile = other.cacheFile};
        if (!other.atlas) other.atlas = std::make_unique<SpriteAtlas>(other.path, options);
        return other.atlas->Find(name);
    }
    return nullptr;
}

}  // namespace engine

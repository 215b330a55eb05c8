/*
 * Turns a skeleton's JSON into parts, skins and animations that refer to parts by index. Load
 * parses the text and hands the root table to Read, which fills parts_ first, because skins and
 * tracks are resolved against it by PartIndex. An entry that names an unknown part is logged and
 * the rest is still read, so one bad name does not cost the whole figure.
 */
#include "engine/anim/skeleton.h"

#include <cstdlib>

#include "engine/assets/packaged_files.h"
#include "engine/console/console.h"
#include "engine/data/json.h"

namespace engine {
namespace {

// A single number counts for both axes, so a scale of 2 becomes {2, 2}; a list of any length but
// two gives the default.
Vec2 ReadPair(const Value& value, Vec2 otherwise) {
    if (value.IsNumber()) return {float(value.ToDouble()), float(value.ToDouble())};
    const auto* list = value.If<ValueList>();
    if (!list || list->size() != 2) return otherwise;
    return {float((*list)[0].ToDouble()), float((*list)[1].ToDouble())};
}

float ReadFloat(const Value& value, float otherwise) { return value.IsNumber() ? float(value.ToDouble()) : otherwise; }

// Anything but text becomes the empty string, which stands for no name, as for a part without a
// sprite.
std::string ReadText(const Value& value) {
    const auto* text = value.If<std::string>();
    return text ? *text : std::string();
}

/// [[time, x, (y,) "Ease"], …]
std::vector<Skeleton::Key> ReadKeys(const Value& value) {
    std::vector<Skeleton::Key> keys;
    const auto* list = value.If<ValueList>();
    for (const Value& entry : list ? *list : ValueList()) {
        const auto* parts = entry.If<ValueList>();
        if (!parts || parts->size() < 2) continue;
        Skeleton::Key key{float((*parts)[0].ToDouble()), {}, Ease::Linear};
        key.value.x = float((*parts)[1].ToDouble());
        // A lone number fills y as well: [0.1, 2, "OutQuad"] gives {2, 2}, an even scale, while
        // angles and alphas use x alone. Keys stay in file order, and the player's ValueAt counts
        // on rising times.
        key.value.y = parts->size() > 2 && (*parts)[2].IsNumber() ? float((*parts)[2].ToDouble()) : key.value.x;
        if (parts->back().IsText()) key.ease = EaseByName(*parts->back().If<std::string>());
        keys.push_back(key);
    }
    return keys;
}

// Entries that are not a list of exactly two are dropped. The order is kept and matters: for
// sprites, the last entry whose time has come wins.
std::vector<std::pair<float, std::string>> ReadNames(const Value& value) {
    std::vector<std::pair<float, std::string>> names;
    const auto* list = value.If<ValueList>();
    for (const Value& entry : list ? *list : ValueList()) {
        const auto* parts = entry.If<ValueList>();
        if (parts && parts->size() == 2) names.emplace_back(float((*parts)[0].ToDouble()), ReadText((*parts)[1]));
    }
    return names;
}

}  // namespace

std::shared_ptr<Skeleton> Skeleton::Load(const std::string& path) {
    const auto text = ReadPackagedFile("skeletons/" + path + ".json");
    if (!text) return nullptr;
    JsonError error;
    const auto document = ParseJson(*text, JsonNumbers::Exact, &error);
    const Table* table = document ? document->If<Table>() : nullptr;
    if (!table) {
        LogError("skeletons/" + path + ".json: line " + std::to_string(error.line) + ": " + error.message);
        return nullptr;
    }
    auto skeleton = std::make_shared<Skeleton>();
    skeleton->Read(*table, "skeletons/" + path + ".json");
    return skeleton;
}

// Finds the first of equal names, or gives -1. While Read is adding parts, it sees just those
// added so far.
int Skeleton::PartIndex(std::string_view name) const {
    for (std::size_t i = 0; i < parts_.size(); ++i)
        if (parts_[i].name == name) return int(i);
    return -1;
}

void Skeleton::Read(const Table& file, const std::string& path) {
    height_ = ReadFloat(file["height"], 1);
    const auto* parts = file["parts"].If<ValueList>();
    for (const Value& entry : parts ? *parts : ValueList()) {
        const auto* data = entry.If<Table>();
        if (!data) continue;
        Part part{ReadText((*data)["name"]), ReadText((*data)["sprite"])};
        const std::string parent = ReadText((*data)["parent"]);
        // A parent has to stand earlier in the file, so its index is below the child's;
        // SkeletonPlayer::Draw needs that to build its matrices in one pass. When the name is not
        // found, the part stays, as a root.
        part.parent = PartIndex(parent);
        if (!parent.empty() && part.parent < 0)
            LogError(path + ": " + part.name + ": there is no part '" + parent + "' before it");
        part.position = ReadPair((*data)["position"], {});
        part.scale = ReadPair((*data)["scale"], {1, 1});
        part.angle = ReadFloat((*data)["angle"], 0);
        part.alpha = ReadFloat((*data)["alpha"], 1);
        parts_.push_back(std::move(part));
    }
    const auto* skins = file["skins"].If<Table>();
    for (const auto& [name, sprites] : skins ? *skins : Table()) {
        Skin skin{name, {}, {}};
        const auto* table = sprites.If<Table>();
        for (const auto& [part, sprite] : table ? *table : Table()) {
            const int index = PartIndex(part);
            const std::string look = ReadText(sprite);
            // A look that starts with # is a tint, its digits read as one hexadecimal number:
            // "#E5484D" becomes 0xE5484D. Any other look is a sprite's name.
            if (index < 0)
                LogError(path + ": skin " + name + ": there is no part '" + part + "'");
            else if (look.starts_with('#'))
                skin.tints.emplace_back(index, Color::Hex(std::uint32_t(std::strtoul(&look[1], nullptr, 16))));
            else
                skin.sprites.emplace_back(index, look);
        }
        skins_.push_back(std::move(skin));
    }
    const auto* animations = file["animations"].If<Table>();
    for (const auto& [name, data] : animations ? *animations : Table())
        if (const auto* table = data.If<Table>()) ReadAnimation(name, *table, path);
}

void Skeleton::ReadAnimation(const std::string& name, const Table& data, const std::string& path) {
    Animation animation{name, ReadFloat(data["duration"], 0), {}, ReadNames(data["events"])};
    const auto* tracks = data["tracks"].If<Table>();
    for (const auto& [part, entry] : tracks ? *tracks : Table()) {
        const auto* keys = entry.If<Table>();
        const int index = PartIndex(part);
        if (!keys || index < 0) {
            LogError(path + ": animation " + name + ": there is no part '" + part + "'");
            continue;
        }
        // The lists stand in the order of Track's members. One that the file lacks comes out
        // empty, and the player then leaves that property of the part alone.
        animation.tracks.push_back({index, ReadKeys((*keys)["position"]), ReadKeys((*keys)["scale"]),
                                    ReadKeys((*keys)["angle"]), ReadKeys((*keys)["alpha"]),
                                    ReadNames((*keys)["sprite"])});
    }
    animations_.push_back(std::move(animation));
}

// The pointer goes into animations_, so it lasts no longer than the skeleton; SkeletonPlayer holds
// a shared_ptr beside the ones it keeps.
const Skeleton::Animation* Skeleton::FindAnimation(std::string_view name) const {
    for (const Animation& animation : animations_)
        if (animation.name == name) return &animation;
    return nullptr;
}

float Skeleton::DurationOf(std::string_view name) const {
    const Animation* animation = FindAnimation(name);
    return animation ? animation->duration : 0;
}

}  // namespace engine

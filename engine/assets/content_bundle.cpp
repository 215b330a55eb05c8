/*
 * Packs files into one run of bytes and opens such bytes again as a ContentBundle. Reading goes
 * from Read through ReadBytes and Check to ReadIndex, and a fault at any step refuses the whole
 * bundle. The entries are views into bytes_, which must stay unchanged as long as the bundle
 * lives. Join then gives the bundle its own prefix and lists it in OpenBundles. PathsOf puts that
 * prefix before the paths it hands to the asset library, and OpenBundles::Find uses it to reach
 * the right bundle.
 */
#include "engine/assets/content_bundle.h"

#include <openssl/evp.h>

#include <algorithm>
#include <array>

#include "engine/assets/data_asset.h"
#include "engine/assets/text_asset.h"
#include "engine/audio/audio_clip.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "engine/gfx/sprite_collection.h"
#include "engine/gfx/texture.h"

namespace engine {
namespace {

// A file is: the mark, the digest of all that follows, the length of the index in four bytes (the lowest first), the
// index [["templates/card.json", 517], …], and the files in its order without anything between them.
constexpr std::string_view Mark = "BUNDLE 1";
constexpr std::size_t DigestSize = 32;
// 8 bytes of mark, 32 of digest and 4 of length: the index begins at byte 44.
constexpr std::size_t Preamble = Mark.size() + DigestSize + 4;

constexpr std::size_t MostBytes = 256 << 20;
// Pack and Check both hold to this, and Check does so before the index is parsed.
constexpr std::size_t MostIndexBytes = 1 << 20;

struct Kind {
    std::string_view folder;
    const Type* type;  ///< none for scenes, which are no assets
};

// Built on first use, not while the program's statics are set up. A folder missing here is refused
// by IsBundlePath, so every entry of a bundle has its row.
const std::array<Kind, 7>& Kinds() {
    static const std::array<Kind, 7> kinds{{{"scenes", nullptr},
                                            {"templates", &TypeOf<SceneObject>()},
                                            {"collections", &TypeOf<SpriteCollection>()},
                                            {"art", &TypeOf<Texture>()},
                                            {"sounds", &TypeOf<AudioClip>()},
                                            {"texts", &TypeOf<TextAsset>()},
                                            {"data", &TypeOf<DataAsset>()}}};
    return kinds;
}

// The 32 raw bytes of a SHA-256, not their hex digits.
std::string Digest(std::string_view bytes) {
    std::array<unsigned char, EVP_MAX_MD_SIZE> digest{};
    EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_sha256(), nullptr);
    return {reinterpret_cast<const char*>(digest.data()), DigestSize};
}

// Without a slash this is the whole path, which is how IsBundlePath notices a bare "art".
std::string_view FolderOf(std::string_view path) { return path.substr(0, path.find('/')); }

/// Below one of the known folders, of plain characters, and not out of it again.
bool IsBundlePath(std::string_view path) {
    // A colon must stay out of paths, because OpenBundles::Find takes the first one for the end of
    // a prefix.
    const auto isPlain = [](char c) {
        return c > ' ' && std::string_view("\\:#*?\"<>|\x7f").find(c) == std::string_view::npos;
    };
    const std::string_view folder = FolderOf(path);
    if (!std::ranges::any_of(Kinds(), [&](const Kind& kind) { return kind.folder == folder; })) return false;
    if (path.ends_with('/') || path.size() > 200 || !std::ranges::all_of(path, isPlain)) return false;
    // "/." refuses "art/../x" as well as hidden files such as "art/.x".
    return path != folder && path.find("//") == path.npos && path.find("/.") == path.npos;
}

// A dot counts only behind the last slash: "art/card.png" becomes "art/card", while
// "art/v1.2/card" stays whole.
std::string_view WithoutExtension(std::string_view path) {
    const std::size_t dot = path.rfind('.');
    return dot == path.npos || path.find('/', dot) != path.npos ? path : path.substr(0, dot);
}

// Only the letters A to Z lose their case; all other bytes must be equal.
bool IsSameName(std::string_view a, std::string_view b) {
    const auto small = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    return std::ranges::equal(a, b, {}, small, small);
}

/// Whether the file is meant by that name, which may leave out its extension.
bool IsNamed(std::string_view path, std::string_view name) {
    // Folders don't count: "templates/ui/Card.json" answers to "card" and "card.json", but not to
    // "ui/card".
    const std::string_view file = path.substr(path.rfind('/') + 1);
    return IsSameName(file, name) || IsSameName(WithoutExtension(file), name);
}

}  // namespace

std::shared_ptr<ContentBundle> ContentBundle::Open(const std::string& file, std::string name, std::string* problem) {
    auto bundle = Read(file, problem);
    if (bundle) bundle->Join(std::move(name));
    return bundle;
}

std::shared_ptr<ContentBundle> ContentBundle::Read(const std::string& file, std::string* problem) {
    std::string trouble;
    FileProblem unreadable;
    auto bytes = ReadWholeFile(file, &unreadable);
    if (!bytes) trouble = unreadable.value_or("there is no such file");
    auto bundle = bytes ? ReadBytes(std::move(*bytes), &trouble) : nullptr;
    if (!bundle && problem) *problem = file + ": " + trouble;
    return bundle;
}

std::shared_ptr<ContentBundle> ContentBundle::ReadBytes(std::string bytes, std::string* problem) {
    std::shared_ptr<ContentBundle> bundle(new ContentBundle);
    // The bytes move in before Check, because the entries it makes point into this very string.
    bundle->bytes_ = std::move(bytes);
    std::string trouble;
    if (bundle->Check(trouble)) return bundle;
    if (problem) *problem = std::move(trouble);
    return nullptr;
}

void ContentBundle::Join(std::string name) {
    // The third joining of a run, under the name "shop", makes the prefix "shop#3:".
    auto& open = Application::Current().Get<OpenBundles>();
    // What was loaded from an earlier bundle of the name isn't what this one has.
    prefix_ = name + "#" + std::to_string(++open.lastNumber_) + ":";
    name_ = std::move(name);
    // Joining again gives a new name and prefix but no second place in the list.
    if (std::ranges::find(open.bundles_, this) == open.bundles_.end()) open.bundles_.push_back(this);
}

// OpenBundles holds plain pointers, so a joined bundle has to take itself off the list. One that
// outlives the application finds no list to leave.
ContentBundle::~ContentBundle() {
    // One that never joined may end on another thread.
    if (!prefix_.empty() && Application::Exists()) std::erase(Application::Current().Get<OpenBundles>().bundles_, this);
}

std::string ContentBundle::Pack(const Files& files) {
    ValueList index;
    std::string content;
    for (const auto& [path, bytes] : files) {
        if (!IsBundlePath(path)) throw EngineException("A bundle has no file '" + path + "'");
        index.push_back(ValueList{path, std::int64_t(bytes.size())});
        content += bytes;
    }
    const std::string text = WriteJson(index).value();
    std::string packed;
    // A length of 517 is written as the bytes 5, 2, 0, 0.
    for (int i = 0; i < 4; ++i) packed += char(text.size() >> (8 * i) & 255);
    packed += text + content;
    if (packed.size() > MostBytes || text.size() > MostIndexBytes) throw EngineException("The bundle is too large");
    // The digest covers length, index and contents, just the range that Check compares.
    return std::string(Mark) + Digest(packed) + packed;
}

// The order of the tests matters: the size is known to hold the whole preamble before digest and
// length are cut out of it, as substr throws when it starts beyond the end.
bool ContentBundle::Check(std::string& problem) {
    const std::string_view all = bytes_;
    if (!all.starts_with(Mark)) {
        problem = "it is no bundle";
    } else if (all.size() < Preamble || all.size() > MostBytes ||
               all.substr(Mark.size(), DigestSize) != Digest(all.substr(Mark.size() + DigestSize))) {
        problem = "it is damaged";
    } else {
        // Puts the four bytes together again, the lowest first. The cast to uint8_t keeps a byte
        // above 127 from turning negative and filling the upper bits.
        std::size_t length = 0;
        for (std::size_t i = 0; i < 4; ++i)
            length |= std::size_t(std::uint8_t(all[Mark.size() + DigestSize + i])) << (8 * i);
        const std::string_view rest = all.substr(Preamble);
        if (length <= rest.size() && length <= MostIndexBytes)
            return ReadIndex(rest.substr(0, length), rest.substr(length), problem);
        problem = "its index is too long";
    }
    return false;
}

bool ContentBundle::ReadIndex(std::string_view index, std::string_view files, std::string& problem) {
    const auto document = ParseJson(index);
    const auto* list = document ? document->If<ValueList>() : nullptr;
    // Set ahead for every way out below, and cleared only when the whole list was read.
    problem = "its index is wrong";
    if (!list) return false;
    for (const Value& value : *list) {
        const auto* entry = value.If<ValueList>();
        const auto* path = entry && entry->size() == 2 ? entry->front().If<std::string>() : nullptr;
        // A malformed entry gets the size -1, so the one test below refuses it, too.
        const std::int64_t size = path ? entry->back().ToInt64() : -1;
        // files shrinks with each entry, so a size is measured against what is left and not
        // against the whole.
        if (size < 0 || std::size_t(size) > files.size() || !IsBundlePath(*path)) return false;
        // Contents follow each other without gaps: with sizes 10 and 5 the second file is bytes 10
        // to 14.
        entries_.push_back({*path, files.substr(0, std::size_t(size))});
        files.remove_prefix(std::size_t(size));
    }
    problem.clear();
    return true;
}

std::vector<std::string> ContentBundle::Paths() const {
    std::vector<std::string> paths;
    for (const Entry& entry : entries_) paths.push_back(entry.path);
    return paths;
}

// Wants the exact path with its extension and case. The view it answers is good only while the
// bundle lives.
std::optional<std::string_view> ContentBundle::Find(std::string_view path) const {
    const auto entry = std::ranges::find(entries_, path, &Entry::path);
    return entry == entries_.end() ? std::nullopt : std::optional(entry->content);
}

std::vector<std::string> ContentBundle::Scenes() const {
    // 7 is the length of "scenes/", so "scenes/town/Shop.json" becomes "town/Shop".
    std::vector<std::string> scenes;
    for (const Entry& entry : entries_)
        if (const auto path = WithoutExtension(entry.path); path.starts_with("scenes/"))
            scenes.emplace_back(path.substr(7));
    return scenes;
}

bool ContentBundle::Contains(std::string_view name) const {
    return std::ranges::any_of(entries_, [&](const Entry& entry) { return IsNamed(entry.path, name); });
}

std::vector<std::string> ContentBundle::PathsOf(const Type& type, std::string_view name) const {
    std::vector<std::string> paths;
    for (const Entry& entry : entries_) {
        // Always finds a row, since ReadIndex let in only paths of known folders.
        const auto kind = std::ranges::find(Kinds(), FolderOf(entry.path), &Kind::folder);
        // Fits in both directions: a base type brings the folders of its derived types, and a
        // derived type brings the folder of its base, where the cast in AssetLibrary::Load sorts
        // out what is something else.
        if (!kind->type || !(type.IsAssignableTo(*kind->type) || kind->type->IsAssignableTo(type))) continue;
        if (!name.empty() && !IsNamed(entry.path, name)) continue;
        const std::string path = prefix_ + std::string(WithoutExtension(entry.path));
        // Files that differ only in their extension share one path here, which is listed once.
        if (std::ranges::find(paths, path) == paths.end()) paths.push_back(path);
    }
    return paths;
}

// Call it after Join: the paths carry the prefix, and what the first call finds is kept, even if
// it is nothing.
const std::vector<std::shared_ptr<SpriteCollection>>& ContentBundle::Collections() {
    if (!collections_) collections_ = LoadAll<SpriteCollection>();
    return *collections_;
}

std::optional<std::string_view> OpenBundles::Find(std::string_view path) const {
    // Without a colon, npos + 1 is 0, so the path below is searched for as a whole.
    const std::size_t colon = path.find(':');
    // In the order of joining, so for a path without prefix the bundle that joined first wins.
    for (const ContentBundle* bundle : bundles_) {
        if (colon != path.npos && path.substr(0, colon + 1) != bundle->prefix_) continue;
        if (const auto content = bundle->Find(path.substr(colon + 1))) return content;
    }
    return {};
}

}  // namespace engine

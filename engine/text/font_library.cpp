/*
 * Turns the font names of each role into a Font, a list of faces in order of preference, and picks
 * the face for a character from it. The FontLibrary constructor lists the font folders once, then
 * AddFace creates one FontFace for each distinct name, shared by the roles that use it. Fonts hold
 * plain pointers to these faces, so they must not outlive the library. Font's constructor opens
 * faces only up to the first that works; later ones open when FaceFor first tries them.
 */
#include "engine/text/font_library.h"

#include <unicode/normalizer2.h>
#include <unicode/uchar.h>

#include <charconv>
#include <cstdlib>
#include <filesystem>

#include "engine/console/console.h"
#include "engine/text/font_face.h"

namespace engine {
namespace {

// The constructor makes sure that this role exists, and Get relies on it.
constexpr std::string_view DefaultRole = "main";

/// Paths by file name. Of equal names the first folder's counts.
std::map<std::string, std::string> ListFiles(const std::vector<std::string>& folders) {
    namespace fs = std::filesystem;
    std::map<std::string, std::string> files;
    for (const std::string& folder : folders) {
        std::error_code error;
        // A folder that doesn't exist sets `error`, which skips the loop; the other folders are
        // still searched.
        fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error);
        for (; !error && entry != fs::recursive_directory_iterator(); entry.increment(error)) {
            // emplace leaves an existing entry alone, which gives earlier folders precedence.
            files.emplace(entry->path().filename().string(), entry->path().string());
        }
    }
    return files;
}

/// With an accent and its letter in one where Unicode has them so: fonts often have only that.
icu::UnicodeString Compose(std::u16string_view character) {
    const icu::UnicodeString text(false, character.data(), int32_t(character.size()));
    // A single code point has nothing to join with. An e followed by U+0301 goes on and becomes
    // the one code point U+00E9.
    if (text.countChar32() < 2) return text;
    UErrorCode status = U_ZERO_ERROR;
    const icu::Normalizer2* const composer = icu::Normalizer2::getNFCInstance(status);
    return U_SUCCESS(status) ? composer->normalize(text, status) : text;
}

bool HasAll(FontFace& face, const icu::UnicodeString& character) {
    for (int32_t i = 0; i < character.length(); i = character.moveIndex32(i, 1)) {
        const UChar32 c = character.char32At(i);
        // Invisible code points such as joiners and variation selectors need no glyph, so lacking
        // them doesn't rule a face out.
        if (!face.Has(char32_t(c)) && !u_hasBinaryProperty(c, UCHAR_DEFAULT_IGNORABLE_CODE_POINT)) return false;
    }
    return true;
}

}  // namespace

Font::Font(std::vector<FontFace*> faces) : faces_(std::move(faces)) {
    std::erase_if(faces_, [](FontFace* face) { return !face; });
    // Opening is the test here: faces before the first that opens are dropped, so the front one is
    // usable and supplies the metrics. If none opens, the list ends up empty and the default
    // lengths stay.
    const auto first = std::ranges::find_if(faces_, &FontFace::Open);
    faces_.erase(faces_.begin(), first);
    if (faces_.empty()) return;
    const FontFace::Metrics metrics = faces_.front()->ReadMetrics();
    ascent_ = metrics.ascent;
    descent_ = metrics.descent;
    lineHeight_ = metrics.ascent + metrics.descent + metrics.gap;
}

FontFace* Font::FaceFor(std::u16string_view character) const {
    if (faces_.empty()) return nullptr;
    const icu::UnicodeString composed = Compose(character);
    for (FontFace* face : faces_) {
        if (HasAll(*face, composed)) return face;
    }
    // No face has the whole character, so the base letter decides and an accent may be lost. An
    // empty text doesn't get here, as HasAll accepts it.
    const auto letter = char32_t(composed.char32At(0));
    const auto found = std::ranges::find_if(faces_, [&](FontFace* face) { return face->Has(letter); });
    return found == faces_.end() ? faces_.front() : *found;
}

std::vector<std::string> FontLibrary::SystemFolders() {
    std::vector<std::string> folders;
    if (const char* home = std::getenv("HOME")) {
        // The user's folders come first, so their files win over system files of the same name.
        folders = {std::string(home) + "/.local/share/fonts", std::string(home) + "/.fonts"};
    }
    folders.insert(folders.end(), {"/usr/local/share/fonts", "/usr/share/fonts"});
    return folders;
}

FontLibrary::FontLibrary(const Table& roles, const std::vector<std::string>& folders) {
    const auto files = ListFiles(folders);
    for (const auto& [role, names] : roles) {
        std::vector<FontFace*> faces;
        const ValueList* const list = names.If<ValueList>();
        for (const Value& name : list ? *list : ValueList{}) {
            // A null for a missing file may go in; Font's constructor takes it out.
            if (const auto* text = name.If<std::string>()) faces.push_back(AddFace(*text, files));
        }
        fonts_.emplace(role, Font(std::move(faces)));
    }
    // Leaves a "main" from the table as it is.
    fonts_.try_emplace(std::string(DefaultRole), Font({}));
}

// Defined here because the header only declares FontFace, and unique_ptr needs the whole type to
// delete it.
FontLibrary::~FontLibrary() = default;

FontFace* FontLibrary::AddFace(const std::string& name, const std::map<std::string, std::string>& files) {
    // The entry is made before the file is looked up. If that fails it stays null, and later
    // requests for the name get null without another warning.
    const auto [place, isNew] = faces_.try_emplace(name);
    if (!isNew) return place->second.get();
    const std::size_t mark = std::min(name.find('#'), name.size());
    const auto file = files.find(name.substr(0, mark));
    if (file == files.end()) {
        LogWarning("The font file " + name.substr(0, mark) + " is not installed; its characters may be missing");
        return nullptr;
    }
    int index = 0;
    // "Sans.ttc#2" has its mark at 8, so the number is read from 9 on. Without a mark the range is
    // empty and the index stays 0.
    std::from_chars(name.data() + std::min(mark + 1, name.size()), name.data() + name.size(), index);
    // The new entry is already counted and entries are not removed, so each face gets a different
    // id, from 1 up.
    place->second = std::make_unique<FontFace>(file->second, index, std::uint32_t(faces_.size()));
    return place->second.get();
}

const Font& FontLibrary::Get(std::string_view role) const {
    const auto found = fonts_.find(role);
    return found != fonts_.end() ? found->second : fonts_.find(DefaultRole)->second;
}

}  // namespace engine

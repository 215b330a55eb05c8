#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/value.h"

namespace engine {

class FontFace;

/// What a role of the program writes with: several font files, of which a character takes the first that has it.
/// Lengths are in parts of the text size, positive, and the same for every script, so that lines keep an even distance.
class Font {
public:
    explicit Font(std::vector<FontFace*> faces);

    float Ascent() const { return ascent_; }    ///< above the base line
    float Descent() const { return descent_; }  ///< below it
    float LineHeight() const { return lineHeight_; }

    /// The file that draws a visible character (a letter with its accents). None when there are no fonts at all.
    FontFace* FaceFor(std::u16string_view character) const;

private:
    std::vector<FontFace*> faces_;
    float ascent_ = 1, descent_ = 0.25f, lineHeight_ = 1.25f;
};

/// Finds the font files by name in the system's font folders and keeps those that are in use open. A file that is
/// missing or broken is logged once and passed over; without any, texts take up room but show nothing.
class FontLibrary {
public:
    /// `roles` is the content of assets/fonts/fonts.json: a list of file names for each role, the first choice first.
    /// "#2" at the end of a name picks a face of a collection. Folders are searched with all that is below them.
    explicit FontLibrary(const Table& roles, const std::vector<std::string>& folders = SystemFolders());
    ~FontLibrary();
    FontLibrary(const FontLibrary&) = delete;
    FontLibrary& operator=(const FontLibrary&) = delete;

    static std::vector<std::string> SystemFolders();

    /// The font of a role; that of "main" for a role that nobody set.
    const Font& Get(std::string_view role) const;

private:
    FontFace* AddFace(const std::string& name, const std::map<std::string, std::string>& files);

    std::map<std::string, std::unique_ptr<FontFace>> faces_;  // by name
    std::map<std::string, Font, std::less<>> fonts_;
};

}  // namespace engine

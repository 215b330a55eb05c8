#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/data/value.h"

namespace engine {

class FontFace;

/// What a role of the program writes with: a list of font files, of which a character takes the first that has it.
/// Lengths are in parts of the text size.
class Font {
public:
    float Ascent() const { return ascent_; }
    float Descent() const { return descent_; }  ///< below the base line, positive
    float LineHeight() const { return lineHeight_; }

private:
    friend class FontLibrary;
    friend class TextLayout;

    std::vector<FontFace*> faces_;
    float ascent_ = 1, descent_ = 0.25f, lineHeight_ = 1.25f;
};

/// Finds the font files by name in the system's font folders and keeps those that are in use open. A file that is
/// missing or broken is reported once and passed over; without any, texts have their length but show nothing.
class FontLibrary {
public:
    using Reporter = Delegate<void(const std::string&)>;

    /// `roles` holds a list of file names for each role, as assets/fonts/fonts.json does: {"main": ["A.ttf",
    /// "B.ttc#2"]}.
    /// "#2" picks a face of a collection. Without folders it searches the system's.
    explicit FontLibrary(const Table& roles, Reporter reporter = {}, std::vector<std::string> folders = {});
    ~FontLibrary();
    FontLibrary(const FontLibrary&) = delete;
    FontLibrary& operator=(const FontLibrary&) = delete;

    /// The font of a role; the first role's for a name that nobody set.
    const Font& Get(std::string_view role) const;

private:
    std::map<std::string, std::unique_ptr<Font>, std::less<>> fonts_;
    std::vector<std::unique_ptr<FontFace>> faces_;
    const Font* first_ = nullptr;
};

}  // namespace engine

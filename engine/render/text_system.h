#pragma once

#include <memory>
#include <vector>

#include "engine/text/font_library.h"
#include "engine/text/glyph_atlas.h"

namespace engine {

class Texture;

/// The fonts and glyphs that all texts of the application share. Measures without a screen, too.
class TextSystem {
public:
    TextSystem();
    ~TextSystem();

    FontLibrary& Fonts() { return fonts_; }
    GlyphAtlas& Glyphs() { return glyphs_; }
    /// The texture of an atlas page, with all glyphs that were added so far.
    const Texture& Page(std::size_t index);

private:
    FontLibrary fonts_;
    GlyphAtlas glyphs_;
    std::vector<std::shared_ptr<Texture>> pages_;
};

}  // namespace engine

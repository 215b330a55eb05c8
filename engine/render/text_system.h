#pragma once

#include "engine/text/font_library.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/glyph_textures.h"

namespace engine {

/// The fonts and glyphs that all texts of the application share. Measures without a screen, too.
class TextSystem {
public:
    TextSystem();

    FontLibrary& Fonts() { return fonts_; }
    GlyphAtlas& Glyphs() { return glyphs_; }
    GlyphTextures& Pages() { return pages_; }

private:
    FontLibrary fonts_;
    GlyphAtlas glyphs_;
    GlyphTextures pages_{glyphs_};
};

}  // namespace engine

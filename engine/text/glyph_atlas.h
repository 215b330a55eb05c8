#pragma once

#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/math/rect.h"

namespace engine {

class FontFace;

/// Where a glyph lies in the atlas. Empty for those that draw nothing, such as a blank.
struct GlyphImage {
    Rect box;  ///< around the pen, y up, in parts of the text size; the soft border included
    Rect uv;   ///< 0 to 1; the smaller v is the upper edge of the glyph
    std::uint16_t page = 0;

    bool IsEmpty() const { return box.width <= 0; }
};

/// The pictures of all glyphs that were ever shown, on a few square pages of one byte for each pixel.
///
/// A pixel holds the distance to the glyph's outline and not how much of it is covered: 128 on the outline, more
/// inside, Spread pixels away the byte ends. So one picture serves every size and stays sharp while a text grows or
/// turns, and an outline, a bolder weight or a soft shadow is the same picture with another threshold. A shader draws
/// it with
///     alpha = clamp((texture(page, uv).r - edge) / width + 0.5, 0, 1)
/// where width is how much the value changes from one screen pixel to the next: `GlyphAtlas::Spread` explains it.
class GlyphAtlas {
public:
    static constexpr int PageSize = 1024;  ///< pixels on each side
    static constexpr int GlyphSize = 48;   ///< pixels for a text size of 1
    static constexpr int Spread = 8;       ///< pixels from the outline to the end of the byte's range, on either side

    GlyphAtlas();
    ~GlyphAtlas();

    /// The glyph's picture, made now if it is new.
    const GlyphImage& Get(FontFace& face, std::uint32_t glyph);

    /// The part of a page that changed since the last call, for its texture.
    struct Change {
        int x = 0, y = 0, width = 0, height = 0;
        const std::uint8_t* pixels = nullptr;  ///< of the first pixel; the next row lies PageSize bytes on
    };
    int PageCount() const;
    /// False when nothing changed.
    bool TakeChange(int page, Change& change);

    /// Between two frames: starts anew when more pages are in use than that. Layouts notice and ask for their glyphs
    /// again.
    void Trim(int pages = 8);
    int Generation() const { return generation_; }

private:
    struct Page;

    std::vector<std::unique_ptr<Page>> pages_;
    std::unordered_map<std::uint64_t, GlyphImage> images_;
    int generation_ = 0;
};

}  // namespace engine

#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/gfx/rect_packer.h"
#include "engine/math/rect.h"

namespace engine {

class FontFace;

/// Where a glyph lies in the atlas. Empty for those that draw nothing, such as a blank.
struct GlyphImage {
    Rect box;  ///< around the pen, y up, in parts of the text size; with room for outlines
    Rect uv;   ///< 0 to 1, y up as in textures
    std::uint16_t page = 0;

    bool IsEmpty() const { return box.width <= 0; }
};

/// The pictures of all glyphs that were ever shown, on a few square pages with one byte for each pixel.
///
/// A pixel holds how far it is from the glyph's edge, not how much of it is covered: half the range on the edge, more
/// inside; Spread pixels away the range ends. So one picture serves every size and stays sharp while a text grows or
/// turns, and an outline or a bolder letter is the same picture with another threshold. The shader "text" draws it.
class GlyphAtlas {
public:
    static constexpr int PageSize = 1024;  ///< pixels on each side
    static constexpr int GlyphSize = 64;   ///< pixels for a text size of 1
    static constexpr int Spread = 8;       ///< the shader's "_Spread"

    /// The threshold that moves a shape's edge outwards by a part of the text size, as far as the range goes.
    static constexpr float EdgeAt(float outwards) {
        return std::max(0.5f - outwards * GlyphSize / (2 * Spread), 0.5f / Spread);
    }

    /// The glyph's picture, made now if it is new.
    const GlyphImage& Get(FontFace& face, std::uint32_t glyph);

    int PageCount() const { return int(pages_.size()); }
    /// Whole rows of a page that changed since they were last taken, for its texture.
    struct Change {
        int y = 0, height = 0;
        const std::uint8_t* pixels = nullptr;
    };
    std::optional<Change> TakeChange(int page);

    /// Between two frames: starts anew when there are more pages than that. Layouts notice and fetch their glyphs
    /// again.
    void Trim(int pages = 8);
    int Generation() const { return generation_; }

private:
    struct Page {
        RectPacker packer{PageSize, PageSize};
        std::vector<std::uint8_t> pixels = std::vector<std::uint8_t>(PageSize * PageSize);
        int changedFrom = 0, changedTo = PageSize;  // all of it, since a texture begins with anything
    };

    GlyphImage Draw(FontFace& face, std::uint32_t glyph);
    RectPacker::Spot FindRoom(int width, int height);

    std::vector<Page> pages_;
    std::unordered_map<std::uint64_t, GlyphImage> images_;
    int generation_ = 0;
};

}  // namespace engine

#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "engine/text/text_style.h"

namespace engine {

class FontLibrary;
class GlyphAtlas;

/// One glyph, or its outline, ready to draw.
struct GlyphQuad {
    Rect rect;
    Rect uv;  ///< in the page, y up as well
    Color color;
    float slant = 0;         ///< how far the upper edge lies to the right of the lower one
    float edge = 0.5f;       ///< the atlas value at which the shape ends; lower is bolder
    std::int32_t index = 0;  ///< of its first character, in UTF-16 units of the plain text
    std::uint16_t page = 0;  ///< of the atlas
};

struct TextLine {
    int start = 0, end = 0;  ///< in UTF-16 units of the plain text
    Rect rect;               ///< as wide as what is written, as high as the line
    float baseline = 0;
};

/// A text broken into lines and placed around the point (0, 0), y up: with the anchor UpperLeft it hangs below and to
/// the right of it. Keeps its result: asking again with the same text and style does nothing and allocates nothing.
class TextLayout {
public:
    explicit TextLayout(FontLibrary& fonts);
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;

    /// Tells whether anything differs from the last call.
    bool Update(std::string_view text, const TextStyle& style);

    /// Shows only what lies within the first UTF-16 units of the plain text; nothing moves by it. -1 = everything.
    void SetVisibleLength(int utf16Units);

    /// What to draw, in this order. Glyphs that the atlas doesn't have yet are added to it.
    std::span<const GlyphQuad> Quads(GlyphAtlas& atlas);
    /// Another number after each call of Quads that gave something new.
    int Version() const;

    /// Around all lines; of no size when there is no text.
    const Rect& Bounds() const;
    std::span<const TextLine> Lines() const;
    /// The size in use: the style's, or what the best fit chose.
    float Size() const;
    /// Whether lines were left out because of `maxLines`, or for want of space.
    bool IsCut() const;
    /// Without tags.
    const std::u16string& PlainText() const;

    /// Where a caret in front of that character stands: its lower end, and its height.
    struct Caret {
        Vec2 position;
        float height = 0;
    };
    Caret CaretAt(int index) const;

private:
    struct Data;
    std::unique_ptr<Data> data_;
};

}  // namespace engine

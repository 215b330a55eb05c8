#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/vec.h"
#include "engine/text/text_style.h"

namespace engine {

class Font;
class FontFace;
struct RichText;

/// How far the edges of bold letters move outwards, in parts of the text size.
constexpr float BoldGrowth = 0.02f;

/// A text as glyphs on one endless line. Everything is measured in text sizes, so that one result serves every size;
/// indices count UTF-16 units of the plain text.
struct ShapedText {
    struct Glyph {
        std::uint32_t id = 0;
        int index = 0;  ///< of the first character that it stands for
        float advance = 0;
        Vec2 offset{};
    };

    /// Characters in a row with the same font, direction and tags.
    struct Run {
        FontFace* face = nullptr;  ///< none without any font
        int start = 0, end = 0;
        int span = 0;                      ///< of the rich text
        std::uint8_t level = 0;            ///< odd from right to left; deeper ones lie inside shallower ones
        float scale = 1;                   ///< against the size of the text
        int firstGlyph = 0, endGlyph = 0;  ///< from left to right
    };

    static constexpr float NoGlyph = -1;

    std::vector<Run> runs;  ///< in the order of reading
    std::vector<Glyph> glyphs;
    std::vector<float> advances;  ///< of the glyphs for each character; NoGlyph where another's glyph stands for it
    std::vector<bool> isStart;    ///< whether a character starts there; true at the end, too
    std::vector<bool> canBreak;   ///< whether a new line may start there
    bool isRightToLeft = false;

    void Shape(const Font& font, const RichText& text, const TextStyle& style);
    float Width(int start, int end) const;

private:
    void FindBreaks(const std::u16string& text);
    void SplitIntoRuns(const Font& font, const RichText& text, const TextStyle& style);
    void ShapeRun(Run& run, const std::u16string& text, bool bold);
    void AddGlyphs(const Run& run, const std::u16string& text, float growth);
    void AddPlaceholders(const Run& run, const std::u16string& text);
};

}  // namespace engine

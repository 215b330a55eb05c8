#pragma once

#include <string>
#include <vector>

namespace engine {

class Font;
struct ShapedText;
struct TextStyle;

/// A text cut into lines. Indices count UTF-16 units; lengths are in parts of `size`.
struct LineBreaks {
    struct Line {
        int start = 0, end = 0;  ///< with the blanks and the line end that close it
        int textEnd = 0;         ///< without them
        float width = 0;
        float scale = 1;  ///< of its largest letters
    };

    std::vector<Line> lines;  ///< at least one
    float size = 0;           ///< the style's, or the largest that fits
    float height = 0;
    bool isCut = false;  ///< there were more lines than the style or the space allows
};

LineBreaks BreakIntoLines(const ShapedText& shaped, const std::u16string& text, const Font& font,
                          const TextStyle& style);

}  // namespace engine

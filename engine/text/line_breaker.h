#pragma once

#include <string>
#include <vector>

#include "engine/text/text_style.h"

namespace engine {

class Font;
struct ShapedText;

/// Cuts a shaped text into lines, at the size that its style asks for or at the largest that fits.
class LineBreaker {
public:
    /// Indices count UTF-16 units. Lengths are in text sizes.
    struct Line {
        int start = 0, end = 0;  ///< with the blanks and the line end that close it
        int textEnd = 0;         ///< without them
        float width = 0;
        float scale = 1;  ///< of its largest letters
    };

    void Break(const ShapedText& shaped, const std::u16string& text, const Font& font, const TextStyle& style);

    const std::vector<Line>& Lines() const { return lines_; }  ///< at least one
    float Size() const { return size_; }
    /// From the top of the first line to the bottom of the last, in text sizes.
    float Height() const { return height_; }
    /// Whether there are more lines than the style allows; they aren't in Lines.
    bool IsCut() const { return isCut_; }

private:
    bool Fits(float size);
    bool BreakAt(float width);
    void AddLine(int start, int end);
    float MeasureHeight() const;

    const ShapedText* shaped_ = nullptr;  // these four during Break only
    const std::u16string* text_ = nullptr;
    const Font* font_ = nullptr;
    const TextStyle* style_ = nullptr;

    std::vector<Line> lines_;
    float size_ = 0, height_ = 0;
    bool isCut_ = false;
};

}  // namespace engine

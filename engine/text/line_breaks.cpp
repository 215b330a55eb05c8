/*
 * Computes the lines, size and height of a shaped text in one call, BreakIntoLines, which uses a
 * LineBreaker once and discards it. Run starts at the wanted size and halves its way between that
 * and the smallest if it doesn't fit. Each try goes through Fits and replaces lines_, so Run
 * repeats the chosen size before it drops surplus lines. The height is that of the lines that
 * remain.
 */
#include "engine/text/line_breaks.h"

#include <unicode/uchar.h>

#include <limits>

#include "engine/text/font_library.h"
#include "engine/text/shaped_text.h"
#include "engine/text/text_style.h"

namespace engine {
namespace {

constexpr float SmallestSize = 1e-3f;
constexpr float Rounding = 1e-4f;  // how much longer than its space a line may be
constexpr float Overhang = 1.2f;   // how much higher than its space a text may be, in parts of that
constexpr int FitSteps = 8;        // halvings of the range of sizes

// Holds references to the caller's objects, and Run moves the lines out, so it is meant for one
// run within their lifetime.
class LineBreaker {
public:
    LineBreaker(const ShapedText& shaped, const std::u16string& text, const Font& font, const TextStyle& style)
        : shaped_(shaped), text_(text), font_(font), style_(style) {}

    LineBreaks Run();

private:
    bool Fits(float size);
    bool BreakAt(float width);
    void AddLine(int start, int end);
    float Height() const;

    const ShapedText& shaped_;
    const std::u16string& text_;
    const Font& font_;
    const TextStyle& style_;
    std::vector<LineBreaks::Line> lines_;
};

LineBreaks LineBreaker::Run() {
    float size = std::max(style_.size, SmallestSize);
    // Without a smallest size below the wanted one, the lines of this first try stand even if they
    // don't fit.
    if (!Fits(size) && style_.minSize > 0 && style_.minSize < size) {
        float tooLarge = size;
        size = style_.minSize;
        for (int i = 0; i < FitSteps; ++i) {
            // `size` moves up to sizes that fit and `tooLarge` down to those that don't. If none
            // fits, `size` stays at the smallest.
            const float middle = (size + tooLarge) / 2;
            (Fits(middle) ? size : tooLarge) = middle;
        }
        Fits(size);
    }
    const std::size_t count = lines_.size();
    if (style_.maxLines > 0 && int(count) > style_.maxLines) lines_.resize(std::size_t(style_.maxLines));
    if (style_.minSize > 0 && style_.space.y > 0)
        while (lines_.size() > 1 && Height() * size > style_.space.y * Overhang) lines_.pop_back();
    const bool isCut = lines_.size() < count;
    // Measured before the return, which moves the lines away.
    const float height = Height();
    return {std::move(lines_), size, height, isCut};
}

bool LineBreaker::Fits(float size) {
    const Vec2 space = style_.space;
    // Must come first, since the count and height below are those of the lines it makes. A cut
    // word counts as not fitting, which makes Run try smaller sizes.
    const bool wordsKept = BreakAt(space.x > 0 ? space.x / size : std::numeric_limits<float>::infinity());
    return wordsKept && (style_.maxLines <= 0 || int(lines_.size()) <= style_.maxLines) &&
           (space.y <= 0 || Height() * size <= space.y + Rounding);
}

/// False when a word had to be cut.
bool LineBreaker::BreakAt(float width) {
    lines_.clear();
    const int length = int(text_.size());
    bool wordsKept = true;
    int start = 0, chance = 0;  // `chance`: the last place where this line may end
    float sum = 0;
    for (int i = 0; i < length; ++i) {
        const char16_t c = text_[std::size_t(i)];
        if (shaped_.canBreak[std::size_t(i)]) chance = i;
        sum += shaped_.Width(i, i + 1);
        int end = start;
        if (c == '\n') {
            end = i + 1;
        } else if (sum > width + Rounding && i > start && !u_isUWhiteSpace(c)) {
            wordsKept = wordsKept && chance > start;
            // A chance at or before the line's start is left from an earlier line or would make an
            // empty one, so the word is cut here instead.
            end = chance > start ? chance : i;
        }
        if (end == start) continue;
        AddLine(start, end);
        start = end;
        i = end - 1;
        sum = 0;
    }
    // A text that ends in a line end gets an empty last line from this.
    AddLine(start, length);
    return wordsKept;
}

void LineBreaker::AddLine(int start, int end) {
    LineBreaks::Line line{start, end, end};
    while (line.textEnd > start && u_isUWhiteSpace(text_[std::size_t(line.textEnd) - 1])) --line.textEnd;
    // Blanks at the end don't count, so a line of blanks alone has width 0.
    line.width = shaped_.Width(start, line.textEnd);
    float scale = 0;
    for (const ShapedText::Run& run : shaped_.runs) {
        // Takes each run that shares a unit with the line, its closing blanks included. An empty
        // last line meets none and keeps scale 1.
        if (run.start < end && run.end > start) scale = std::max(scale, run.scale);
    }
    if (scale > 0) line.scale = scale;
    lines_.push_back(line);
}

float LineBreaker::Height() const {
    float height = font_.Ascent() * lines_.front().scale + font_.Descent() * lines_.back().scale;
    for (std::size_t i = 1; i < lines_.size(); ++i) {
        // Each further line adds its own scale's distance, so a line with large letters moves away
        // from the one above it.
        height += font_.LineHeight() * style_.lineSpacing * lines_[i].scale;
    }
    return height;
}

}  // namespace

LineBreaks BreakIntoLines(const ShapedText& shaped, const std::u16string& text, const Font& font,
                          const TextStyle& style) {
    return LineBreaker(shaped, text, font, style).Run();
}

}  // namespace engine

/*
 * Breaks a shaped text into lines and, if the style allows, searches for a smaller size at which
 * it fits. Break tries sizes through Fits, which has BreakAt rebuild lines_ and then checks words,
 * line count and height. Whatever size was tried last determines lines_ and size_, so Break ends
 * its search with one more call.
 */
#include "engine/text/line_breaker.h"

#include <unicode/uchar.h>

#include <limits>

#include "engine/text/font_library.h"
#include "engine/text/shaped_text.h"

namespace engine {
namespace {

constexpr float SmallestSize = 1e-3f;
constexpr float Rounding = 1e-4f;  // how much longer than its space a line may be
constexpr int FitSteps = 8;        // halvings of the range of sizes

}  // namespace

void LineBreaker::Break(const ShapedText& shaped, const std::u16string& text, const Font& font,
                        const TextStyle& style) {
    shaped_ = &shaped;
    text_ = &text;
    font_ = &font;
    style_ = &style;
    // Keeps the division by the size in Fits away from zero.
    const float largest = std::max(style.size, SmallestSize);
    if (!Fits(largest) && style.minSize > 0 && style.minSize < largest) {
        // `tooLarge` has failed; `fitting` starts as the smallest size untested and is used even
        // if nothing fits. From 20 to 40, eight halvings leave a gap of about 0.08.
        float fitting = style.minSize, tooLarge = largest;
        for (int i = 0; i < FitSteps; ++i) {
            const float middle = (fitting + tooLarge) / 2;
            (Fits(middle) ? fitting : tooLarge) = middle;
        }
        // The last size tried may have been too large, so the lines are made again for the chosen
        // one.
        Fits(fitting);
    }
    isCut_ = style.maxLines > 0 && int(lines_.size()) > style.maxLines;
    if (isCut_) lines_.resize(std::size_t(style.maxLines));
    height_ = MeasureHeight();
}

bool LineBreaker::Fits(float size) {
    size_ = size;
    const Vec2 space = style_->space;
    // Widths are in text sizes: 300 at size 20 leaves 15. Without a width, only line ends break.
    const bool wordsKept = BreakAt(space.x > 0 ? space.x / size : std::numeric_limits<float>::infinity());
    return wordsKept && (style_->maxLines <= 0 || int(lines_.size()) <= style_->maxLines) &&
           (space.y <= 0 || MeasureHeight() * size <= space.y + Rounding);
}

/// False when a word had to be cut.
bool LineBreaker::BreakAt(float width) {
    lines_.clear();
    const int length = int(text_->size());
    bool wordsKept = true;
    int start = 0, chance = 0;  // `chance`: the last place where this line may end
    float sum = 0;
    for (int i = 0; i < length; ++i) {
        const char16_t c = (*text_)[std::size_t(i)];
        if (shaped_->canBreak[std::size_t(i)]) chance = i;
        sum += shaped_->Width(i, i + 1);
        int end = start;
        if (c == '\n') {
            // Blanks may hang over the edge without starting a new line. `i > start` gives each
            // line at least one unit, so even a tiny width makes progress.
            end = i + 1;
        } else if (sum > width + Rounding && i > start && !u_isUWhiteSpace(c)) {
            wordsKept = wordsKept && chance > start;
            end = chance > start ? chance : i;
        }
        if (end == start) continue;
        AddLine(start, end);
        start = end;
        // Goes back to the new line's start, so units after the break are measured again.
        i = end - 1;
        sum = 0;
    }
    // Also runs for an empty text or after a final line end, so there is at least one line, as
    // MeasureHeight needs.
    AddLine(start, length);
    return wordsKept;
}

void LineBreaker::AddLine(int start, int end) {
    Line line{start, end, end};
    while (line.textEnd > start && u_isUWhiteSpace((*text_)[std::size_t(line.textEnd) - 1])) --line.textEnd;
    line.width = shaped_->Width(start, line.textEnd);
    float scale = 0;
    for (const ShapedText::Run& run : shaped_->runs) {
        if (run.start < end && run.end > start) scale = std::max(scale, run.scale);
    }
    if (scale > 0) line.scale = scale;
    lines_.push_back(line);
}

float LineBreaker::MeasureHeight() const {
    // Three lines of scale 1 with ascent 1, descent 0.25, line height 1.25 and spacing 1 give 1.25
    // + 2 * 1.25 = 3.75.
    float height = font_->Ascent() * lines_.front().scale + font_->Descent() * lines_.back().scale;
    for (std::size_t i = 1; i < lines_.size(); ++i) {
        height += font_->LineHeight() * style_->lineSpacing * lines_[i].scale;
    }
    return height;
}

}  // namespace engine

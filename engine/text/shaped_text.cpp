/*
 * Turns plain text and its spans into glyphs with widths per character. Shape finds the places
 * where characters and lines may start, splits the text into runs of one font, span and direction
 * level, and lets HarfBuzz shape each run, or sets placeholders where there is no font. The order
 * is fixed: the runs need isStart, and the glyphs need the runs. The ICU iterators and the
 * HarfBuzz buffer are shared by all calls, so two threads must not shape at once.
 */
#include "engine/text/shaped_text.h"

#include <hb.h>
#include <unicode/brkiter.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>

#include <memory>

#include "engine/text/font_face.h"
#include "engine/text/font_library.h"
#include "engine/text/rich_text.h"
#include "engine/text/text_direction.h"

namespace engine {
namespace {

constexpr float AdvanceWithoutFont = 0.5f;
constexpr float UnitsToSize = 1.f / FontFace::UnitsPerSize;

using BreakIteratorFactory = icu::BreakIterator* (*)(const icu::Locale&, UErrorCode&);

// The root locale makes the breaks independent of the user's language.
std::unique_ptr<icu::BreakIterator> MakeBreakIterator(BreakIteratorFactory make) {
    UErrorCode status = U_ZERO_ERROR;
    return std::unique_ptr<icu::BreakIterator>(make(icu::Locale::getRoot(), status));
}

/// Marks every place where the iterator stops.
void Mark(icu::BreakIterator& iterator, const std::u16string& text, std::vector<bool>& marks) {
    // One more than the text has units, because the iterator stops at the end too. SplitIntoRuns
    // needs that last mark to end its search.
    marks.assign(text.size() + 1, false);
    iterator.setText(icu::UnicodeString(false, text.data(), int32_t(text.size())));
    for (int32_t i = iterator.first(); i != icu::BreakIterator::DONE; i = iterator.next()) marks[std::size_t(i)] = true;
}

UBiDiLevel BaseLevel(const std::u16string& text, TextDirection direction) {
    // The comparison gives level 1 from right to left, otherwise 0. Text that stays Auto, such as
    // digits alone, thus counts as left to right.
    return (direction == TextDirection::Auto ? DirectionOf(text) : direction) == TextDirection::RightToLeft;
}

std::vector<UBiDiLevel> FindLevels(const std::u16string& text, UBiDiLevel base) {
    const std::unique_ptr<UBiDi, decltype(&ubidi_close)> bidi(ubidi_open(), &ubidi_close);
    UErrorCode status = U_ZERO_ERROR;
    ubidi_setPara(bidi.get(), text.data(), int32_t(text.size()), base, nullptr, &status);
    const UBiDiLevel* const levels = ubidi_getLevels(bidi.get(), &status);
    // ICU calls do nothing once the status holds a failure, so one check serves both. The whole
    // text then gets the base level.
    if (U_FAILURE(status)) return std::vector<UBiDiLevel>(text.size(), base);
    return {levels, levels + text.size()};
}

/// Glyphs have one colour here: of "a waving hand, dark" the hand is left, not a patterned square beside it.
void HideSkinTones(hb_buffer_t& buffer) {
    constexpr hb_codepoint_t Lightest = 0x1F3FB, Darkest = 0x1F3FF, Unseen = 0xFE0F;
    unsigned int count = 0;
    hb_glyph_info_t* const letters = hb_buffer_get_glyph_infos(&buffer, &count);
    // This must run before shaping, while codepoint still holds characters and not glyph ids. A
    // tone with no fitting letter before it stays visible.
    for (unsigned int i = 1; i < count; ++i) {
        const hb_codepoint_t letter = letters[i].codepoint, before = letters[i - 1].codepoint;
        if (letter < Lightest || letter > Darkest) continue;
        if (u_hasBinaryProperty(UChar32(before), UCHAR_EMOJI_MODIFIER_BASE)) letters[i].codepoint = Unseen;
    }
}

}  // namespace

void ShapedText::Shape(const Font& font, const RichText& text, const TextStyle& style) {
    runs.clear();
    glyphs.clear();
    advances.assign(text.plain.size(), NoGlyph);
    // Line ends get no glyph later. With 0 instead of NoGlyph they count as characters of their
    // own, not as part of the one before.
    for (std::size_t i = 0; i < advances.size(); ++i) {
        if (text.plain[i] == '\n') advances[i] = 0;
    }
    isRightToLeft = BaseLevel(text.plain, style.direction) == 1;
    FindBreaks(text.plain);
    SplitIntoRuns(font, text, style);
    for (Run& run : runs) ShapeRun(run, text.plain, style.bold || text.spans[std::size_t(run.span)].bold);
}

float ShapedText::Width(int start, int end) const {
    float width = 0;
    // NoGlyph is -1 and must not shorten the sum: 0.6, -1 and 0.5 give 1.1.
    for (int i = start; i < end; ++i) width += std::max(advances[std::size_t(i)], 0.f);
    return width;
}

void ShapedText::FindBreaks(const std::u16string& text) {
    // Made at the first call and kept. These stops enclose what a reader sees as one character,
    // such as a letter with its accents.
    static const auto characters = MakeBreakIterator(&icu::BreakIterator::createCharacterInstance);
    static const auto lines = MakeBreakIterator(&icu::BreakIterator::createLineInstance);
    Mark(*characters, text, isStart);
    Mark(*lines, text, canBreak);
}

void ShapedText::SplitIntoRuns(const Font& font, const RichText& text, const TextStyle& style) {
    const std::u16string& plain = text.plain;
    const auto levels = FindLevels(plain, isRightToLeft);
    const int length = int(plain.size());
    int span = 0;
    for (int start = 0, end = 0; start < length; start = end) {
        // Goes on to the end of the visible character, so a run never cuts one. A span that begins
        // inside a character takes effect from the next one.
        do ++end;
        while (!isStart[std::size_t(end)]);
        while (span + 1 < int(text.spans.size()) && text.spans[std::size_t(span) + 1].start <= start) ++span;

        // Blanks have no looks of their own: they stay with their neighbour, so that it keeps its joints and spacing.
        const char16_t first = plain[std::size_t(start)];
        const bool stays = !runs.empty() && u_isUWhiteSpace(first) && runs.back().face && runs.back().face->Has(first);
        FontFace* const face =
            stays ? runs.back().face
                  : font.FaceFor(std::u16string_view(plain).substr(std::size_t(start), std::size_t(end - start)));

        const std::uint8_t level = levels[std::size_t(start)];
        // Only the last run can grow, so the runs cover the text without gaps and in reading
        // order.
        if (!runs.empty() && runs.back().face == face && runs.back().span == span && runs.back().level == level) {
            runs.back().end = end;
            continue;
        }
        const auto size = text.spans[std::size_t(span)].size;
        // A size of 30 in a style of 20 gives 1.5. A style without a size gives 1 and avoids the
        // division by zero.
        runs.push_back({.face = face,
                        .start = start,
                        .end = end,
                        .span = span,
                        .level = level,
                        .scale = size && style.size > 0 ? *size / style.size : 1});
    }
}

void ShapedText::ShapeRun(Run& run, const std::u16string& text, bool bold) {
    run.firstGlyph = int(glyphs.size());
    if (run.face)
        AddGlyphs(run, text, bold ? BoldGrowth * run.scale : 0);
    else
        AddPlaceholders(run, text);
    run.endGlyph = int(glyphs.size());
    for (int i = run.firstGlyph; i < run.endGlyph; ++i) {
        const Glyph& glyph = glyphs[std::size_t(i)];
        // Glyphs of the same index add up: NoGlyph counts as 0, then 0.4 and 0.1 make 0.5. Units
        // that no glyph names keep NoGlyph.
        float& advance = advances[std::size_t(glyph.index)];
        advance = std::max(advance, 0.f) + glyph.advance;
    }
}

void ShapedText::AddGlyphs(const Run& run, const std::u16string& text, float growth) {
    static const std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> shared(hb_buffer_create(),
                                                                                   &hb_buffer_destroy);
    hb_buffer_t* const buffer = shared.get();
    // The buffer still holds the run before, and its direction.
    hb_buffer_clear_contents(buffer);
    // It sees the neighbours as well: letters join across a change of colour.
    hb_buffer_add_utf16(buffer, reinterpret_cast<const std::uint16_t*>(text.data()), int(text.size()),
                        unsigned(run.start), run.end - run.start);
    // Set before the guess, which fills in only what is missing, here script and language.
    hb_buffer_set_direction(buffer, run.level & 1 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(buffer);
    HideSkinTones(*buffer);
    hb_shape(run.face->Shaper(), buffer, nullptr, 0);

    unsigned int count = 0;
    const hb_glyph_info_t* const infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* const places = hb_buffer_get_glyph_positions(buffer, &count);
    const float unit = UnitsToSize * run.scale;
    for (unsigned int i = 0; i < count; ++i) {
        // Clusters are indices into the whole text, not into the run, because the whole text was
        // handed over.
        if (text[infos[i].cluster] == '\n') continue;
        const float advance = float(places[i].x_advance) * unit;
        const Vec2 offset = Vec2{float(places[i].x_offset), float(places[i].y_offset)} * unit;
        // Bold letters grow on both sides: an advance of 0.5 with a growth of 0.02 becomes 0.54,
        // and the glyph moves 0.02 to the right. Marks without an advance stay without one.
        const float grown = advance > 0 ? growth : 0;
        glyphs.push_back({infos[i].codepoint, int(infos[i].cluster), advance + 2 * grown, offset + Vec2{grown, 0}});
    }
}

/// Room for a text that no font can show.
void ShapedText::AddPlaceholders(const Run& run, const std::u16string& text) {
    for (int i = run.start; i < run.end; ++i) {
        // One placeholder for each visible character; its other units keep NoGlyph, as with real
        // glyphs.
        const bool shows = isStart[std::size_t(i)] && text[std::size_t(i)] != '\n';
        if (shows) glyphs.push_back({.index = i, .advance = AdvanceWithoutFont * run.scale});
    }
    // HarfBuzz delivers glyphs from left to right also for right-to-left runs, so the placeholders
    // are turned round to match.
    if (run.level & 1) std::reverse(glyphs.begin() + run.firstGlyph, glyphs.end());
}

}  // namespace engine

/*
 * Places shaped glyphs, lines and carets around an anchor and makes quads for drawing from them.
 * Update leads from the source to the places: parse, shape, break into lines, shorten if cut,
 * Place. Quads waits until it is asked, because it needs the atlas; quadsGeneration tells whether
 * the last ones still hold. Shaped measures are in text sizes and become lengths here through
 * breaks.size. The y axis points up, so baselines fall from line to line.
 */
#include "engine/text/text_layout.h"

#include <unicode/ubidi.h>
#include <unicode/uchar.h>

#include <limits>
#include <vector>

#include "engine/text/font_library.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/line_breaks.h"
#include "engine/text/rich_text.h"
#include "engine/text/shaped_text.h"

namespace engine {
namespace {

constexpr float ItalicSlope = 0.2f;

/// A part of a run that lies on one line.
struct Piece {
    int run, start, end;
};

struct PlacedGlyph {
    FontFace* face;
    std::uint32_t id;
    int index, span;
    float size;
    Vec2 position;
};

/// 0, 0.5 or 1: left to right, and top to bottom.
Vec2 AnchorPoint(TextAnchor anchor) { return {float(int(anchor) % 3) * 0.5f, float(int(anchor) / 3) * 0.5f}; }

}  // namespace

// The places refer to text and shaped by index, so whoever shapes anew must call Place afterwards.
struct TextLayout::Data {
    explicit Data(FontLibrary& fonts) : fonts(fonts) {}

    void EndWithEllipsis();
    void Place();
    void PlaceLine(const LineBreaks::Line& line, Vec2 pen);
    void CollectPieces(const LineBreaks::Line& line);
    float PlacePiece(const Piece& piece, Vec2 pen);
    void PlaceCarets(const Piece& piece, int index, float x);
    void MakeQuads(GlyphAtlas& atlas, float grow, const Color* color);

    FontLibrary& fonts;
    const Font* font = nullptr;
    std::string source;
    TextStyle style;
    // Until the first Update. Without it, an empty text in the default style would look unchanged
    // and never be laid out.
    bool isNew = true;

    RichText text;
    ShapedText shaped;
    LineBreaks breaks;

    std::vector<TextLine> lines;
    std::vector<Piece> pieces;  // of the line at hand, from left to right
    std::vector<PlacedGlyph> glyphs;
    std::vector<float> carets;  // x in front of each unit, and behind the last
    Rect bounds;

    // In UTF-16 units; a negative value shows everything.
    int visibleLength = -1;
    std::vector<GlyphQuad> quads;
    int version = 0;
    int quadsGeneration = -1;  // of the atlas that they were made from; -1: to be made anew
};

/// The last line that is shown says that there is more, with as much of it as fits.
void TextLayout::Data::EndWithEllipsis() {
    TextStyle chosen = style;
    // Each try keeps the size and the number of lines already found, so it is measured against the
    // same limits.
    chosen.size = breaks.size;
    chosen.minSize = 0;
    chosen.maxLines = int(breaks.lines.size());
    // Copies, because every try below overwrites the text and its marks.
    const std::u16string whole = text.plain;
    const std::vector<bool> isStart = shaped.isStart;
    const float space = style.space.x > 0 ? style.space.x / breaks.size : std::numeric_limits<float>::infinity();
    const int start = breaks.lines.back().start;
    // A first guess from the widths at hand: as far into the last line as the space allows,
    // without the ellipsis. From there the loop only has to go back.
    int end = start;
    while (end < int(whole.size()) && whole[std::size_t(end)] != '\n' && shaped.Width(start, end) <= space) ++end;
    // Shortens by one visible character at a time until nothing is cut any more. If not even the
    // first character fits, the ellipsis alone remains.
    for (; breaks.isCut && end >= 0; --end) {
        if (!isStart[std::size_t(end)]) continue;
        std::size_t length = std::size_t(end);
        while (length > 0 && u_isUWhiteSpace(whole[length - 1])) --length;
        text.plain = whole.substr(0, length) + u'…';
        // A span that starts right at the ellipsis stays and gives it its looks. The one at 0 can
        // never go.
        std::erase_if(text.spans, [&](const RichTextSpan& span) { return span.start > int(length); });
        // Shaped with the style, not with the chosen size: scales are relative to the style's
        // size, so tagged letters shrink along with the rest.
        shaped.Shape(*font, text, style);
        breaks = BreakIntoLines(shaped, text.plain, *font, chosen);
    }
    // The loop ends once the shortened text fits, which clears the flag; IsCut must still tell
    // that something is left out.
    breaks.isCut = true;
}

void TextLayout::Data::Place() {
    lines.clear();
    glyphs.clear();
    carets.assign(text.plain.size() + 1, 0);
    const Vec2 anchor = AnchorPoint(style.anchor);
    const float size = breaks.size, height = breaks.height * size;
    // The upper edge of the block. With a height of 40 and the anchor in the middle, the lines
    // fill the room from 20 down to -20.
    float baseline = height * anchor.y, width = 0;
    for (const LineBreaks::Line& line : breaks.lines) width = std::max(width, size * line.width);
    // Lines that are read from the right begin below each other also where the text stands on the left.
    const bool isFlushRight = shaped.isRightToLeft && anchor.x == 0;
    for (const LineBreaks::Line& line : breaks.lines) {
        const float lineSize = size * line.scale, lineWidth = size * line.width;
        // The first line goes down by its ascent only, the others by the full line height. Each
        // uses its own size, so larger letters push their line further down.
        baseline -= lineSize * (lines.empty() ? font->Ascent() : font->LineHeight() * style.lineSpacing);
        // In a block 100 wide, a line of 60 starts at 40 when flush right. Otherwise it starts at
        // 0, -30 or -60, by the anchor.
        const Rect rect{isFlushRight ? width - lineWidth : -lineWidth * anchor.x, baseline - font->Descent() * lineSize,
                        lineWidth, (font->Ascent() + font->Descent()) * lineSize};
        // Must come before PlaceLine, since PlaceCarets reads the last entry.
        lines.push_back({line.start, line.end, rect, baseline});
        PlaceLine(line, {rect.x, baseline});
    }
    // An empty text still has its line, which gives the caret a height, but it covers no area.
    bounds = text.plain.empty() ? Rect{} : Rect{-width * anchor.x, height * (anchor.y - 1), width, height};
}

void TextLayout::Data::PlaceLine(const LineBreaks::Line& line, Vec2 pen) {
    const float end = pen.x + (shaped.isRightToLeft ? 0 : line.width * breaks.size);
    // Units that get no glyph, as on an empty line, keep this place at the line's reading end. The
    // entry at line.end is written again by the next line, if there is one.
    std::fill(carets.begin() + line.start, carets.begin() + line.end + 1, end);
    // Closing blanks hang over the end of the line, which lies on the left when it is read from the right.
    if (shaped.isRightToLeft) pen.x -= shaped.Width(line.textEnd, line.end) * breaks.size;
    CollectPieces(line);
    for (const Piece& piece : pieces) pen.x = PlacePiece(piece, pen);
}

void TextLayout::Data::CollectPieces(const LineBreaks::Line& line) {
    std::vector<Piece> inReadingOrder;
    std::vector<UBiDiLevel> levels;
    const auto add = [&](int run, int start, int end, UBiDiLevel level) {
        if (start >= end) return;
        inReadingOrder.push_back({run, start, end});
        levels.push_back(level);
    };
    for (int i = 0; i < int(shaped.runs.size()); ++i) {
        const ShapedText::Run& run = shaped.runs[std::size_t(i)];
        // Each run is cut to the line and then split at textEnd. The closing blanks take the base
        // level, so they stay at the reading end whatever the direction of the run they belong to.
        add(i, std::max(run.start, line.start), std::min(run.end, line.textEnd), run.level);
        add(i, std::max(run.start, line.textEnd), std::min(run.end, line.end), shaped.isRightToLeft);
    }
    std::vector<int32_t> order(levels.size());
    // Fills order with the logical index for each visual place: levels 0, 1, 1, 0 give 0, 2, 1, 3.
    ubidi_reorderVisual(levels.data(), int32_t(levels.size()), order.data());
    pieces.clear();
    for (const int32_t index : order) pieces.push_back(inReadingOrder[std::size_t(index)]);
}

/// Answers where the next piece starts.
float TextLayout::Data::PlacePiece(const Piece& piece, Vec2 pen) {
    const ShapedText::Run& run = shaped.runs[std::size_t(piece.run)];
    const float size = breaks.size;
    int last = -1;
    for (int i = run.firstGlyph; i < run.endGlyph; ++i) {
        const ShapedText::Glyph& glyph = shaped.glyphs[std::size_t(i)];
        // A run can reach over several lines; its other glyphs belong to other pieces.
        if (glyph.index < piece.start || glyph.index >= piece.end) continue;
        // Glyphs of one index, such as a letter and its accent, set their carets once, before the
        // pen moves.
        if (glyph.index != last) PlaceCarets(piece, glyph.index, pen.x);
        last = glyph.index;
        // Advances and offsets already contain the run's scale, so only the glyph's own size is
        // multiplied by it.
        glyphs.push_back({run.face, glyph.id, glyph.index, run.span, size * run.scale, pen + glyph.offset * size});
        pen.x += glyph.advance * size;
    }
    return pen.x;
}

/// Around the glyphs that begin at an index and at x. They may stand for several characters, which share their width.
void TextLayout::Data::PlaceCarets(const Piece& piece, int index, float x) {
    int end = index + 1;
    while (end < piece.end && shaped.advances[std::size_t(end)] == ShapedText::NoGlyph) ++end;
    const float width = shaped.advances[std::size_t(index)] * breaks.size;
    const bool fromRight = shaped.runs[std::size_t(piece.run)].level & 1;
    const TextLine& line = lines.back();
    // The caret behind a character is normally set by the next one. At the end of the line or
    // before a line end nobody follows, so it is set here.
    const bool closes = end == line.end || text.plain[std::size_t(end)] == '\n';
    for (int unit = index; unit < end + closes; ++unit) {
        // A glyph 18 wide for three letters puts the carets at 0, 6 and 12 from x, or at 18, 12
        // and 6 from right to left.
        const float part = width * float(unit - index) / float(end - index);
        carets[std::size_t(unit)] = x + (fromRight ? width - part : part);
    }
}

/// Adds all visible glyphs, their edges moved outwards by a length.
void TextLayout::Data::MakeQuads(GlyphAtlas& atlas, float grow, const Color* color) {
    const int length = int(text.plain.size());
    // Moved back below to the start of a character, so that none is shown in part. The mark at 0
    // ends that search.
    int visibleEnd = visibleLength < 0 ? length : std::min(visibleLength, length);
    while (!shaped.isStart[std::size_t(visibleEnd)]) --visibleEnd;
    for (const PlacedGlyph& glyph : glyphs) {
        // Placeholders have no face: they take room but draw nothing.
        if (!glyph.face || glyph.index >= visibleEnd) continue;
        const GlyphImage& image = atlas.Get(*glyph.face, glyph.id);
        if (image.IsEmpty()) continue;
        const RichTextSpan& span = text.spans[std::size_t(glyph.span)];
        GlyphQuad quad;
        quad.uv = image.uv;
        quad.page = image.page;
        quad.index = glyph.index;
        quad.color = color ? *color : style.color;
        // The alphas multiply, so fading the style also fades tagged letters: 0.5 and 0.5 give
        // 0.25.
        if (!color && span.color) quad.color = span.color->WithAlpha(span.color->a * style.color.a);
        quad.rect = {glyph.position.x + image.box.x * glyph.size, glyph.position.y + image.box.y * glyph.size,
                     image.box.width * glyph.size, image.box.height * glyph.size};
        if (style.italic || span.italic) {
            quad.slant = ItalicSlope * quad.rect.height;
            // Lets the letter lean about the baseline instead of its own lower edge. A box that
            // starts 0.2 below it moves left by 0.8 at size 20.
            quad.rect.x += ItalicSlope * image.box.y * glyph.size;
        }
        // An outline is a length, bold growth a part of the size: an outline of 2 at size 20 is
        // 0.1, with bold 0.12.
        const float growth = grow / glyph.size + (style.bold || span.bold ? BoldGrowth : 0);
        quad.edge = GlyphAtlas::EdgeAt(growth);
        quads.push_back(quad);
    }
}

TextLayout::TextLayout(FontLibrary& fonts) : data_(std::make_unique<Data>(fonts)) {}
// Defined here because destroying the data needs its complete type.
TextLayout::~TextLayout() = default;
TextLayout::TextLayout(TextLayout&&) noexcept = default;
TextLayout& TextLayout::operator=(TextLayout&&) noexcept = default;

bool TextLayout::Update(std::string_view text, const TextStyle& style) {
    Data& d = *data_;
    if (!d.isNew && text == d.source && style == d.style) return false;
    d.quadsGeneration = -1;

    // Other colours need no new places.
    TextStyle recoloured = style;
    // A copy of the new style with the old paint. If it equals the old style, only the paint has
    // changed: the places stay and just the quads are made again.
    recoloured.color = d.style.color;
    recoloured.outlineColor = d.style.outlineColor;
    recoloured.outlineWidth = d.style.outlineWidth;
    const bool sameShape = !d.isNew && text == d.source && recoloured == d.style;
    d.style = style;
    if (sameShape) return true;

    d.isNew = false;
    d.source = text;
    d.font = &d.fonts.Get(style.font);
    if (style.richText)
        d.text.Parse(text);
    else
        d.text.SetLiteral(text);
    d.shaped.Shape(*d.font, d.text, style);
    d.breaks = BreakIntoLines(d.shaped, d.text.plain, *d.font, style);
    if (d.breaks.isCut) d.EndWithEllipsis();
    d.Place();
    return true;
}

void TextLayout::SetVisibleLength(int utf16Units) {
    if (utf16Units == data_->visibleLength) return;
    data_->visibleLength = utf16Units;
    // The lines were broken for the whole text, so letters do not move while more of them appear.
    data_->quadsGeneration = -1;
}

std::span<const GlyphQuad> TextLayout::Quads(GlyphAtlas& atlas) {
    Data& d = *data_;
    // Before the first Update there are no character marks yet, which MakeQuads needs.
    if (d.isNew || d.quadsGeneration == atlas.Generation()) return d.quads;
    // Noted before the glyphs are fetched: if fetching them changes the generation, the next call
    // makes the quads anew.
    d.quadsGeneration = atlas.Generation();
    d.quads.clear();
    ++d.version;
    // The outline comes first in the list, so that the letters lie over it when drawn in order.
    if (d.style.outlineWidth > 0) d.MakeQuads(atlas, d.style.outlineWidth, &d.style.outlineColor);
    d.MakeQuads(atlas, 0, nullptr);
    return d.quads;
}

const Rect& TextLayout::Bounds() const { return data_->bounds; }
std::span<const TextLine> TextLayout::Lines() const { return data_->lines; }
int TextLayout::Version() const { return data_->version; }
float TextLayout::Size() const { return data_->breaks.size; }
bool TextLayout::IsCut() const { return data_->breaks.isCut; }
const std::u16string& TextLayout::PlainText() const { return data_->text.plain; }

TextLayout::Caret TextLayout::CaretAt(int index) const {
    if (data_->lines.empty()) return {};
    index = std::clamp(index, 0, data_->lines.back().end);
    // With lines from 0 to 5 and 5 to 9, index 5 belongs to the second. Index 9 lies behind all of
    // them and takes the last.
    const auto line = std::ranges::find_if(data_->lines, [&](const TextLine& l) { return index < l.end; });
    const Rect& rect = (line == data_->lines.end() ? data_->lines.back() : *line).rect;
    return {{data_->carets[std::size_t(index)], rect.y}, rect.height};
}

}  // namespace engine

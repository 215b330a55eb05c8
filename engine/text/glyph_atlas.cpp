/*
 * Draws each glyph once as a distance field into a shared page and remembers where it lies. Get
 * looks in images_ and calls Draw for a new glyph; Draw finds room and widens the page's range of
 * changed rows, which TakeChange hands out and resets. Trim drops pages and images together, so
 * references from Get and pixels from TakeChange end there.
 */
#include "engine/text/glyph_atlas.h"

#include "engine/text/distance_field.h"
#include "engine/text/font_face.h"

namespace engine {

const GlyphImage& GlyphAtlas::Get(FontFace& face, std::uint32_t glyph) {
    // The face's id fills the upper 32 bits and the glyph the lower. Empty images are kept as
    // well, so a blank is tried once.
    const auto [place, isNew] = images_.try_emplace(std::uint64_t(face.Id()) << 32 | glyph);
    if (isNew) place->second = Draw(face, glyph);
    return place->second;
}

GlyphImage GlyphAtlas::Draw(FontFace& face, std::uint32_t glyph) {
    const DistanceField field(face.Outline(glyph), GlyphSize, Spread);
    if (field.Width() == 0 || field.Width() > PageSize || field.Height() > PageSize) return {};
    const RectPacker::Spot spot = FindRoom(field.Width(), field.Height());
    // Taken after FindRoom, which may add a page and move the others in memory.
    Page& page = pages_.back();
    field.Write(&page.pixels[std::size_t(spot.y) * PageSize + std::size_t(spot.x)], PageSize);
    const bool clean = page.changedFrom == page.changedTo;
    // A clean page starts its range at this glyph; otherwise the range grows. Rows 10 to 40 and a
    // glyph at 100 with height 20 give 10 to 120.
    page.changedFrom = clean ? spot.y : std::min(page.changedFrom, spot.y);
    page.changedTo = std::max(clean ? 0 : page.changedTo, spot.y + field.Height());

    const auto scaled = [&](int x, int y, int size) {
        const float unit = 1.f / float(size);
        return Rect{float(x) * unit, float(y) * unit, float(field.Width()) * unit, float(field.Height()) * unit};
    };
    return {scaled(field.Left(), field.Bottom(), GlyphSize), scaled(spot.x, spot.y, PageSize),
            std::uint16_t(pages_.size() - 1)};
}

RectPacker::Spot GlyphAtlas::FindRoom(int width, int height) {
    if (!pages_.empty()) {
        if (const auto spot = pages_.back().packer.Add(width, height)) return *spot;
    }
    // Only the last page is tried before a new one begins. The result is used unchecked, relying
    // on Draw to turn away anything larger than a page.
    return *pages_.emplace_back().packer.Add(width, height);
}

std::optional<GlyphAtlas::Change> GlyphAtlas::TakeChange(int index) {
    Page& page = pages_[std::size_t(index)];
    if (page.changedFrom == page.changedTo) return {};
    const Change change{page.changedFrom, page.changedTo - page.changedFrom,
                        &page.pixels[std::size_t(page.changedFrom) * PageSize]};
    page.changedFrom = page.changedTo = 0;
    return change;
}

void GlyphAtlas::Trim(int pages) {
    if (PageCount() <= pages) return;
    pages_.clear();
    images_.clear();
    ++generation_;
}

}  // namespace engine

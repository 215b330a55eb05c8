/*
 * Keeps one texture for each atlas page, created when the page first appears, and uploads only the
 * rows that TakeChange reports. Textures stay after the atlas is trimmed and are filled again,
 * since a new page reports all its rows.
 */
#include "engine/text/glyph_textures.h"

#include "engine/gfx/texture.h"
#include "engine/text/glyph_atlas.h"

namespace engine {

void GlyphTextures::Update() {
    constexpr int Size = GlyphAtlas::PageSize;
    for (int page = 0; page < atlas_.PageCount(); ++page) {
        if (page == int(pages_.size())) {
            const std::string name = "Glyphs " + std::to_string(page + 1);
            pages_.push_back(std::make_shared<Texture>(name, TextureFormat::Distance, Size, Size));
        }
        if (const auto change = atlas_.TakeChange(page))
            Page(page)->Update(0, change->y, Size, change->height, change->pixels);
    }
}

}  // namespace engine

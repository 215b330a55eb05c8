#include "engine/render/text_system.h"

#include "engine/assets/packaged_files.h"
#include "engine/data/json.h"
#include "engine/gfx/texture.h"

namespace engine {
namespace {

Table ReadRoles() {
    const auto text = ReadPackagedFile("fonts/fonts.json");
    const auto roles = text ? ParseJson(*text) : std::nullopt;
    if (const auto* table = roles ? roles->If<Table>() : nullptr) return *table;
    return Table{{"main", ValueList{"Quicksand-Bold.ttf"}}};
}

}  // namespace

TextSystem::TextSystem() : fonts_(ReadRoles()) {}
TextSystem::~TextSystem() = default;

const Texture& TextSystem::Page(std::size_t index) {
    while (pages_.size() <= index)
        pages_.push_back(
            std::make_shared<Texture>("Glyphs", TextureFormat::Distance, GlyphAtlas::PageSize, GlyphAtlas::PageSize));
    if (const auto change = glyphs_.TakeChange(int(index)))
        pages_[index]->Update(0, change->y, GlyphAtlas::PageSize, change->height, change->pixels);
    return *pages_[index];
}

}  // namespace engine

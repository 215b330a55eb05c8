/*
 * Holds the TypeOf<Sprite> instance that the header declares extern, and makes sprites that cover
 * a whole texture.
 */
#include "engine/gfx/sprite.h"

#include "engine/gfx/texture.h"

namespace engine {

template const Type& TypeOf<Sprite>();

Sprite::~Sprite() = default;

std::shared_ptr<Sprite> Sprite::Whole(std::shared_ptr<const Texture> texture, float pixelsPerUnit) {
    auto sprite = std::make_shared<Sprite>();
    sprite->name = texture->Name();
    sprite->rect = {0, 0, float(texture->Width()), float(texture->Height())};
    sprite->pixelsPerUnit = pixelsPerUnit;
    // Moved last, since name and size are read from it above.
    sprite->texture = std::move(texture);
    return sprite;
}

}  // namespace engine

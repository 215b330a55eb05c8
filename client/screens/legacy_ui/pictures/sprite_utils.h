#pragma once

#include <memory>
#include <string>

#include "engine/gfx/sprite_collection.h"

namespace engine {
class SpriteRenderer;
}

namespace KestrowLib::SpriteUtils {

/// The icons of the game's own currencies, none without such pictures.
std::shared_ptr<engine::SpriteCollection> GetCollectionCurrencies();
/// One of them where the game has currencies of its own, else one of the usual icons.
void SetSpriteCurrency(engine::SpriteRenderer& sprite, const std::string& spriteName);

}  // namespace KestrowLib::SpriteUtils

namespace KestrowLib {

/// By its name; stays as it is when there is none.
void ShowSprite(engine::SpriteRenderer* picture, const std::string& name);

}  // namespace KestrowLib

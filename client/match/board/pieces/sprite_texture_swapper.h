#pragma once

#include "engine/gfx/sprite_collection.h"
#include "engine/scene/scene_object.h"

namespace TandrelRudivirod::Domain::BoardCustomizator::SpriteTextureSwapper {

/// Everything below the object shows the pictures of another atlas, each the one of the same name. What the atlas
/// doesn't have stays as it is, with an error in the log.
void SwapSpriteTextureOnChildren(const engine::SceneObject& object, const engine::SpriteCollection& atlas);

}  // namespace TandrelRudivirod::Domain::BoardCustomizator::SpriteTextureSwapper

#pragma once

#include <memory>
#include <string>

#include "engine/math/color.h"

namespace engine {
class SceneObject;
class SpriteRenderer;
class Texture;
}  // namespace engine

/// Pictures made at run time, for the older screens.
namespace RenderUtils {

/// From now on whatever the object shows is stretched over the area that it takes now. It can be emptied meanwhile.
void ConvertToQuadMesh(engine::SceneObject& object, bool cleanTexture);
/// Shows the whole texture, one unit for each pixel. Without a renderer it is put on a new object "RenderSprite".
engine::SpriteRenderer& CreateSpriteFromTexture(std::shared_ptr<engine::Texture> texture,
                                                engine::SpriteRenderer* renderer = nullptr);

/// A plain surface of one unit, for darkening what is behind it. It is opaque, whatever the colour's alpha is.
engine::SceneObject& CreateDim(const engine::Color& color, const std::string& layer, bool stretch);
/// Covers all that can be seen, and a little more, with an object of one unit.
void StretchToViewport(engine::SceneObject& object);

}  // namespace RenderUtils

#pragma once

#include "engine/gfx/mesh.h"
#include "engine/math/rect.h"

namespace engine {

struct Sprite;

/// Adds a sprite to a mesh so that it fills the area, which is in units of the mesh; `sprite.Area()` is its natural
/// one.
void AddSprite(Mesh& mesh, const Sprite& sprite, const Rect& area, Color32 tint);

/// The borders keep their width, the middle stretches or is left out. `unit` is the length of one unit of the sprite in
/// the mesh: 1 in the world, more on a canvas that counts in pixels.
void AddSlicedSprite(Mesh& mesh, const Sprite& sprite, const Rect& area, Color32 tint, float unit = 1,
                     bool withMiddle = true);

/// The borders keep their width, the middle is repeated at its natural size and cut where the area ends.
void AddTiledSprite(Mesh& mesh, const Sprite& sprite, const Rect& area, Color32 tint, float unit = 1);

struct SpriteFill {
    enum class Method { Horizontal, Vertical, Radial };
    enum class Origin { Bottom, Right, Top, Left };

    Method method = Method::Radial;
    Origin origin = Origin::Top;  ///< where it begins
    bool clockwise = true;
    float amount = 1;  ///< 0 shows nothing, 1 the whole sprite
};

void AddFilledSprite(Mesh& mesh, const Sprite& sprite, const Rect& area, Color32 tint, const SpriteFill& fill);

/// A shape for the shader "rounded_rectangle"; lengths in units of the mesh.
struct RoundedRectangle {
    float topLeft = 0, topRight = 0, bottomRight = 0, bottomLeft = 0;  ///< radii
    float border = 0;                                                  ///< 0 fills it
    float softness = 0;                                                ///< width of the edge; 0 is sharp
};

void AddRoundedRectangle(Mesh& mesh, const Rect& area, Color32 tint, const RoundedRectangle& shape);
/// All of the area but the shape, which is filled and may reach beyond it.
void AddAllButRoundedRectangle(Mesh& mesh, const Rect& area, const Rect& hole, Color32 tint,
                               const RoundedRectangle& shape);

}  // namespace engine

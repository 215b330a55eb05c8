#pragma once

#include "engine/gfx/mesh.h"
#include "engine/math/rect.h"

namespace engine {

struct Sprite;

/// Each of these adds a sprite to a mesh so that it fills `area`, which is in the units of the mesh;
/// `sprite.Area()` is its natural place.

void AddSprite(Mesh& mesh, const Sprite& sprite, const Rect& area, Color32 tint);

/// The borders keep their width, the middle stretches. `unit` is the length of one unit of the sprite in the mesh:
/// 1 in the world, more on a canvas that counts in pixels.
void AddSlicedSprite(Mesh& mesh, const Sprite& sprite, const Rect& area, Color32 tint, float unit = 1,
                     bool withMiddle = true);

/// The borders keep their width, the rest is repeated at its natural size and cut at the upper and right end.
void AddTiledSprite(Mesh& mesh, const Sprite& sprite, const Rect& area, Color32 tint, float unit = 1);

enum class FillMethod { Horizontal, Vertical, Radial };
enum class FillOrigin { Bottom, Right, Top, Left };

struct SpriteFill {
    FillMethod method = FillMethod::Radial;
    FillOrigin origin = FillOrigin::Top;  ///< where the fill begins
    bool clockwise = true;
    float amount = 1;  ///< 0 is empty, 1 is the whole sprite
};

void AddFilledSprite(Mesh& mesh, const Sprite& sprite, const Rect& area, Color32 tint, const SpriteFill& fill);

/// For the shader "rounded_rectangle"; all lengths in units of the mesh.
struct RoundedRectangle {
    float topLeft = 0, topRight = 0, bottomRight = 0, bottomLeft = 0;  ///< radii
    float border = 0;                                                  ///< 0 is filled
    float softness = 1;                                                ///< width of the soft edge
};

void AddRoundedRectangle(Mesh& mesh, const Rect& area, Color32 tint, const RoundedRectangle& shape);

}  // namespace engine

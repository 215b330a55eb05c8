#pragma once

#include <memory>
#include <string>

#include "engine/base/tracked.h"
#include "engine/math/rect.h"
#include "engine/types/type_of.h"

namespace engine {

class Texture;

/// Widths of the four edges of a sprite that keep their size when it is stretched.
struct Borders {
    float left = 0, bottom = 0, right = 0, top = 0;

    constexpr bool operator==(const Borders&) const = default;
};

/// A rectangle of a texture, as a picture with a size in the world.
struct Sprite : virtual Tracked {
    std::string name;
    std::shared_ptr<const Texture> texture;
    Rect rect;               ///< in pixels, from the lower left corner of the texture
    Vec2 pivot{0.5f, 0.5f};  ///< the point that stands at the object's position: (0, 0) lower left, (1, 1) upper right
    float pixelsPerUnit = 100;
    Borders borders;   ///< in pixels
    float margin = 0;  ///< transparent pixels around the rectangle; drawn along with it they smooth its edges
    int edition = 0;   ///< counts how often its atlas has drawn it anew: meshes made before don't fit any longer

    Sprite() = default;
    Sprite(const Sprite&) = default;
    Sprite& operator=(const Sprite&) = default;
    ~Sprite() override;

    /// Size in units.
    Vec2 Size() const { return rect.Size() / pixelsPerUnit; }
    /// Where it lies around the object's position.
    Rect Area() const { return {-pivot.x * Size().x, -pivot.y * Size().y, Size().x, Size().y}; }

    /// The whole texture with its centre as pivot.
    static std::shared_ptr<Sprite> Whole(std::shared_ptr<const Texture> texture, float pixelsPerUnit = 100);
};

extern template const Type& TypeOf<Sprite>();

}  // namespace engine

#pragma once

#include <memory>

#include "engine/gfx/mesh.h"
#include "engine/gfx/sprite.h"
#include "engine/gfx/sprite_mesh.h"
#include "engine/render/renderer.h"

namespace engine {

enum class SpriteMode {
    Plain,   ///< stretched
    Sliced,  ///< the borders keep their width
    Tiled,
    Filled,  ///< a part of it, see Fill
};

/// Shows a sprite: on a canvas as large as its rectangle, elsewhere as large as the sprite or as it was told.
class SpriteRenderer : public Renderer {
public:
    static void Describe(ClassBuilder<SpriteRenderer>& type);

    const std::shared_ptr<const engine::Sprite>& Sprite() const { return sprite_; }
    void SetSprite(std::shared_ptr<const engine::Sprite> sprite);
    SpriteMode Mode() const { return mode_; }
    void SetMode(SpriteMode mode);
    /// Outside a canvas, for all modes but Plain; 0 is the sprite's own size.
    const Vec2& Size() const { return size_; }
    void SetSize(const Vec2& size);
    /// Around its object's position, besides the object's own; leaves what lies below the object as it is.
    const Vec2& Scale() const { return scale_; }
    void SetScale(const Vec2& scale) { scale_ = scale; }
    const SpriteFill& Fill() const { return fill_; }
    void SetFillAmount(float amount);

    Rect LocalBounds() const override;
    void Draw(const DrawContext& context) override;
    void SetVerticesDirty() override { dirty_ = true; }

private:
    Rect Area() const;
    void Rebuild(const Rect& area);

    std::shared_ptr<const engine::Sprite> sprite_;
    SpriteMode mode_ = SpriteMode::Plain;
    Vec2 size_;
    Vec2 scale_{1, 1};
    SpriteFill fill_;
    bool keepAspect_ = false;
    Mesh mesh_;
    Rect builtFor_;
    int builtEdition_ = 0;
    bool dirty_ = true;
};

/// A filled or outlined rectangle with round corners, sharp at every size.
class ShapeRenderer : public Renderer {
public:
    static void Describe(ClassBuilder<ShapeRenderer>& type);

    const Vec2& Size() const { return size_; }
    void SetSize(const Vec2& size) { size_ = size; }
    void SetRadius(float radius) { radius_ = radius; }

    Rect LocalBounds() const override;
    void Draw(const DrawContext& context) override;

private:
    Vec2 size_{1, 1};
    float radius_ = 0;
    float border_ = 0;
    float softness_ = 0;
    Mesh mesh_;
    Rect builtFor_;
    Vec3 builtShape_{-1, -1, -1};
};

}  // namespace engine

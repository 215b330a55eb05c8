#include "engine/render/sprite_renderer.h"

#include <algorithm>

#include "engine/gfx/draw_list.h"
#include "engine/render/render_system.h"
#include "engine/scene/rect_transform.h"
#include "engine/ui/mesh_effect.h"

namespace engine {

std::vector<EnumValue> EnumNames(SpriteMode*) {
    return {{"Plain", int(SpriteMode::Plain)},
            {"Sliced", int(SpriteMode::Sliced)},
            {"Tiled", int(SpriteMode::Tiled)},
            {"Filled", int(SpriteMode::Filled)}};
}

std::vector<EnumValue> EnumNames(SpriteFill::Method*) { return {{"Horizontal", 0}, {"Vertical", 1}, {"Radial", 2}}; }

std::vector<EnumValue> EnumNames(SpriteFill::Origin*) { return {{"Bottom", 0}, {"Right", 1}, {"Top", 2}, {"Left", 3}}; }

void SpriteRenderer::Describe(ClassBuilder<SpriteRenderer>& type) {
    type.Base<Renderer>()
        .Field("sprite", &SpriteRenderer::sprite_)
        .Field("mode", &SpriteRenderer::mode_)
        .Field("size", &SpriteRenderer::size_)
        .Field("keepAspect", &SpriteRenderer::keepAspect_)
        .Property(
            "fillMethod", [](const SpriteRenderer& s) { return s.fill_.method; },
            [](SpriteRenderer& s, const SpriteFill::Method& method) { s.fill_.method = method, s.dirty_ = true; })
        .Property(
            "fillOrigin", [](const SpriteRenderer& s) { return s.fill_.origin; },
            [](SpriteRenderer& s, const SpriteFill::Origin& origin) { s.fill_.origin = origin, s.dirty_ = true; })
        .Property(
            "fillClockwise", [](const SpriteRenderer& s) { return s.fill_.clockwise; },
            [](SpriteRenderer& s, const bool& clockwise) { s.fill_.clockwise = clockwise, s.dirty_ = true; })
        .Property(
            "fillAmount", [](const SpriteRenderer& s) { return s.fill_.amount; },
            [](SpriteRenderer& s, const float& amount) { s.SetFillAmount(amount); });
}

void SpriteRenderer::SetSprite(std::shared_ptr<const engine::Sprite> sprite) {
    if (sprite_ == sprite) return;
    sprite_ = std::move(sprite);
    dirty_ = true;
}

void SpriteRenderer::SetMode(SpriteMode mode) {
    mode_ = mode;
    dirty_ = true;
}

void SpriteRenderer::SetSize(const Vec2& size) {
    if (size_ == size) return;
    size_ = size;
    dirty_ = true;
}

void SpriteRenderer::SetFillAmount(float amount) {
    if (fill_.amount == amount) return;
    fill_.amount = amount;
    dirty_ = true;
}

Rect SpriteRenderer::LocalBounds() const {
    const Rect area = Area();
    return Rect::FromMinMax(area.Min() * scale_, area.Max() * scale_);
}

Rect SpriteRenderer::Area() const {
    if (const auto* rectangle = Transform().AsRect()) {
        const Rect& all = rectangle->LocalRect();
        if (!keepAspect_ || !sprite_) return all;
        const Vec2 own = sprite_->Size();
        const float scale = std::min(all.width / own.x, all.height / own.y);
        return Rect::FromCenter(all.Center(), own * scale);
    }
    if (!sprite_) return {};
    if (size_ == Vec2{}) return sprite_->Area();
    return {-sprite_->pivot.x * size_.x, -sprite_->pivot.y * size_.y, size_.x, size_.y};
}

void SpriteRenderer::Rebuild(const Rect& area) {
    mesh_.Clear();
    const Color32 white(255, 255, 255);
    switch (mode_) {
        case SpriteMode::Plain:
            AddSprite(mesh_, *sprite_, area, white);
            break;
        case SpriteMode::Sliced:
            AddSlicedSprite(mesh_, *sprite_, area, white);
            break;
        case SpriteMode::Tiled:
            AddTiledSprite(mesh_, *sprite_, area, white);
            break;
        case SpriteMode::Filled:
            AddFilledSprite(mesh_, *sprite_, area, white, fill_);
            break;
    }
    ApplyMeshEffects(Object(), mesh_, area);
    builtFor_ = area;
    builtEdition_ = sprite_->edition;
    dirty_ = false;
}

void SpriteRenderer::Draw(const DrawContext& context) {
    if (!sprite_ || !sprite_->texture) return;
    const Rect area = Area();
    if (dirty_ || !(area == builtFor_) || builtEdition_ != sprite_->edition) Rebuild(area);
    DrawItem item = MakeItem(context, context.system.SpriteMaterial());
    if (!(scale_ == Vec2{1, 1})) item.transform = item.transform * Matrix::Transform({}, {}, {scale_, 1});
    item.mesh = &mesh_;
    item.texture = sprite_->texture.get();
    Submit(context, item);
}

void ShapeRenderer::Describe(ClassBuilder<ShapeRenderer>& type) {
    type.Base<Renderer>()
        .Field("size", &ShapeRenderer::size_)
        .Field("radius", &ShapeRenderer::radius_)
        .Field("border", &ShapeRenderer::border_)
        .Field("softness", &ShapeRenderer::softness_);
}

Rect ShapeRenderer::LocalBounds() const {
    if (const auto* rectangle = Transform().AsRect()) return rectangle->LocalRect();
    return Rect::FromCenter({}, size_);
}

void ShapeRenderer::Draw(const DrawContext& context) {
    const Rect area = LocalBounds();
    const Vec3 shape{radius_, border_, softness_};
    if (!(area == builtFor_) || !(shape == builtShape_)) {
        mesh_.Clear();
        AddRoundedRectangle(mesh_, area, Color32(255, 255, 255),
                            {radius_, radius_, radius_, radius_, border_, softness_});
        builtFor_ = area;
        builtShape_ = shape;
    }
    DrawItem item = MakeItem(context, context.system.ShapeMaterial());
    item.mesh = &mesh_;
    Submit(context, item);
}

}  // namespace engine

#include "client/base/util/engine/render_utils.h"

#include "client/base/util/engine/screen_utils.h"
#include "engine/gfx/texture.h"
#include "engine/render/sprite_renderer.h"

namespace RenderUtils {

using engine::SceneObject;
using engine::SpriteRenderer;

void ConvertToQuadMesh(SceneObject& object, bool cleanTexture) {
    auto* renderer = object.Get<SpriteRenderer>();
    if (!renderer) return;
    renderer->SetSize(renderer->LocalBounds().Size());
    renderer->SetMode(engine::SpriteMode::Plain);
    if (cleanTexture) renderer->SetSprite(nullptr);
}

SpriteRenderer& CreateSpriteFromTexture(std::shared_ptr<engine::Texture> texture, SpriteRenderer* renderer) {
    if (!renderer) renderer = &SceneObject::Create("RenderSprite").Add<SpriteRenderer>();
    texture->SetName(renderer->Object().Name());
    texture->SetWrap(engine::TextureWrap::Clamp);
    if (!renderer->Sprite() || renderer->Sprite()->texture != texture)
        renderer->SetSprite(engine::Sprite::Whole(std::move(texture), 1));
    return *renderer;
}

SceneObject& CreateDim(const engine::Color& color, const std::string& layer, bool stretch) {
    SceneObject& dim = SceneObject::Create("Dim");
    SpriteRenderer& renderer = CreateSpriteFromTexture(engine::Texture::White(), &dim.Add<SpriteRenderer>());
    renderer.SetColor(color.WithAlpha(1));
    renderer.SetSortingLayer(layer);
    if (stretch) StretchToViewport(dim);
    return dim;
}

void StretchToViewport(SceneObject& object) {
    constexpr float margin = 16;
    const engine::Rect view = KestrowLib::ScreenUtils::GetScreenRect();
    object.Transform().SetPosition({});
    object.Transform().SetLocalScale({view.width + margin, view.height + margin, 1});
}

}  // namespace RenderUtils

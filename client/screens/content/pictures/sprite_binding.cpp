/*
 * Puts a named sprite on the renderer of the same object, from an atlas or, without a tag, from
 * the packaged assets. Created and Refresh both end in Request, which uses a living atlas at once
 * or waits for RefreshAtlas to be called with it.
 */
#include "client/screens/content/pictures/sprite_binding.h"

#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"

namespace Kestrow::SDK::Sprites {

void SpriteBinding::Describe(engine::ClassBuilder<SpriteBinding>& type) {
    type.Base<Component>()
        .Field("atlasTag", &SpriteBinding::atlasTag_)
        .Field("spriteName", &SpriteBinding::spriteName_);
}

std::string SpriteBinding::SpriteName() const {
    if (!spriteName_.empty()) return spriteName_;
    const auto* renderer = Get<engine::SpriteRenderer>();
    return renderer && renderer->Sprite() ? renderer->Sprite()->name : "";
}

void SpriteBinding::Created() {
    const bool canLoad = !atlasTag_.empty() && !SpriteName().empty();
    SetEnabled(canLoad);
    const auto* renderer = Get<engine::SpriteRenderer>();
    // A sprite can be set and have a name but no texture; then its atlas is still requested, by
    // that name.
    const bool isShown = renderer && renderer->Sprite() && renderer->Sprite()->texture;
    if (canLoad && !isShown) Request();
}

void SpriteBinding::Refresh(const std::string& spriteName) {
    spriteName_ = spriteName;
    Request();
}

void SpriteBinding::Request() {
    auto* const renderer = Get<engine::SpriteRenderer>();
    if (atlasTag_.empty()) {
        if (renderer)
            renderer->SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(spriteName_));
        return;
    }
    if (const auto atlas = SpriteAssetLoader::TryGetAtlasFromCache(atlasTag_)) return RefreshAtlas(atlas);
    SpriteAssetLoader::RequestAtlas(
        atlasTag_, engine::Delegate<void(const SpriteAssetLoader::Atlas&)>::Of<&SpriteBinding::RefreshAtlas>(this));
}

void SpriteBinding::RefreshAtlas(const SpriteAssetLoader::Atlas& atlas) {
    auto* const renderer = Get<engine::SpriteRenderer>();
    // When no atlas came, the renderer keeps what it shows.
    if (!atlas || !renderer) return;
    // The name is read on arrival: if Refresh("two") and then Refresh("three") wait for the same
    // atlas, both answers set "three".
    renderer->SetSprite(atlas->Find(SpriteName()));
    // Replaced only after the renderer has its new sprite, so the former atlas stays alive until
    // then.
    atlas_ = atlas;
}

std::shared_ptr<const engine::Sprite> DefaultSprite::Get() {
    return engine::Application::Current().Assets().Load<const engine::Sprite>("kw_default_sprite");
}

}  // namespace Kestrow::SDK::Sprites

#include "client/screens/content/pictures/remote_atlas_image_binding.h"

#include "engine/render/sprite_renderer.h"
#include "engine/scene/rect_transform.h"

namespace Kestrow::SDK::Sprites {

using KestrowLib::RemoteAtlasManager;

void RemoteAtlasImageBinding::Describe(engine::ClassBuilder<RemoteAtlasImageBinding>& type) {
    type.Base<Actor>()
        .Field("spriteName", &RemoteAtlasImageBinding::spriteName_)
        .Field("AspectMode", &RemoteAtlasImageBinding::aspectMode_);
}

void RemoteAtlasImageBinding::OnAwake() {
    Actor::OnAwake();
    RemoteAtlasManager::RequestSprite(spriteName_,
                                      RemoteAtlasManager::OnSprite::Of<&RemoteAtlasImageBinding::Show>(this));
}

void RemoteAtlasImageBinding::Show(const RemoteAtlasManager::SpritePtr& sprite) {
    if (auto* const renderer = Get<engine::SpriteRenderer>()) renderer->SetSprite(sprite);
    fittedFor_ = {};
}

void RemoteAtlasImageBinding::Fit() {
    const auto* const renderer = aspectMode_ == UI::AspectMode::None ? nullptr : Get<engine::SpriteRenderer>();
    const auto* const parent = Object().Parent();
    const auto* const area = parent ? parent->Transform().AsRect() : nullptr;
    if (!renderer || !renderer->Sprite() || !area || area->Size() == fittedFor_) return;
    fittedFor_ = area->Size();
    const engine::Vec2 picture = renderer->Sprite()->Size();
    auto& own = static_cast<engine::RectTransform&>(Transform());
    own.SetSize(UI::SizeFor(aspectMode_, picture.x / picture.y, fittedFor_));
}

}  // namespace Kestrow::SDK::Sprites

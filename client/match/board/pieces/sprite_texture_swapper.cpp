#include "client/match/board/pieces/sprite_texture_swapper.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Domain::BoardCustomizator {

void SpriteTextureSwapper::SwapSpriteTextureOnChildren(const engine::SceneObject& object,
                                                       const engine::SpriteCollection& atlas) {
    for (const auto& child : object.Children()) {
        auto* renderer = child->Get<engine::SpriteRenderer>();
        if (renderer && renderer->Sprite()) {
            const std::string& name = renderer->Sprite()->name;
            if (auto sprite = atlas.Find(name))
                renderer->SetSprite(std::move(sprite));
            else
                Kestrow::SDK::Diagnostics::CoreLogger::Core().Error()("Sprite '{0}' doesn't exist in the {1} atlas!",
                                                                      name, atlas.Name());
        }
        SwapSpriteTextureOnChildren(*child, atlas);
    }
}

}  // namespace TandrelRudivirod::Domain::BoardCustomizator

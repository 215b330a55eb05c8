#pragma once

#include <memory>
#include <vector>

#include "client/base/core/game_names.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation {

/// Shows one of several sprites, another one each time. A second renderer can show the layer to tint that belongs to
/// it.
class RandomSprite : public Actor {
public:
    static void Describe(ClassBuilder<RandomSprite>& type);

protected:
    void OnAwake() override;

private:
    using Sprites = std::vector<std::shared_ptr<const engine::Sprite>>;

    Ref<engine::SpriteRenderer> spriteRenderer_, tintSpriteRenderer_;
    Sprites possibleSprites_;
    Sprites tintSprites_;  ///< in the same order
};

}  // namespace TandrelRudivirod::Presentation

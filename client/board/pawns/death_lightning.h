#pragma once

#include "client/core/game_names.h"
#include "engine/anim/particles.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation {

/// The bolt that strikes a pawn from the board, and its wave. It shows itself once and is gone.
class DeathLightning : public Actor {
public:
    static void Describe(ClassBuilder<DeathLightning>& type);

protected:
    void OnStart() override;

private:
    Ref<engine::SpriteRenderer> bolt_, wave_;
    Ref<engine::ParticleEmitter> smoke_;
};

}  // namespace TandrelRudivirod::Presentation

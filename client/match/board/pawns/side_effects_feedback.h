#pragma once

#include "client/match/model/model/protocol.h"
#include "engine/anim/particles.h"
#include "engine/scene/component.h"
#include "engine/tasks/task.h"

namespace TandrelRudivirod::Presentation {

/// Shows what a movement did besides moving: a sound, a motion of the pawn's figure, a few stars.
class SideEffectsFeedback : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<SideEffectsFeedback>& type);

    /// Ends when it has been shown; at once for an effect that shows nothing.
    engine::Task<> Play(Domain::Models::MovementSideEffect effect);

private:
    engine::Ref<engine::SceneObject> figure_;
    engine::Ref<engine::ParticleEmitter> stars_;
};

}  // namespace TandrelRudivirod::Presentation

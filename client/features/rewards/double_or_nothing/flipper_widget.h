#pragma once

#include "client/screens/legacy_ui/node/node.h"
#include "engine/anim/particles.h"
#include "engine/anim/turning_body.h"

namespace KestrowLib {

/// The pointer of the wheel of double or nothing: each border between two fields knocks it aside, and it swings back.
/// Its child "Sparks" shows how fast the wheel is.
class FlipperWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<FlipperWidget>& type) { type.Base<Node>(); }

    void Follow(engine::TurningBody& wheel);

private:
    void OnBorder(int);
    void OnLimit(float speed);

    engine::Ref<engine::TurningBody> wheel_, body_;
    engine::Ref<engine::ParticleEmitter> sparks_;
};

}  // namespace KestrowLib

#pragma once

#include <string_view>

#include "client/screens/legacy_ui/node/node.h"
#include "engine/anim/particles.h"
#include "engine/anim/turning_body.h"

namespace KestrowLib {

/// The pointer above a wheel: pins that pass knock it aside, and it swings back. A fast wheel strikes sparks from it.
class WheelPointer : public Node {
public:
    static void Describe(engine::ClassBuilder<WheelPointer>& type) { type.Base<Node>(); }

protected:
    /// How far the pins take the tip, counter-clockwise if above 0; how fast it comes back, in degrees a second; and
    /// the child with the sparks.
    void Hang(float mostDegrees, float swingBack, std::string_view sparks);
    /// No slower than it swings back, or the last pins would leave it standing aside.
    void Knock(float speed);
    void StrikeSparks(int count);

    engine::Ref<engine::ParticleEmitter> sparks_;

private:
    /// As far as it goes; then back to where it rests.
    void OnLimit(float speed);

    engine::Ref<engine::TurningBody> body_;
    float mostDegrees_ = 0, swingBack_ = 0;
};

}  // namespace KestrowLib

#pragma once

#include "client/screens/fx/sequences/timeline_tracks.h"
#include "client/screens/fx/sound/sound_manager.h"
#include "engine/anim/particles.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation {

/// The bolt of a kill, at its moment of the sequence: thunder, a shockwave, smoke, and the table shakes.
class LightningTrack : public Kestrow::SDK::Animation::TimelineTrack {
public:
    static void Describe(ClassBuilder<LightningTrack>& type);

    float Duration() const override { return start_ + 0.8f; }
    void Begin() override;
    void Process(float time, float delta) override {
        if (IsReached(start_, time, delta)) Strike();
    }

private:
    void Strike();

    float start_ = 0;
    Ref<engine::SpriteRenderer> bolt_, wave_;
    Ref<engine::ParticleEmitter> smoke_;
    ServiceBridge<Application::Shouter::ISoundManager> sounds_;
};

}  // namespace TandrelRudivirod::Presentation

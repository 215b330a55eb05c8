#pragma once

#include "client/fx/sequences/animation_sequence.h"
#include "client/fx/sound/sound_manager.h"
#include "engine/anim/particles.h"
#include "engine/anim/skeleton_player.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation {

/// The "Killer" calls down a bolt on the "Victim". Both are in front of everybody else meanwhile.
class DeathLightning : public Kestrow::SDK::Animation::AnimationSequence {
public:
    static void Describe(ClassBuilder<DeathLightning>& type);

    engine::Task<> Play(std::vector<Kestrow::SDK::Animation::TimelineActor> actors) override;

protected:
    void OnDie() override;

private:
    /// A figure that was lifted to the effects, and where it belongs.
    struct Lifted {
        Ref<engine::SkeletonPlayer> figure;
        std::string layer;
        int order;
    };
    void Lift(const SceneObject* pawn);
    void PutBack();
    void Strike();

    Ref<engine::SpriteRenderer> bolt_, wave_;
    Ref<engine::ParticleEmitter> smoke_;
    ServiceBridge<Application::Shouter::ISoundManager> sounds_;
    std::vector<Lifted> lifted_;
    engine::CancellationSource run_;
};

}  // namespace TandrelRudivirod::Presentation

#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/base/core/game_names.h"
#include "client/base/core/react/event.h"
#include "client/screens/fx/sequences/tween_data.h"
#include "engine/scene/event_call.h"

namespace Kestrow::SDK::VFX {

enum class SpawnBehaviour { SingleFrame, MultipleFrames };
inline std::vector<engine::EnumValue> EnumNames(SpawnBehaviour*) { return {{"SingleFrame", 0}, {"MultipleFrames", 1}}; }

namespace Particles {

/// Has a handful of things fly from a source to a destination: the coins of a prize to the player's counter. Each
/// flight is the steps of a sequence, one after another, with the destination as the target of those that move to one.
/// A thing begins at scale 0, so one of the steps has to let it grow.
class ParticleTweener : public Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<ParticleTweener>& type);

    /// As often as you like, also while others fly.
    void Emit();

    React::Event<> OnBeforeEmit;
    React::Event<> OnParticleComplete;  ///< one has arrived
    /// The last one of a call of Emit. Follows each OnBeforeEmit, also when this is switched off meanwhile.
    React::Event<> OnAllParticleComplete;
    React::Event<> OnAfterEmit;  ///< all are on their way

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnActiveChanged(bool active) override;
    void OnDie() override;

private:
    struct Burst {
        int flying = 0;
        bool isComplete = false;  ///< nothing more comes
        engine::Ref<engine::Transform> destination;
    };
    engine::Routine EmitParticles();
    engine::SceneObject& RequestParticle();
    void Fly(engine::SceneObject& particle, std::shared_ptr<Burst> burst);
    void Arrive(const engine::Ref<engine::SceneObject>& particle, std::shared_ptr<Burst> burst);
    void EndIfAllArrived(const std::shared_ptr<Burst>& burst);
    static void ResetParticle(engine::SceneObject& particle, engine::SceneObject& parent);
    engine::Transform* FindDestination() const;

    bool playOnAwake_ = false;
    SpawnBehaviour spawnBehaviour_ = SpawnBehaviour::SingleFrame;
    engine::Ref<engine::Canvas> renderCanvas_;  ///< where they fly; none: below this object
    std::shared_ptr<const engine::SceneObject> particleSprite_;
    engine::Ref<engine::Transform> sourceTransform_;  ///< none: this object
    engine::Ref<engine::Transform> destinationTransform_;
    bool useExternalDestination_ = false;
    std::string externalDestination_;  ///< the name of an object anywhere, found when they leave
    engine::Vec2 randomSpawnAmount_;   ///< up to, not including, the second
    engine::Vec2 randomSpawnOffset_;
    engine::Vec2 randomDurationMultiplier_;  ///< above 1: a step may take that much longer
    std::shared_ptr<const Tweening::Sequencer::TweenSequencerAsset> sequencer_;
    std::vector<engine::EventCall> onBeforeEmit_, onParticleComplete_, onAllParticleComplete_, onAfterEmit_;

    engine::Ref<engine::SceneObject> particlePoolRoot_;
    std::vector<engine::Ref<engine::SceneObject>> pooledParticles_, activeParticles_;
    std::vector<std::shared_ptr<Burst>> bursts_;  ///< that haven't ended
};

}  // namespace Particles
}  // namespace Kestrow::SDK::VFX

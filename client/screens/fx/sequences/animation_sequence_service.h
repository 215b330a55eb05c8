#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "client/screens/fx/sequences/animation_sequence.h"
#include "engine/assets/data_asset.h"

namespace Kestrow::SDK::Animation {

/// The template of a sequence, by the name under which it is played.
struct AnimationSequenceDefinition {
    static void Describe(engine::ClassBuilder<AnimationSequenceDefinition>& type);

    std::string SequenceName = "New Sequence";
    std::shared_ptr<const engine::SceneObject> Director;
};

/// All sequences of a scene.
class AnimationSequencesAsset : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<AnimationSequencesAsset>& type);
    std::vector<AnimationSequenceDefinition> Sequences;
};

/// Gives the tracks of a timeline whom they act on.
class ITimelineBinderService : public KestrowLib::IOC::IService {
public:
    /// Tracks of other groups keep whom they have.
    virtual void Bind(PlayableDirector& director, const std::string& trackGroup, engine::SceneObject* object) = 0;
};

class TimelineBinderService : public ITimelineBinderService {
public:
    void Bind(PlayableDirector& director, const std::string& trackGroup, engine::SceneObject* object) override;
};

/// Plays short scenes over the match by their names:
///   sequences_->SetActors({{"Killer", killer}, {"Victim", victim}});
///   sequences_->PlaySequence("DeathLightning", AnimationSequenceEndActions::Deactivate, place, onEnded);
class IAnimationSequenceService : public KestrowLib::IOC::IService {
public:
    virtual void Initialize(std::shared_ptr<const AnimationSequencesAsset> sequences) = 0;
    /// What darkens the scene behind those who take part.
    virtual void SetDim(engine::SceneObject* dim, const std::string& trackGroup) = 0;
    /// The actors take part in all sequences played from now on, each until another one gets its part.
    virtual void SetActors(const std::vector<TimelineActor>& actors) = 0;
    /// At a place in the world; without a name it is "Default". An unknown sequence has ended at once.
    virtual void PlaySequence(const std::string& name, AnimationSequenceEndActions endAction, engine::Vec3 position,
                              engine::Delegate<void()> onEnded) = 0;
    /// The match is over: nobody takes part any more.
    virtual void Dispose() = 0;
};

class AnimationSequenceService : public IAnimationSequenceService {
public:
    static void Describe(engine::ClassBuilder<AnimationSequenceService>& type);

    void Initialize(std::shared_ptr<const AnimationSequencesAsset> sequences) override {
        animationSequencesAsset_ = std::move(sequences);
    }
    void SetDim(engine::SceneObject* dim, const std::string& trackGroup) override;
    void SetActors(const std::vector<TimelineActor>& actors) override;
    void PlaySequence(const std::string& name, AnimationSequenceEndActions endAction, engine::Vec3 position,
                      engine::Delegate<void()> onEnded) override;
    void Dispose() override;

private:
    engine::Ref<AnimationSequence> Create(const std::string& name) const;

    KestrowLib::IOC::ServiceBridge<ITimelineBinderService> binder_;
    std::shared_ptr<const AnimationSequencesAsset> animationSequencesAsset_;
    std::vector<TimelineActor> actors_;
    std::map<std::string, engine::Ref<AnimationSequence>> persistentSequences_;
};

/// Tells the service of the sequences of its scene, and who takes part in all of them.
class AnimationSequenceInitializer : public Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<AnimationSequenceInitializer>& type);

    /// At the scene's own place for it, or in the middle of the world.
    void PlaySequence(const std::string& name, AnimationSequenceEndActions endAction, engine::Delegate<void()> onEnded);

protected:
    void OnStart() override;
    void OnDie() override;

private:
    KestrowLib::IOC::ServiceBridge<IAnimationSequenceService> service_;
    std::shared_ptr<const AnimationSequencesAsset> sequencesAsset_;
    engine::Ref<engine::SceneObject> dim_;
    std::string dimTrackGroup_ = "Dim";
    std::vector<TimelineActor> actors_;
    engine::Ref<engine::Transform> targetPositionTransform_;
};

}  // namespace Kestrow::SDK::Animation

#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/core/ioc/service.h"
#include "client/fx/sequences/animation_sequence.h"

namespace Kestrow::SDK::Animation {

/// What becomes of a sequence's object when it has ended.
enum class AnimationSequenceEndActions {
    None,
    Destroy,
    Deactivate,  ///< it waits for the next play of the same name
};

/// The template of a sequence, by the name under which it is played.
struct AnimationSequenceDefinition {
    static void Describe(engine::ClassBuilder<AnimationSequenceDefinition>& type) {
        type.Field("sequenceName", &AnimationSequenceDefinition::SequenceName)
            .Field("director", &AnimationSequenceDefinition::Director);
    }

    std::string SequenceName;
    std::shared_ptr<const engine::SceneObject> Director;
};

/// Plays short scenes over the match by their names. One for each match.
class IAnimationSequenceService : public KestrowLib::IOC::IService {
public:
    virtual void Initialize(std::vector<AnimationSequenceDefinition> sequences) = 0;
    /// They take part in all sequences played from now on, each until another one gets its part.
    virtual void SetActors(const std::vector<TimelineActor>& actors) = 0;
    /// At a place in the world; without a name it is "Default". An unknown sequence has ended at once.
    virtual void PlaySequence(const std::string& name, AnimationSequenceEndActions endAction, engine::Vec3 position,
                              engine::Delegate<void()> onEnded) = 0;
};

class AnimationSequenceService : public IAnimationSequenceService {
public:
    void Initialize(std::vector<AnimationSequenceDefinition> sequences) override { sequences_ = std::move(sequences); }
    void SetActors(const std::vector<TimelineActor>& actors) override;
    void PlaySequence(const std::string& name, AnimationSequenceEndActions endAction, engine::Vec3 position,
                      engine::Delegate<void()> onEnded) override;

private:
    engine::Ref<AnimationSequence> Create(const std::string& name) const;
    engine::Task<> Play(engine::Ref<AnimationSequence> sequence, AnimationSequenceEndActions endAction,
                        engine::Delegate<void()> onEnded);

    std::vector<AnimationSequenceDefinition> sequences_;
    std::vector<TimelineActor> actors_;
    std::map<std::string, engine::Ref<AnimationSequence>> persistentSequences_;
};

/// Tells the service of the sequences of its scene.
class AnimationSequenceInitializer : public Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<AnimationSequenceInitializer>& type);

protected:
    void OnStart() override;

private:
    KestrowLib::IOC::ServiceBridge<IAnimationSequenceService> service_;
    std::vector<AnimationSequenceDefinition> sequences_;
};

}  // namespace Kestrow::SDK::Animation

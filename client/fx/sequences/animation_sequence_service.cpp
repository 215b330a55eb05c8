/*
 * Plays named sequences over a scene with the actors that were set beforehand. The initializer
 * hands over the definitions at its start; PlaySequence then takes a kept instance or makes one,
 * places it and runs it. The end action decides whether the instance is switched off, destroyed or
 * left as it is, and onEnded is called last.
 */
#include "client/fx/sequences/animation_sequence_service.h"

#include <algorithm>

#include "client/core/diagnostics/rudivirod_logger.h"
#include "client/core/ioc/active_container.h"

namespace Kestrow::SDK::Animation {

engine::SceneObject* AnimationSequence::Find(const std::vector<TimelineActor>& actors, std::string_view trackGroup) {
    const auto found = std::ranges::find(actors, trackGroup, &TimelineActor::AssignedTrackGroup);
    return found == actors.end() ? nullptr : found->Object.Get();
}

void AnimationSequenceService::SetActors(const std::vector<TimelineActor>& actors) {
    for (const TimelineActor& actor : actors) {
        // Merges by part: a new "Killer" replaces the object of the old one, while parts that
        // aren't in the list keep theirs.
        const auto held = std::ranges::find(actors_, actor.AssignedTrackGroup, &TimelineActor::AssignedTrackGroup);
        if (held == actors_.end())
            actors_.push_back(actor);
        else
            held->Object = actor.Object;
    }
}

engine::Ref<AnimationSequence> AnimationSequenceService::Create(const std::string& name) const {
    const auto known =
        std::find_if(sequences_.begin(), sequences_.end(), [&](const AnimationSequenceDefinition& sequence) {
            // An entry without a template is passed over, so a later one of the same name can
            // still be found.
            return sequence.SequenceName == name && sequence.Director;
        });
    if (known == sequences_.end()) return nullptr;
    return KestrowLib::IOC::ActiveContainer::Instantiate(known->Director).Get<AnimationSequence>();
}

void AnimationSequenceService::PlaySequence(const std::string& name, AnimationSequenceEndActions endAction,
                                            engine::Vec3 position, engine::Delegate<void()> onEnded) {
    const std::string key = name.empty() ? "Default" : name;
    engine::Ref<AnimationSequence> sequence = persistentSequences_[key];
    // Empty for a new name, and also when a kept instance has been destroyed since; both lead to a
    // new one.
    if (!sequence) {
        sequence = Create(key);
        // Only an instance that is switched off at its end is kept for the next time.
        if (endAction == AnimationSequenceEndActions::Deactivate) persistentSequences_[key] = sequence;
    }
    if (!sequence) {
        TandrelRudivirod::RudivirodLogger::Rudivirod().Error()("There is no animation sequence '{0}'", key);
        // Called on failure as well, so that a caller who waits for the end isn't left hanging.
        return onEnded();
    }
    sequence->Transform().SetPosition(position);
    // A kept instance was switched off when it last ended.
    sequence->Object().SetActive(true);
    Play(sequence, endAction, std::move(onEnded));
}

engine::Task<> AnimationSequenceService::Play(engine::Ref<AnimationSequence> sequence,
                                              AnimationSequenceEndActions endAction, engine::Delegate<void()> onEnded) {
    // The sequence gets its own copy of the actors, so a SetActors meanwhile counts only from the
    // next play on.
    co_await sequence->Play(actors_);
    if (endAction == AnimationSequenceEndActions::Deactivate) sequence->Object().SetActive(false);
    if (endAction == AnimationSequenceEndActions::Destroy) sequence->Object().Destroy();
    onEnded();
}

void AnimationSequenceInitializer::Describe(engine::ClassBuilder<AnimationSequenceInitializer>& type) {
    type.Base<Actor>()
        .Inject(&AnimationSequenceInitializer::service_)
        .Field("sequences", &AnimationSequenceInitializer::sequences_);
}

void AnimationSequenceInitializer::OnStart() {
    Actor::OnStart();
    service_->Initialize(sequences_);
}

}  // namespace Kestrow::SDK::Animation

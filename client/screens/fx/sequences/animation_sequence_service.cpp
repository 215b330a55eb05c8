/*
 * Creates short scenes from templates by name, binds the current actors to their tracks and plays
 * them, then destroys or keeps them. AnimationSequenceInitializer hands the service its asset, dim
 * and actors when the scene starts, and clears it when the scene dies. PlaySequence takes a kept
 * instance or creates one, places and activates it, binds the actors, and lets
 * AnimationSequence::Play run the director, whose OnStopped leads to the caller's callback and
 * then the end action.
 */
#include "client/screens/fx/sequences/animation_sequence_service.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "engine/console/console.h"

namespace Kestrow::SDK::Animation {

void AnimationSequence::Play(AnimationSequenceEndActions endAction, engine::Delegate<void()> onEnded) {
    ++plays_;
    animationSequenceEndAction_ = endAction;
    // Whoever waited for an earlier play is called last, when the new play is already set up. On a
    // first play this is an empty delegate, so calling an empty one has to be harmless.
    const auto former = std::exchange(onSequenceEndedAction_, std::move(onEnded));
    director_->OnStopped.AddListenerOnce<&AnimationSequence::OnStopped>(this);
    director_->Play(false);
    former();
}

void AnimationSequence::OnStopped() {
    // The callback may play this sequence again. If plays_ is 3 here and 4 afterwards, the end
    // action now belongs to the new play, and applying it would switch off or destroy what has
    // just begun.
    const int play = plays_;
    // Taken out before the call, so that a Play from within the callback doesn't find it as the
    // former one and call it again.
    std::exchange(onSequenceEndedAction_, {})();
    if (play != plays_) return;  // the callback has begun it anew
    switch (animationSequenceEndAction_) {
        case AnimationSequenceEndActions::Deactivate:
            return Object().SetActive(false);
        case AnimationSequenceEndActions::Destroy:
            return Object().Destroy();
        default:
            TandrelRudivirod::RudivirodLogger::Rudivirod().Error()(
                "'{0}' was played without an animationSequenceEndAction: it stays", Object().Name());
    }
}

void TimelineBinderService::Bind(PlayableDirector& director, const std::string& trackGroup,
                                 engine::SceneObject* object) {
    for (auto* track : director.Object().GetAllInTree<TimelineTrack>(true)) {
        // A track without a group is never bound from here, not even when trackGroup is empty too.
        // A null object is passed on, which leaves the matching tracks with nobody to act on.
        if (track->Group().empty() || track->Group() != trackGroup) continue;
        engine::Log("[BIND] - Binding in track group " + track->Group());
        track->Bind(object);
    }
}

void AnimationSequenceService::Describe(engine::ClassBuilder<AnimationSequenceService>& type) {
    type.Inject(&AnimationSequenceService::binder_);
}

void AnimationSequenceService::SetDim(engine::SceneObject* dim, const std::string& trackGroup) {
    SetActors({{trackGroup, dim}});
}

void AnimationSequenceService::SetActors(const std::vector<TimelineActor>& actors) {
    // Drops those whose object is gone since the last call. A new entry without an object stays
    // until the next call, so a play in between unbinds its group.
    std::erase_if(actors_, [](const TimelineActor& actor) { return !actor.Object; });
    for (const TimelineActor& actor : actors) {
        bool isHeld = false;
        // Goes over the entries added in this call, too, so of two new actors for "Killer" the
        // later one stays, and each group is held once.
        for (TimelineActor& held : actors_) {
            if (held.AssignedTrackGroup != actor.AssignedTrackGroup) continue;
            held.Object = actor.Object;
            isHeld = true;
        }
        if (!isHeld) actors_.push_back(actor);
    }
}

engine::Ref<AnimationSequence> AnimationSequenceService::Create(const std::string& name) const {
    if (!animationSequencesAsset_) return nullptr;
    // The first entry with this name and a template counts; one without a template is passed over.
    for (const auto& sequence : animationSequencesAsset_->Sequences)
        if (sequence.SequenceName == name && sequence.Director)
            return KestrowLib::IOC::ActiveContainer::Instantiate(sequence.Director).Get<AnimationSequence>();
    return nullptr;
}

void AnimationSequenceService::PlaySequence(const std::string& name, AnimationSequenceEndActions endAction,
                                            engine::Vec3 position, engine::Delegate<void()> onEnded) {
    const std::string key = name.empty() ? "Default" : name;
    const auto held = persistentSequences_.find(key);
    // A held sequence may have been destroyed meanwhile, for example after a play with Destroy.
    // Its reference is then empty, and a new one is created.
    engine::Ref<AnimationSequence> sequence = held == persistentSequences_.end() ? nullptr : held->second;
    if (!sequence) {
        sequence = Create(key);
        // Only these are kept, so playing the same name again restarts the one instance. Others
        // are created for each play and may run side by side.
        if (sequence && endAction == AnimationSequenceEndActions::Deactivate) persistentSequences_[key] = sequence;
    }
    if (!sequence) {
        TandrelRudivirod::RudivirodLogger::Rudivirod().Error()("There is no animation sequence '{0}'", key);
        // Called here too, so that a caller waiting for the end isn't left waiting.
        return onEnded();
    }
    sequence->Transform().SetPosition(position);
    sequence->Object().SetActive(true);
    // Bound anew for each play, as a kept sequence still has the actors of its last one.
    for (const TimelineActor& actor : actors_)
        binder_->Bind(sequence->Director(), actor.AssignedTrackGroup, actor.Object.Get());
    sequence->Play(endAction, std::move(onEnded));
}

void AnimationSequenceService::Dispose() {
    persistentSequences_.clear();
    actors_.clear();
}

void AnimationSequenceInitializer::Describe(engine::ClassBuilder<AnimationSequenceInitializer>& type) {
    using Self = AnimationSequenceInitializer;
    type.Base<Actor>()
        .Inject(&Self::service_)
        .Field("sequencesAsset", &Self::sequencesAsset_)
        .Field("dim", &Self::dim_)
        .Field("dimTrackGroup", &Self::dimTrackGroup_)
        .Field("actors", &Self::actors_)
        .Field("targetPositionTransform", &Self::targetPositionTransform_);
}

void AnimationSequenceInitializer::OnStart() {
    Actor::OnStart();
    service_->Initialize(sequencesAsset_);
    // The dim comes first, so an entry of actors_ for the same group replaces it. SetActors also
    // drops a dim that isn't set.
    service_->SetDim(dim_.Get(), dimTrackGroup_);
    service_->SetActors(actors_);
}

void AnimationSequenceInitializer::OnDie() {
    if (service_.HasService()) service_->Dispose();
    Actor::OnDie();
}

void AnimationSequenceInitializer::PlaySequence(const std::string& name, AnimationSequenceEndActions endAction,
                                                engine::Delegate<void()> onEnded) {
    const engine::Vec3 place = targetPositionTransform_ ? targetPositionTransform_->Position() : engine::Vec3{};
    service_->PlaySequence(name, endAction, place, std::move(onEnded));
}

void AnimationSequenceDefinition::Describe(engine::ClassBuilder<AnimationSequenceDefinition>& type) {
    type.Field("sequenceName", &AnimationSequenceDefinition::SequenceName)
        .Field("director", &AnimationSequenceDefinition::Director);
}

void AnimationSequencesAsset::Describe(engine::ClassBuilder<AnimationSequencesAsset>& type) {
    type.Base<DataAsset>().Field("sequences", &AnimationSequencesAsset::Sequences);
}

}  // namespace Kestrow::SDK::Animation

/*
 * Plays animations by key on an object. The player looks the key up, takes the AnimationInstance
 * of its own object or a copy of the definition's template, and has it Init before Play, which
 * starts the figure, the timeline or both. A stop either eases the instance back and then lets go
 * of it, or clears everything at once. In both cases the instance is reset, which also gives back
 * its place among the players of a shared clip.
 */
#include "client/fx/keyed/keyed_animation_player.h"

#include "client/core/diagnostics/kw_log.h"
#include "client/fx/actions/composite_actions.h"
#include "client/fx/actions/node_actions.h"
#include "client/fx/players/timeline_animation_player.h"
#include "client/util/text/string_extensions.h"
#include "engine/anim/skeleton_player.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

namespace MiscExt = Extensions::MiscExt;
using Kestrow::SDK::Animation::PlayableDirector;

// One animation

std::vector<engine::EnumValue> EnumNames(AnimationInstance::PlayType*) {
    return {{"All", 0}, {"SpriteAnimation", 1}, {"EngineAnimation", 2}};
}

void AnimationInstance::Describe(engine::ClassBuilder<AnimationInstance>& type) {
    type.Base<AnimationEventManager>().Field("type", &AnimationInstance::Type);
}

void AnimationInstance::Init(AnimationPlayer& player, const AnimationDefinition& definition) {
    player_ = &player;
    definition_ = definition;
    // Comes before Play, because PlayFigure looks for the clip in the skeleton that the figure has
    // by then.
    if (auto* animator = Animator(); animator && definition.Library) animator->SetSkeleton(definition.Library);
}

void AnimationInstance::Play() {
    Object().SetActive(true);
    GatherNotifies();
    // Each test rules out the other kind, so All passes both and SpriteAnimation only this one.
    if (Type != PlayType::EngineAnimation) PlayFigure();
    if (Type != PlayType::SpriteAnimation) PlayTimeline();
}

void AnimationInstance::PlayTimeline() {
    if (auto* timeline = Get<PlayableDirector>()) return timeline->Play(false);
    DebugPrint("Can not play Engine Animation due to mising Animation or clip!", PrintType::Warning);
}

void AnimationInstance::PlayFigure() {
    auto* const animator = Animator();
    if (!animator || !animator->Play(definition_.ClipName))
        return DebugPrint("Can not play SpriteAnimation due to mising SpriteAnimator or collection!",
                          PrintType::Warning);
    const float length = animator->GetSkeleton()->DurationOf(definition_.ClipName);
    // A clip without length has no moment to share, and the division below needs one above 0.
    if (!definition_.SyncFrames || length <= 0) return;
    // Remembers that a count was taken, so that ResetInstance gives back exactly that one.
    isShared_ = true;
    const float passed = IAnimationManager::Current().GetCachedFrame(definition_.ClipName);
    // Wraps the time since the first player began into the clip: 1.75 s in a clip of 0.5 s leaves
    // 0.25 s, which is 0.5 of its length.
    animator->SetNormalizedTime(std::fmod(passed, length) / length);
}

void AnimationInstance::ResetInstance() {
    for (std::size_t i = Notifies().size(); i-- > 0;)
        if (const auto notify = Notifies()[i]) notify->ResetNotify();
    if (auto* animator = Animator()) animator->Rest();
    if (auto* timeline = Get<PlayableDirector>()) timeline->Stop();
    // The exchange lets a reset run repeatedly, as it does in a stop followed by Release and
    // OnDie, without counting down twice. It needs the old clip name, so it has to come before an
    // Init with another definition.
    if (std::exchange(isShared_, false)) IAnimationManager::Current().ClearFrameCache(definition_.ClipName);
}

void AnimationInstance::OnDie() {
    ResetInstance();
    AnimationEventManager::OnDie();
}

// The player

void AnimationPlayer::Describe(engine::ClassBuilder<AnimationPlayer>& type) {
    type.Base<Node>().Field("hideOriginalSprite", &AnimationPlayer::hideOriginalSprite_);
}

bool AnimationPlayer::IsPlaying(const std::string& animationKey) const {
    // An empty key never counts as playing, so PlayAnimation with one goes on to stop what plays,
    // and returns false.
    return !currentAnimationKey_.empty() &&
           Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(currentAnimationKey_, animationKey);
}

// An instance on the player's own object goes before the template. A copy gets the sorting layer
// and order of this object, so that it is drawn where the original was; one without an
// AnimationInstance is destroyed again.
AnimationInstance* AnimationPlayer::FindInstance(const std::string& key, const AnimationDefinition& definition) {
    if (auto* own = Get<AnimationInstance>()) return own;
    if (!definition.AnimationInstancePrefab) return nullptr;
    engine::SceneObject& object = InstantiateObject(*definition.AnimationInstancePrefab, &Object());
    auto* const instance = object.Get<AnimationInstance>();
    if (!instance) {
        object.Destroy();
        return nullptr;
    }
    MiscExt::SetSortingLayerRecursively(object, MiscExt::GetSortingLayer(*this));
    MiscExt::SetSortingOrderRecursively(object, MiscExt::GetSortingOrder(*this));
    object.SetName("AnimationInstance_" + key);
    return instance;
}

bool AnimationPlayer::PlayAnimation(const std::string& animationKey, std::optional<bool> enableDebug, PlayType type) {
    if (IsPlaying(animationKey)) return true;
    // Happens before the lookup: an unknown key ends the current animation, too.
    StopAnimation();
    const auto* known = animationKey.empty() ? nullptr : IAnimationManager::Current().GetAnimation(animationKey);
    if (!known) return false;
    // A copy, since the pointer leads into a bank that may be unregistered later.
    const AnimationDefinition definition = *known;
    AnimationInstance* const instance = FindInstance(animationKey, definition);
    if (!instance) {
        // Cuts short an easing that the stop above began, and brings the original picture back.
        StopAnimation(true);
        KWLog::E(CommonLogCategories::AnimationManager)("Can not play animation {0}!", animationKey);
        return false;
    }
    currentAnimInstance_ = instance;
    currentAnimationKey_ = animationKey;
    instance->Init(*this, definition);
    instance->EnableDebug = enableDebug.value_or(instance->EnableDebug);
    instance->Type = type.value_or(instance->Type);
    // Release takes this listener off again; otherwise an instance on the player's own object
    // would tell each moment twice after the next start.
    instance->OnTriggerEvent.AddListener<&AnimationPlayer::Tell>(this);
    instance->Play();
    ShowOriginal(false);
    const engine::Transform& place = instance->Transform();
    initialScale_ = place.LocalScale();
    initialPosition_ = place.LocalPosition();
    initialRotation_ = place.LocalRotation();
    return true;
}

bool AnimationPlayer::PlayChildAnimation(const std::string& animationKey, std::optional<bool> enableDebug,
                                         PlayType type) {
    if (!currentAnimInstance_) return false;
    auto& child = engine::SceneObject::Create("AnimationPlayer_" + animationKey, Object());
    // The child has a player of its own, so its key, its instance and its stop don't touch those
    // of this one. A forced stop here destroys the child.
    const bool plays = child.Add<AnimationPlayer>().PlayAnimation(animationKey, enableDebug, type);
    if (plays)
        MiscExt::SetSortingLayerRecursively(child, MiscExt::GetSortingLayer(*currentAnimInstance_));
    else
        child.Destroy();
    return plays;
}

void AnimationPlayer::Release(const engine::Ref<AnimationInstance>& instance) {
    if (!instance) return;
    instance->ResetInstance();
    instance->OnTriggerEvent.RemoveListener<&AnimationPlayer::Tell>(this);
    // An instance on the player's own object stays, as destroying it would take the player along.
    if (&instance->Object() != &Object()) instance->Object().Destroy();
    if (currentAnimInstance_ && currentAnimInstance_ != instance) return;  // another one has begun meanwhile
    currentAnimInstance_ = nullptr;
    ShowOriginal(true);
}

void AnimationPlayer::StopAnimation(bool force) {
    // Empties the place first, so that a new animation can take it while the old one still eases
    // back.
    const engine::Ref<AnimationInstance> instance = std::exchange(currentAnimInstance_, {});
    currentAnimationKey_.clear();
    if (force) {
        StopAllActions();
        // Goes through a copy of the list, because destroying a child may change the original.
        // This also catches copies that are still easing back and are no longer the current
        // instance.
        for (const auto& child : std::vector(Object().Children()))
            if (child->Get<AnimationPlayer>() || child->Get<AnimationInstance>()) child->Destroy();
        // Asked only after the loop, which may have destroyed the instance. Release would then
        // return early and leave the picture hidden.
        if (!instance) return ShowOriginal(true);
        return Release(instance);
    }
    if (!instance) return;
    constexpr float Seconds = 0.125f;
    const auto back = NodeActionParallel::Create({NodeActionScaleTo::Create(Seconds, initialScale_.x, initialScale_.y),
                                                  NodeActionMoveTo::Create(Seconds, initialPosition_.Xy()),
                                                  NodeActionRotateToQuat::Create(Seconds, initialRotation_)});
    // Ends the notifies and the clip at once; only scale, position and rotation take the 0.125 s
    // to return.
    instance->ResetInstance();
    RunAction(back->OnFinish({*this, [this, instance](NodeAction&) { Release(instance); }}), instance);
}

void AnimationPlayer::ShowOriginal(bool show) {
    if (auto* sprite = Get<engine::SpriteRenderer>(); sprite && hideOriginalSprite_) sprite->SetEnabled(show);
}

void AnimationPlayer::OnDie() {
    StopAnimation(true);
    Node::OnDie();
}

void AnimationPlayer::OnActiveChanged(bool active) {
    Node::OnActiveChanged(active);
    // Forced, so that no easing is left to finish on an inactive object.
    if (!active) StopAnimation(true);
}

}  // namespace KestrowLib

/*
 * Actions that a keyed animation sets off by the name of a notify: switching or sorting objects,
 * playing animations, sounds, shouts and particles, and raising further notifies. CanTrigger
 * decides whether a notify answers to a name and, for several kinds, whether the target has the
 * component needed. OnTiggerNotify then acts and may rely on that check. ResetNotify ends what is
 * still running where a kind keeps hold of it, and forgets it, so that the notify can start
 * afresh.
 */
#include "client/fx/keyed/anim_notify_kinds.h"

#include "client/core/neighbours/i_shouter.h"
#include "client/fx/keyed/keyed_animation_player.h"
#include "client/fx/players/timeline_animation_player.h"
#include "client/fx/sound/audio_manager.h"
#include "client/util/engine/vector_extensions.h"
#include "engine/anim/skeleton_player.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

template <class T>
T PickRandom(const std::vector<T>& all) {
    // An empty list gives an empty value, a blank path or a null reference, which the callers
    // check for.
    return all.empty() ? T() : all[std::size_t(engine::Application::Current().Random().Below(int(all.size())))];
}

}  // namespace

// On another object

void AnimNotifyGameObjectTarget::Describe(engine::ClassBuilder<AnimNotifyGameObjectTarget>& type) {
    type.Base<AnimNotify>().Field("target", &AnimNotifyGameObjectTarget::target_);
}
void AnimNotifyGameObjectTarget::ResetNotify() {
    AnimNotify::ResetNotify();
    target_ = nullptr;
}

void AnimNotifyActivate::Describe(engine::ClassBuilder<AnimNotifyActivate>& type) {
    type.Base<AnimNotifyGameObjectTarget>().Field("activate", &AnimNotifyActivate::activate_);
}

void AnimNotifySortingLayer::Describe(engine::ClassBuilder<AnimNotifySortingLayer>& type) {
    using Self = AnimNotifySortingLayer;
    type.Base<AnimNotifyGameObjectTarget>()
        .Field("updateLayer", &Self::updateLayer_)
        .Field("layerName", &Self::layerName_)
        .Field("updateOrder", &Self::updateOrder_)
        .Field("order", &Self::order_)
        .Field("increment", &Self::increment_);
}
void AnimNotifySortingLayer::OnTiggerNotify() {
    using namespace Extensions::MiscExt;
    // Layer and order have their own switches, so one can change while the other stays as it is.
    if (updateLayer_) SetSortingLayerRecursively(Target(), layerName_);
    if (!updateOrder_) return;
    if (increment_)
        IncSortingOrderRecursively(Target(), order_);
    else
        SetSortingOrderRecursively(Target(), order_);
}

void AnimNotifyPlayAnim::Describe(engine::ClassBuilder<AnimNotifyPlayAnim>& type) {
    type.Base<AnimNotifyGameObjectTarget>()
        .Field("clipName", &AnimNotifyPlayAnim::clipName_)
        .Field("loop", &AnimNotifyPlayAnim::loop_);
}
bool AnimNotifyPlayAnim::CanTrigger(const std::string& name) const {
    // The base check comes first, so the target is asked for its skeleton only once that has
    // passed.
    return AnimNotifyGameObjectTarget::CanTrigger(name) && Target()->Get<engine::SkeletonPlayer>();
}
void AnimNotifyPlayAnim::OnTiggerNotify() {
    // Followed without a check, since CanTrigger has already found the skeleton player. Calling
    // this without that check breaks the rule.
    auto& figure = *Target()->Get<engine::SkeletonPlayer>();
    // With no clip name the current animation is played again, with this notify's loop setting.
    // Its name is copied first, so that it does not depend on the player while that changes.
    figure.Play(clipName_.empty() ? std::string(figure.Current()) : clipName_, loop_);
}
void AnimNotifyPlayAnim::StopAnim() {
    // Unlike the trigger, a stop can come when there is no target or no skeleton, and then does
    // nothing.
    if (auto* figure = Target() ? Target()->Get<engine::SkeletonPlayer>() : nullptr) figure->Rest();
}
void AnimNotifyPlayAnim::ResetNotify() {
    // The stop must come before the base reset, which clears the target; afterwards there would be
    // no figure left to rest.
    StopAnim();
    AnimNotifyGameObjectTarget::ResetNotify();
}

bool AnimNotifyPlayAnimClip::CanTrigger(const std::string& name) const {
    return AnimNotifyGameObjectTarget::CanTrigger(name) && Target()->Get<Kestrow::SDK::Animation::PlayableDirector>();
}
void AnimNotifyPlayAnimClip::OnTiggerNotify() {
    Target()->Get<Kestrow::SDK::Animation::PlayableDirector>()->Play(false);
}
void AnimNotifyPlayAnimClip::StopAnim() {
    if (auto* timeline = Target() ? Target()->Get<Kestrow::SDK::Animation::PlayableDirector>() : nullptr)
        timeline->Stop();
}
void AnimNotifyPlayAnimClip::ResetNotify() {
    // As above, the timeline can only be reached while the target is still set.
    StopAnim();
    AnimNotifyGameObjectTarget::ResetNotify();
}

void AnimNotifyPlayAnimation::Describe(engine::ClassBuilder<AnimNotifyPlayAnimation>& type) {
    type.Base<AnimNotifyGameObjectTarget>().Field("animationKey", &AnimNotifyPlayAnimation::animationKey_);
}
bool AnimNotifyPlayAnimation::CanTrigger(const std::string& name) const {
    return AnimNotifyGameObjectTarget::CanTrigger(name) && Target()->Get<AnimationPlayer>();
}
void AnimNotifyPlayAnimation::OnTiggerNotify() { Target()->Get<AnimationPlayer>()->PlayAnimation(animationKey_); }

void AnimNotifyStopAnimation::Describe(engine::ClassBuilder<AnimNotifyStopAnimation>& type) {
    type.Base<AnimNotifyGameObjectTarget>().Field("useTarget", &AnimNotifyStopAnimation::useTarget_);
}
bool AnimNotifyStopAnimation::CanTrigger(const std::string& name) const {
    return AnimNotifyGameObjectTarget::CanTrigger(name) && Target()->Get<AnimationInstance>();
}
void AnimNotifyStopAnimation::OnTiggerNotify() {
    // Either the target's animation is stopped or the one that manages this notify. If the manager
    // is no AnimationInstance the cast gives null, and nothing is stopped.
    auto* const instance =
        useTarget_ ? Target()->Get<AnimationInstance>() : dynamic_cast<AnimationInstance*>(Manager());
    if (instance && instance->Player()) instance->Player()->StopAnimation();
}

// Sounds

void AnimNotifyPlaySound::Describe(engine::ClassBuilder<AnimNotifyPlaySound>& type) {
    using Self = AnimNotifyPlaySound;
    type.Base<AnimNotify>()
        .Field("resourcePaths", &Self::resourcePaths_)
        .Field("isGame", &Self::isGame_)
        .Field("volume", &Self::volume_)
        .Field("fade", &Self::fade_)
        .Field("fadeInTime", &Self::fadeInTime_)
        .Field("fadeOutTime", &Self::fadeOutTime_);
}
void AnimNotifyPlaySound::OnTiggerNotify() {
    auto* const audio = AudioManager::Instance();
    const std::string path = PickRandom(resourcePaths_);
    // Checked before loading, so that no sound is loaded while effects are switched off.
    if (!audio || path.empty() || !audio->IsSfxEnabled()) return;
    auto* const source = audio->LoadSound(path, !isGame_, RequiresTag());
    // A negative volume stands for the default one; 0 is a real volume and stays silent.
    const float volume = volume_ < 0 ? audio->DefaultSFXVolume() : volume_;
    // A fade starts from 0, and a negative time counts as 0. The source is kept in either case,
    // for StopActiveSound.
    if (fade_)
        audioSource_ = audio->PlayFade(source, 0, volume, std::max(0.f, fadeInTime_));
    else
        audioSource_ = audio->PlaySound(source, volume);
}
void AnimNotifyPlaySound::StopActiveSound() {
    auto* const audio = AudioManager::Instance();
    // The source is taken out of the field first, so a second stop finds nothing and cannot fade
    // or discard it twice.
    const auto source = std::exchange(audioSource_, {});
    if (!audio || !source) return;
    // The fade starts at the volume the source has now and lasts at least 0.01 seconds, even when
    // fadeOutTime_ is 0. Without a fade, or when none could be started, the source is discarded at
    // once.
    if (!fade_ || !audio->PlayFade(source.Get(), source->Volume(), 0, std::max(0.01f, fadeOutTime_), true, true))
        AudioManager::Discard(source.Get());
}
void AnimNotifyPlaySound::ResetNotify() {
    AnimNotify::ResetNotify();
    StopActiveSound();
}
void AnimNotifyPlaySound::OnDie() {
    // Stopped before the base ends the notify, since afterwards nobody would hold the source to
    // stop it.
    StopActiveSound();
    AnimNotify::OnDie();
}

void AnimNotifyPlayLoop::Describe(engine::ClassBuilder<AnimNotifyPlayLoop>& type) {
    type.Base<AnimNotifyPlaySound>().Field("stopOnPlay", &AnimNotifyPlayLoop::stopOnPlay_);
}
void AnimNotifyPlayLoop::OnTiggerNotify() {
    // With stopOnPlay_ each trigger starts the loop again. Without it, a trigger while the loop
    // still sounds changes nothing, so loops do not pile up.
    if (stopOnPlay_) StopActiveSound();
    if (!ActiveSound()) AnimNotifyPlaySound::OnTiggerNotify();
}

void AnimNotifyPlayShout::Describe(engine::ClassBuilder<AnimNotifyPlayShout>& type) {
    type.Base<AnimNotify>().Field("shout", &AnimNotifyPlayShout::shout_).Field("loop", &AnimNotifyPlayShout::loop_);
}
void AnimNotifyPlayShout::OnTiggerNotify() {
    loop_ ? IShouter::Current().ShoutLoop(shout_) : IShouter::Current().Shout(shout_);
}
void AnimNotifyPlayShout::StopShout() {
    // Only a loop has to be ended; a single shout is left to finish.
    if (loop_) IShouter::Current().StopShoutLoop(shout_);
}

// The rest

void AnimNotifyPlayParticles::Describe(engine::ClassBuilder<AnimNotifyPlayParticles>& type) {
    using Self = AnimNotifyPlayParticles;
    type.Base<AnimNotify>()
        .Field("particles", &Self::particles_)
        .Field("loop", &Self::loop_)
        .Field("stopOnPlay", &Self::stopOnPlay_)
        .Field("playbackSpeed", &Self::playbackSpeed_)
        .Field("gravityModifier", &Self::gravityModifier_)
        .Field("type", &Self::type_)
        .Field("burstMin", &Self::burstMin_)
        .Field("burstMax", &Self::burstMax_);
}
void AnimNotifyPlayParticles::OnTiggerNotify() {
    // The old system has to stop before the pick, which may put another one in currentSystem_.
    if (stopOnPlay_) StopParticles();
    currentSystem_ = PickRandom(particles_);
    // A system that is playing already is left alone, settings included.
    if (!currentSystem_ || currentSystem_->IsPlaying()) return;
    currentSystem_->SetLoop(loop_);
    currentSystem_->SetPlaybackSpeed(playbackSpeed_);
    currentSystem_->SetGravityModifier(gravityModifier_);
    // Emit gives off a random number of particles between the two burst limits and does not start
    // the system with Play.
    if (type_ == PlayType::Emit)
        return currentSystem_->Emit(Kestrow::SDK::Extensions::VectorExtensions::RandomRange(burstMin_, burstMax_));
    currentSystem_->Play();
}
void AnimNotifyPlayParticles::StopParticles() {
    if (currentSystem_) currentSystem_->Stop();
}
void AnimNotifyPlayParticles::ResetNotify() {
    AnimNotify::ResetNotify();
    // Stopped first, because the reference is needed for it and is dropped on the next line.
    StopParticles();
    currentSystem_ = nullptr;
}

void AnimNotifyPrint::Describe(engine::ClassBuilder<AnimNotifyPrint>& type) {
    type.Base<AnimNotify>().Field("text", &AnimNotifyPrint::text_).Field("type", &AnimNotifyPrint::type_);
}

void AnimNotifyDelayEvent::Describe(engine::ClassBuilder<AnimNotifyDelayEvent>& type) {
    type.Base<AnimNotify>()
        .Field("delayedEventName", &AnimNotifyDelayEvent::delayedEventName_)
        .Field("delay", &AnimNotifyDelayEvent::delay_);
}
bool AnimNotifyDelayEvent::CanTrigger(const std::string& name) const {
    // A notify with no event to raise never triggers.
    return !delayedEventName_.empty() && AnimNotify::CanTrigger(name);
}
void AnimNotifyDelayEvent::OnTiggerNotify() {
    // A new trigger replaces one that still waits. With a delay of 2 seconds and triggers at 0 and
    // 1, the event is raised once, at 3.
    pending_.Stop();
    // With a delay of 0 or less the event is raised within this call.
    if (delay_ > 0)
        pending_ = StartRoutine(Raise());
    else if (Manager())
        Manager()->TiggerAnimNotify(delayedEventName_);
}
engine::Routine AnimNotifyDelayEvent::Raise() {
    co_await engine::Delay(delay_);
    // Cleared before the event is raised, because that may trigger this same notify again, whose
    // Stop would then hit the routine that is still running here.
    pending_ = {};
    if (Manager()) Manager()->TiggerAnimNotify(delayedEventName_);
}
void AnimNotifyDelayEvent::ResetNotify() {
    AnimNotify::ResetNotify();
    // An event that still waits is dropped, so it cannot arrive after the reset.
    pending_.Stop();
}

void AnimNotifyChangeTriggerCount::Describe(engine::ClassBuilder<AnimNotifyChangeTriggerCount>& type) {
    type.Base<AnimNotifyTagTarget>().Field("newTriggerCount", &AnimNotifyChangeTriggerCount::newTriggerCount_);
}
void AnimNotifyEnableNotify::Describe(engine::ClassBuilder<AnimNotifyEnableNotify>& type) {
    type.Base<AnimNotifyTagTarget>().Field("enable", &AnimNotifyEnableNotify::enable_);
}

}  // namespace KestrowLib

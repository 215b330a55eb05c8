/*
 * Gives the notifies their concrete actions: switching, sorting and animating another object,
 * playing sounds, shouts and particles, or raising a name later. The kinds fill in OnTiggerNotify
 * or a step it calls, such as TriggerOnTarget or LoadSound, while the base class decides when an
 * event makes them fire. Sounds, particles and delayed names are remembered so that ResetNotify
 * can stop them. Firing by a tag goes around CanTrigger, so actions test again what they need. A
 * reset also clears target_, so whatever still needs the target has to come before it.
 */
#include "client/screens/legacy_ui/keyed/anim_notify_kinds.h"

#include "client/base/core/neighbours/i_shouter.h"
#include "client/base/util/engine/object_utils.h"
#include "client/base/util/engine/vector_extensions.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

template <class T>
T PickRandom(const std::vector<T>& all) {
    // An empty list gives a null reference or an empty string, which the callers have to test.
    return all.empty() ? T() : all[std::size_t(engine::Application::Current().Random().Below(int(all.size())))];
}

}  // namespace

// On another object

void AnimNotifyGameObjectTarget::Describe(engine::ClassBuilder<AnimNotifyGameObjectTarget>& type) {
    type.Base<AnimNotify>().Field("target", &AnimNotifyGameObjectTarget::target_);
}
void AnimNotifyGameObjectTarget::ResetNotify() {
    AnimNotify::ResetNotify();
    // A reset also drops the object that the data had set; target_ stays empty until it is set
    // again.
    target_ = nullptr;
}

void AnimNotifyActivate::Describe(engine::ClassBuilder<AnimNotifyActivate>& type) {
    type.Base<AnimNotifyGameObjectTarget>().Field("activate", &AnimNotifyActivate::activate_);
}

void AnimNotifyActivate::OnTiggerNotify() {
    if (TargetObject()) TargetObject()->SetActive(activate_);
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
    if (updateLayer_) SetSortingLayerRecursively(TargetObject(), layerName_);
    if (!updateOrder_) return;
    if (increment_)
        IncSortingOrderRecursively(TargetObject(), order_);
    else
        SetSortingOrderRecursively(TargetObject(), order_);
}

void AnimNotifyPlayAnim::Describe(engine::ClassBuilder<AnimNotifyPlayAnim>& type) {
    using Self = AnimNotifyPlayAnim;
    type.Base<AnimNotifyGameObjectTarget>()
        .Field("useDefaultClip", &Self::useDefaultClip_)
        .Field("syncFrames", &Self::syncFrames_)
        .Field("clipName", &Self::clipName_)
        .Field("startTime", &Self::startTime_)
        .Field("startFrame", &Self::startFrame_)
        .Field("type", &Self::type_);
}
engine::SpriteAnimator::Clip AnimNotifyPlayAnim::GetClip() const {
    const auto* animator = Target();
    if (!animator) return nullptr;
    // An empty name means the default clip too.
    return useDefaultClip_ || clipName_.empty() ? animator->DefaultClip() : animator->FindClip(clipName_);
}
bool AnimNotifyPlayAnim::CanTrigger(const std::string& name) const {
    return GetClip() && AnimNotifyComponentTarget::CanTrigger(name);
}
bool AnimNotifyPlayAnim::RequiresTag() const {
    // A looping clip goes on until it is stopped, so the base refuses its events while the tag is
    // empty. The clip is looked up at each call, so the answer follows the target.
    const auto clip = GetClip();
    return clip && clip->IsLooping();
}
void AnimNotifyPlayAnim::TriggerOnTarget(engine::SpriteAnimator& target) {
    // An instance set to EngineAnimation is opened to All before the sprite clip starts; StopAnim
    // does not set it back.
    if (auto* instance = target.Get<AnimationInstance>())
        if (instance->Type == AnimationInstance::PlayType::EngineAnimation)
            instance->Type = AnimationInstance::PlayType::All;
    const auto clip = GetClip();
    // CanTrigger has looked for the clip already, but firing by a tag skips that test.
    if (!clip) return;
    // An explicit start frame or time wins over syncFrames_, which counts only for the remaining
    // way of playing.
    if (type_ == PlayType::PlayFromFrame) return target.PlayFromFrame(clip, startFrame_);
    if (type_ == PlayType::PlayFrom) return target.Play(clip, startTime_);
    if (syncFrames_ && AnimEventManager())
        return target.PlayFromFrame(clip, IAnimationManager::Current().GetCachedFrame(clip));
    target.Play(clip);
}
void AnimNotifyPlayAnim::StopAnim() {
    // A clip is found only through an animator, so Target() is not null past this test.
    if (GetClip()) Target()->StopAndResetFrame();
}
void AnimNotifyPlayAnim::ResetNotify() {
    // Has to come before the base, which clears target_ and with it the way to the animator.
    StopAnim();
    AnimNotifyGameObjectTarget::ResetNotify();
}

void AnimNotifyPlayAnimClip::Describe(engine::ClassBuilder<AnimNotifyPlayAnimClip>& type) {
    type.Base<AnimNotifyGameObjectTarget>().Field("clipName", &AnimNotifyPlayAnimClip::clipName_);
}
void AnimNotifyPlayAnimClip::StopAnim() {
    if (auto* player = Target()) player->Stop();
}
void AnimNotifyPlayAnimClip::ResetNotify() {
    StopAnim();
    AnimNotifyGameObjectTarget::ResetNotify();
}

void AnimNotifyPlayAnimation::Describe(engine::ClassBuilder<AnimNotifyPlayAnimation>& type) {
    type.Base<AnimNotifyGameObjectTarget>().Field("animationKey", &AnimNotifyPlayAnimation::animationKey_);
}

void AnimNotifyStopAnimation::Describe(engine::ClassBuilder<AnimNotifyStopAnimation>& type) {
    type.Base<AnimNotifyGameObjectTarget>().Field("useTarget", &AnimNotifyStopAnimation::useTarget_);
}
void AnimNotifyStopAnimation::OnTiggerNotify() {
    if (useTarget_) return AnimNotifyComponentTarget::OnTiggerNotify();
    // Without useTarget_ it stops its own manager's animation, provided that the manager is an
    // AnimationInstance; otherwise the cast gives null and nothing happens.
    if (auto* own = dynamic_cast<AnimationInstance*>(AnimEventManager())) TriggerOnTarget(*own);
}
void AnimNotifyStopAnimation::TriggerOnTarget(AnimationInstance& target) {
    if (target.Player()) target.Player()->StopAnimation();
}

// Sounds

void AnimNotifySound::Describe(engine::ClassBuilder<AnimNotifySound>& type) {
    using Self = AnimNotifySound;
    type.Base<AnimNotify>()
        .Field("resourcePaths", &Self::resourcePaths_)
        .Field("isGame", &Self::isGame_)
        .Field("volume", &Self::volume_)
        .Field("fade", &Self::fade_)
        .Field("fadeInTime", &Self::fadeInTime_)
        .Field("fadeOutTime", &Self::fadeOutTime_);
}
void AnimNotifySound::OnAwake() {
    AnimNotify::OnAwake();
    // Negative times from the data become 0, so -0.5 means no fading time.
    fadeInTime_ = std::max(0.f, fadeInTime_);
    fadeOutTime_ = std::max(0.f, fadeOutTime_);
}
float AnimNotifySound::GetVolume() const {
    const auto* const audio = AudioManager::Instance();
    // Below 0 stands for the default volume, while 0 is kept as silence. Without an AudioManager
    // the negative value itself comes back.
    return volume_ < 0 && audio ? audio->DefaultSFXVolume() : volume_;
}
AnimNotifySound::Source* AnimNotifySound::LoadOneOfThePaths() const {
    auto* const audio = AudioManager::Instance();
    const std::string path = PickRandom(resourcePaths_);
    return audio && audio->IsSfxEnabled() && !path.empty() ? audio->LoadSound(path, !isGame_) : nullptr;
}
void AnimNotifySound::OnTiggerNotify() {
    if (auto* source = LoadSound()) audioSource_ = PlaySound(*source);
}
AnimNotifySound::Source* AnimNotifySound::PlaySound(Source& source) {
    auto& audio = *AudioManager::Instance();
    // The fade starts from the source's present volume: a sound at 0.4 goes on from 0.4 instead of
    // jumping.
    return fade_ ? audio.PlayFade(&source, source.Volume(), GetVolume(), fadeInTime_)
                 : audio.PlaySound(&source, GetVolume());
}
void AnimNotifySound::StopActiveSound() {
    auto* const audio = AudioManager::Instance();
    // Emptied before anything else, so a second call, such as OnDie after ResetNotify, finds
    // nothing to stop.
    const auto source = std::exchange(audioSource_, {});
    if (!audio || !source) return;
    fade_ ? audio->FadeAway(source.Get(), fadeOutTime_) : AudioManager::Discard(source.Get());
}
void AnimNotifySound::ResetNotify() {
    AnimNotify::ResetNotify();
    StopActiveSound();
}
void AnimNotifySound::OnDie() {
    AnimNotify::OnDie();
    StopActiveSound();
}

AnimNotifySound::Source* AnimNotifyPlaySound::PlaySound(Source& source) {
    Source* const playing = AnimNotifySound::PlaySound(source);
    // A sound that ends by itself is destroyed after the length of its clip; a looping one stays
    // until it is stopped.
    if (playing && playing->Clip() && !playing->IsLooping()) Utils::Destroy(playing, playing->Clip()->Length());
    return playing;
}

void AnimNotifyPlayLoop::Describe(engine::ClassBuilder<AnimNotifyPlayLoop>& type) {
    type.Base<AnimNotifySound>().Field("stopOnPlay", &AnimNotifyPlayLoop::stopOnPlay_);
}
AnimNotifySound::Source* AnimNotifyPlayLoop::LoadSound() {
    // Stopping empties the active sound, so a new path is drawn below. Without stopOnPlay_ a sound
    // still there is used again.
    if (stopOnPlay_) StopActiveSound();
    return ActiveSound() ? ActiveSound() : LoadOneOfThePaths();
}
AnimNotifySound::Source* AnimNotifyPlayLoop::PlaySound(Source& source) {
    // The same source without a fade plays on and does not start over; with one it goes through
    // PlayFade again.
    const bool goesOn = ActiveSound() == &source && !Fades();
    return goesOn ? &source : AnimNotifySound::PlaySound(source);
}

void AnimNotifyPlayShout::Describe(engine::ClassBuilder<AnimNotifyPlayShout>& type) {
    type.Base<AnimNotify>().Field("shout", &AnimNotifyPlayShout::shout_).Field("loop", &AnimNotifyPlayShout::loop_);
}
void AnimNotifyPlayShout::OnTiggerNotify() {
    loop_ ? IShouter::Current().ShoutLoop(shout_) : IShouter::Current().Shout(shout_);
}
void AnimNotifyPlayShout::StopShout() {
    // The loop is found by shout_ as it is now, so that must not change while the loop runs.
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
        .Field("randomSeed", &Self::randomSeed_)
        .Field("type", &Self::type_)
        .Field("burstMin", &Self::burstMin_)
        .Field("burstMax", &Self::burstMax_);
}
void AnimNotifyPlayParticles::OnAwake() {
    AnimNotify::OnAwake();
    // Keeps systems that play on their own from the start quiet until the notify fires.
    for (const auto& system : particles_)
        if (system) system->Stop();
}
void AnimNotifyPlayParticles::OnTiggerNotify() {
    const auto previous = currentSystem_;
    if (stopOnPlay_) StopParticles();
    currentSystem_ = PickRandom(particles_);
    const bool wasStopped = stopOnPlay_ && currentSystem_ == previous;  // its last particles may still fly
    // A system that plays and was not stopped just now is left alone, settings included. If A
    // plays and is drawn again, stopOnPlay_ starts it anew; without the flag nothing happens.
    if (!currentSystem_ || (currentSystem_->IsPlaying() && !wasStopped)) return;
    currentSystem_->SetLoop(loop_);
    currentSystem_->SetPlaybackSpeed(playbackSpeed_);
    currentSystem_->SetGravityModifier(gravityModifier_);
    currentSystem_->SetSeed(std::uint32_t(randomSeed_));
    if (type_ == PlayType::Emit)
        return currentSystem_->Emit(Kestrow::SDK::Extensions::VectorExtensions::RandomRange(burstMin_, burstMax_));
    currentSystem_->Play();
}
void AnimNotifyPlayParticles::StopParticles() {
    if (currentSystem_) currentSystem_->Stop();
}
void AnimNotifyPlayParticles::ResetNotify() {
    AnimNotify::ResetNotify();
    StopParticles();
    // Cleared after the stop, which needs it.
    currentSystem_ = nullptr;
}

void AnimNotifyPrint::Describe(engine::ClassBuilder<AnimNotifyPrint>& type) {
    type.Base<AnimNotify>()
        .Field("text", &AnimNotifyPrint::text_)
        .Field("type", &AnimNotifyPrint::type_)
        .Field("fullPath", &AnimNotifyPrint::fullPath_);
}

void AnimNotifyDelayEvent::Describe(engine::ClassBuilder<AnimNotifyDelayEvent>& type) {
    type.Base<AnimNotify>()
        .Field("delayedEventName", &AnimNotifyDelayEvent::delayedEventName_)
        .Field("delay", &AnimNotifyDelayEvent::delay_);
}
bool AnimNotifyDelayEvent::CanTrigger(const std::string& name) const {
    return !delayedEventName_.empty() && AnimNotify::CanTrigger(name);
}
void AnimNotifyDelayEvent::OnTiggerNotify() {
    // A new firing replaces the wait: with a delay of 2, firings at 0 and 1 raise the name once,
    // at 3. Without a delay the name is raised inside this firing, where the re-entry flag keeps
    // the notify from answering itself.
    pending_.Stop();
    if (delay_ > 0)
        pending_ = StartRoutine(Raise());
    else if (AnimEventManager())
        AnimEventManager()->TiggerAnimNotify(delayedEventName_);
}
engine::Routine AnimNotifyDelayEvent::Raise() {
    co_await engine::Delay(delay_);
    // Lets go of the routine before raising: the name may lead back to OnTiggerNotify, whose
    // pending_.Stop() would otherwise be aimed at the routine that is still running.
    pending_ = {};
    if (AnimEventManager()) AnimEventManager()->TiggerAnimNotify(delayedEventName_);
}
void AnimNotifyDelayEvent::ResetNotify() {
    AnimNotify::ResetNotify();
    // A name that is still waiting is dropped, not raised early.
    pending_.Stop();
}

void AnimNotifyChangeTriggerCount::Describe(engine::ClassBuilder<AnimNotifyChangeTriggerCount>& type) {
    // The target tags come with the base, whose CanTrigger refuses events as long as the data
    // names none.
    type.Base<AnimNotifyTagTarget>().Field("newTriggerCount", &AnimNotifyChangeTriggerCount::newTriggerCount_);
}
void AnimNotifyEnableNotify::Describe(engine::ClassBuilder<AnimNotifyEnableNotify>& type) {
    type.Base<AnimNotifyTagTarget>().Field("enable", &AnimNotifyEnableNotify::enable_);
}

}  // namespace KestrowLib

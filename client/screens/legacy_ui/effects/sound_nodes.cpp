/*
 * Plays the sounds of older screens in three ways. AudioNode holds a source loaded by the
 * AudioManager and has to be given one through Init before Play does anything. AudioClipPlayer
 * uses the AudioSource on its own object and turns a flag into a single start. ProgressSoundPlayer
 * leaves playback to the shouter and just chooses the clip and the moment.
 */
#include "client/screens/legacy_ui/effects/sound_nodes.h"

#include "client/base/core/behaviour/routine_extensions.h"
#include "client/screens/fx/sound/shouter_bank.h"

namespace KestrowLib {

void AudioNode::Describe(engine::ClassBuilder<AudioNode>& type) { type.Base<Node>(); }

// Without an AudioManager the node stays silent, as it has no source and counts as disabled.
// Whether sound is enabled is read here, and Play goes by that value.
void AudioNode::Init(const std::string& key, bool loop, bool sfx) {
    auto* const audio = AudioManager::Instance();
    if (!audio) return;
    source_ = audio->LoadSound(key, false, loop);
    isSfx_ = sfx;
    audioEnabled_ = sfx ? audio->IsSfxEnabled() : audio->IsMusicEnabled();
    defaultVolume_ = currentVolume_ = sfx ? audio->DefaultSFXVolume() : audio->DefaultBackgroundVolume();
}

void AudioNode::Play(float volume) {
    // A volume of 0 leaves before currentVolume_ changes, so UnMute still goes back to the last
    // volume that was played.
    if (volume == 0 || !audioEnabled_ || !source_) return;
    currentVolume_ = volume < 0 ? defaultVolume_ : volume;
    source_->SetVolume(currentVolume_);
    source_->Play();
}

void AudioNode::Stop() {
    if (source_) source_->Stop();
}

void AudioNode::SetSourceVolume(float volume) {
    if (source_) source_->SetVolume(volume);
}

// The old source is discarded once a new one is found, so a failed search leaves the current sound
// alone. The new sound starts at once if sound is enabled.
void AudioNode::SwitchToOther(const std::string& key, const std::string& fallbackKey, float newVolume, bool loop) {
    auto* const audio = AudioManager::Instance();
    if (!audio) return;
    const bool repeats = loop || !isSfx_;
    auto* other = audio->LoadSound(key, false, repeats);
    if (!other && !fallbackKey.empty()) other = audio->LoadSound(fallbackKey, false, repeats);
    if (!other) return;
    AudioManager::Discard(source_.Get());
    source_ = other;
    // Passing -1 on would make Play take the default volume. A sound playing at 0.4 therefore
    // hands over 0.4.
    Play(newVolume < 0 ? currentVolume_ : newVolume);
}

void AudioClipPlayer::Describe(engine::ClassBuilder<AudioClipPlayer>& type) {
    type.Base<Component>().Field("audioClip", &AudioClipPlayer::audioClip_).Field("play", &AudioClipPlayer::play_);
}

void AudioClipPlayer::FirstFrame() {
    if (auto* source = Get<engine::AudioSource>()) source->SetClip(audioClip_);
}

void AudioClipPlayer::Frame() {
    auto* const source = Get<engine::AudioSource>();
    // Clearing the flag makes one request play once. Without a source the flag is not touched, so
    // the request waits until there is one.
    if (source && std::exchange(play_, false)) source->Play();
}

void ProgressSoundPlayer::Describe(engine::ClassBuilder<ProgressSoundPlayer>& type) {
    using Self = ProgressSoundPlayer;
    type.Base<Node>()
        .Field("progressShouterKey", &Self::progressShouterKey_)
        .Field("progressCompletionShouterKey", &Self::progressCompletionShouterKey_)
        .Field("maxValue", &Self::maxValue_)
        .Field("playSoundOnProgress0", &Self::playSoundOnProgress0_)
        .Field("playSoundOnCompletion", &Self::playSoundOnCompletion_)
        .Field("progressSoundDelay", &Self::progressSoundDelay_)
        .Property("progress", nullptr, &Self::SetProgress);
}

void ProgressSoundPlayer::OnAwake() {
    Node::OnAwake();
    const auto bank = IShouter::Current().GetShouterBank(progressShouterKey_);
    // Without a bank the count stays 0, and SetProgress then lets the shouter choose for any
    // maxValue_ from 0 up.
    if (bank) numProgressSounds_ = bank->GetNumClipsForShout(progressShouterKey_);
}

void ProgressSoundPlayer::SetProgress(int progress) {
    IShouter& shouter = IShouter::Current();
    if (progress == 0 && playSoundOnProgress0_) {
        shouter.Shout(progressShouterKey_, 0);
        return;
    }
    // Steps count from 0, so a maxValue_ of 4 needs 5 clips, and step 3 then plays clip 3. With
    // any other number of clips the step says nothing about the clip.
    const int clip = numProgressSounds_ == maxValue_ + 1 ? progress : ShouterBank::AnyClip;
    // Holds copies of the key and the clip, because it may run after this method has returned.
    const auto play = [key = progressShouterKey_, clip] { IShouter::Current().Shout(key, clip); };
    if (progressSoundDelay_ > 0)
        Kestrow::SDK::Behaviour::RoutineExtensions::WaitForSecondsAndExec(*this, progressSoundDelay_, play);
    else
        play();
    // Does not wait for progressSoundDelay_, which holds back the step's sound alone.
    if (progress == maxValue_ && playSoundOnCompletion_) shouter.Shout(progressCompletionShouterKey_);
}

void NodeActionPlaySound::PerformActionLogic() {
    if (auto* audio = AudioManager::Instance()) audio->PlaySound(sound_, common_);
}

}  // namespace KestrowLib

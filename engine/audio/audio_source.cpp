#include "engine/audio/audio_source.h"

#include <algorithm>

#include "engine/app/application.h"

namespace engine {

void AudioSource::Describe(ClassBuilder<AudioSource>& type) {
    type.Base<Component>()
        .Field("clip", &AudioSource::clip_)
        .Field("loop", &AudioSource::loop_)
        .Field("volume", &AudioSource::volume_)
        .Field("playOnStart", &AudioSource::playOnStart_);
}

void AudioSource::SetClip(std::shared_ptr<const AudioClip> clip) {
    Stop();
    clip_ = std::move(clip);
}

void AudioSource::Play() {
    Stop();
    if (clip_) voice_ = Application::Current().Get<Audio>().Play(clip_, volume_, loop_);
}

void AudioSource::Stop() {
    if (voice_) voice_->Stop();
    voice_ = nullptr;
}

void AudioSource::SetLooping(bool loop) {
    loop_ = loop;
    if (voice_) voice_->SetLoops(loop);
}

void AudioSource::SetVolume(float volume) {
    volume_ = std::clamp(volume, 0.f, 1.f);
    if (voice_) voice_->SetVolume(volume_);
}

void AudioSource::FirstFrame() {
    if (playOnStart_) Play();
}

void AudioSource::EnabledChanged(bool enabled) {
    if (!enabled) Stop();
}

}  // namespace engine

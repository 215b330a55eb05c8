#pragma once

#include <memory>

#include "engine/audio/audio.h"
#include "engine/audio/audio_clip.h"
#include "engine/scene/component.h"

namespace engine {

/// Plays a clip, which it keeps alive. An object may have several of them.
class AudioSource : public Component {
public:
    static void Describe(ClassBuilder<AudioSource>& type);

    const std::shared_ptr<const AudioClip>& Clip() const { return clip_; }
    /// Ends what plays.
    void SetClip(std::shared_ptr<const AudioClip> clip);
    /// From the beginning; nothing without a clip.
    void Play();
    void Stop();
    bool IsPlaying() const { return voice_ && !voice_->HasEnded(); }

    bool IsLooping() const { return loop_; }
    void SetLooping(bool loop);
    /// From 0 to 1.
    float Volume() const { return volume_; }
    void SetVolume(float volume);

protected:
    void FirstFrame() override;
    void EnabledChanged(bool enabled) override;
    void Destroyed() override { Stop(); }

private:
    std::shared_ptr<const AudioClip> clip_;
    bool loop_ = false;
    float volume_ = 1;
    bool playOnStart_ = false;
    std::shared_ptr<Voice> voice_;
};

}  // namespace engine

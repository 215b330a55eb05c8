#pragma once

#include <string>

#include "client/base/core/neighbours/sound_keys.h"
#include "client/screens/fx/actions/node_action.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "client/screens/legacy_ui/node/node.h"

namespace KestrowLib {

/// A sound of an older screen: an effect, or music that repeats.
class AudioNode : public Node {
public:
    static void Describe(engine::ClassBuilder<AudioNode>& type);

    /// By its file in the game's sound folder.
    void Init(const std::string& key, bool loop = false, bool sfx = true);
    /// -1: the usual volume.
    void Play(float volume = -1);
    void Stop();
    /// The other key, if there is no such sound; none of both changes nothing. -1 keeps the volume. Music repeats in
    /// any case.
    void SwitchToOther(const std::string& key, const std::string& fallbackKey = {}, float newVolume = -1,
                       bool loop = false);
    void Mute() { SetSourceVolume(0); }
    void UnMute() { SetSourceVolume(currentVolume_); }
    engine::AudioSource* source() const { return source_.Get(); }

private:
    void SetSourceVolume(float volume);

    engine::Ref<engine::AudioSource> source_;
    bool isSfx_ = true;
    bool audioEnabled_ = false;
    float defaultVolume_ = 0, currentVolume_ = 0;
};

/// Plays a clip on the AudioSource of its object each time that `play` is set, as an animation or an event can do.
class AudioClipPlayer : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<AudioClipPlayer>& type);
    void Play() { play_ = true; }

protected:
    void FirstFrame() override;
    void Frame() override;

private:
    std::shared_ptr<const engine::AudioClip> audioClip_;
    bool play_ = false;
};

/// Tells by ear how far something has come: a sound for each step, and one for the end.
class ProgressSoundPlayer : public Node {
public:
    static void Describe(engine::ClassBuilder<ProgressSoundPlayer>& type);
    void SetProgress(int progress);

protected:
    void OnAwake() override;

private:
    ProgressSFXKeys progressShouterKey_ = ProgressSFXKeys::PROGRESS_001;
    ProgressSFXKeys progressCompletionShouterKey_ = ProgressSFXKeys::PROGRESS_001;
    int maxValue_ = 0;  ///< with a clip for each step up to it they come in order, else by chance
    bool playSoundOnProgress0_ = false;
    bool playSoundOnCompletion_ = false;
    float progressSoundDelay_ = 0;
    int numProgressSounds_ = 0;
};

/// Plays an effect by its file.
class NodeActionPlaySound : public NodeAction {
public:
    static NodeActionPtr Create(std::string sound, bool common) {
        return std::make_shared<NodeActionPlaySound>(std::move(sound), common);
    }
    NodeActionPlaySound(std::string sound, bool common) : sound_(std::move(sound)), common_(common) {}

protected:
    void PerformActionLogic() override;

private:
    std::string sound_;
    bool common_;
};

}  // namespace KestrowLib

#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

/// Effects and music by the name of their file below assets/sounds, without extension. Silent until the main loop opens
/// it, and on a device without sound; then it still answers as if it played.
class Audio {
public:
    Audio();
    ~Audio();
    Audio(const Audio&) = delete;

    /// False, with a logged reason, when there is no sound device.
    bool Open();

    /// False when there is no such sound.
    bool Play(const std::string& name, float volume = 1);
    /// Until StopLoop; starting it again changes nothing.
    bool PlayLoop(const std::string& name, float volume = 1);
    void StopLoop(const std::string& name);

    /// Repeats without end, in place of what played before.
    bool PlayMusic(const std::string& name, float volume = 1);
    void StopMusic(float fadeSeconds = 0.3f);
    bool IsMusicPlaying() const;
    const std::string& Music() const;

    /// An effect, a loop or the music of this name sounds now.
    bool IsPlaying(const std::string& name) const;
    /// An effect that was played once stays in memory.
    struct LoadedEffect {
        std::string name;
        std::int64_t bytes;
        float seconds;
        int channels;
    };
    std::vector<LoadedEffect> LoadedEffects() const;

    void SetEffectsOn(bool on);
    bool AreEffectsOn() const;
    /// Off: music falls silent, and comes back when it is switched on again.
    void SetMusicOn(bool on);
    bool IsMusicOn() const;
    /// While the game is paused nothing is heard.
    void Pause(bool paused);

private:
    struct Device;
    std::unique_ptr<Device> device_;
};

}  // namespace engine

#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <vector>

namespace engine {

class AudioClip;
class AudioDecoder;

/// One playing of a clip. Ends by itself when the clip does, unless it repeats.
class Voice {
public:
    Voice(std::shared_ptr<const AudioClip> clip, float volume, bool loops);
    ~Voice();

    void SetVolume(float volume) { volume_ = volume; }
    void SetLoops(bool loops) { loops_ = loops; }
    void Stop() { hasEnded_ = true; }
    bool HasEnded() const { return hasEnded_; }

private:
    friend class Audio;
    void AddTo(float* samples, int pairs);
    void Skip(std::int64_t pairs);

    const std::shared_ptr<const AudioClip> clip_;
    const std::int64_t length_;
    std::atomic<float> volume_;
    std::atomic<bool> loops_;
    std::atomic<bool> hasEnded_ = false;

    // Of whoever makes its time pass.
    std::unique_ptr<AudioDecoder> decoder_;
    float heardVolume_;
    std::int64_t place_ = 0;  ///< in pairs of samples
    bool hasSkipped_ = false;
};

/// Mixes everything that sounds, however much that is. Without a sound device nothing is heard, but all of it takes the
/// same time, that of the frames. Play through an AudioSource.
class Audio {
public:
    Audio() = default;
    ~Audio() { Close(); }
    Audio(const Audio&) = delete;

    /// False, with a logged reason, when there is no sound device.
    bool Open();
    void Close();

    std::shared_ptr<Voice> Play(std::shared_ptr<const AudioClip> clip, float volume, bool loops);
    /// While the game is paused nothing is heard, and everything waits.
    void Pause(bool paused);
    bool IsPaused() const { return isPaused_; }
    /// The voices that haven't ended.
    std::size_t CountVoices();

    /// The application calls it once a frame, with the seconds since the last one.
    void Step(float seconds);

private:
    void TakeArrivals();
    void Mix(float* samples, int pairs);

    std::uint32_t device_ = 0;
    bool isPaused_ = false;
    double owed_ = 0;  ///< parts of a pair that the last frames left over

    std::mutex arriving_;
    std::vector<std::shared_ptr<Voice>> arrivals_;
    std::mutex mixing_;
    std::vector<std::shared_ptr<Voice>> voices_;  ///< only the main thread lets go of them
};

}  // namespace engine

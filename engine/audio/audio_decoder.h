#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace engine {

/// What everything is mixed as: stereo, this many pairs of samples in a second.
constexpr int MixRate = 44100;

/// Reads a sound file from memory, which has to outlive it. One thread at a time.
class AudioDecoder {
public:
    /// None when it is neither OGG Vorbis nor MPEG.
    static std::unique_ptr<AudioDecoder> Open(const std::string& file);
    virtual ~AudioDecoder() = default;

    /// Writes up to so many pairs of samples; 0 at the end.
    virtual int Read(float* samples, int pairs) = 0;
    /// Goes on from the so many-th pair.
    virtual void Seek(std::int64_t pair) = 0;
    /// In seconds.
    virtual double Length() = 0;
    /// Of the file.
    virtual int Channels() const = 0;
};

}  // namespace engine

#pragma once

#include <memory>
#include <string>

#include "engine/base/listed.h"
#include "engine/base/tracked.h"

namespace engine {

/// A sound or a piece of music, kept as it lies in its file and read bit by bit while it sounds. An AudioSource plays
/// it. As an asset its path is that of the file without extension: "sounds/kill".
class AudioClip : public virtual Tracked, public Listed<AudioClip> {
public:
    /// A packaged one; none when it is missing. Whether it can be played shows when it is asked for its length: most
    /// sounds of a screen are never heard, and to look into all of them would hold up the first picture.
    static std::shared_ptr<AudioClip> Load(const std::string& path);
    /// Of the bytes of an OGG Vorbis or MPEG file, as downloads bring them. None for anything else, which is logged.
    static std::shared_ptr<AudioClip> Decode(std::string name, std::string file);

    const std::string& Name() const { return name_; }
    /// In seconds; 0 for a broken one, which is logged.
    float Length() const { return Measured().length_; }
    int Channels() const { return Measured().channels_; }
    const std::string& File() const { return file_; }

private:
    static constexpr int Unknown = -1;

    AudioClip(std::string name, std::string file) : name_(std::move(name)), file_(std::move(file)) {}
    const AudioClip& Measured() const;

    std::string name_;
    std::string file_;
    mutable float length_ = 0;
    mutable int channels_ = Unknown;
};

}  // namespace engine

#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/listed.h"
#include "engine/base/tracked.h"

namespace engine {

/// A sound or a piece of music, kept as it lies in its file and read bit by bit while it sounds. An AudioSource plays
/// it. As an asset its path is that of the file without extension: "sounds/kill".
class AudioClip : public virtual Tracked, public Listed<AudioClip> {
public:
    /// A packaged one; none when it is missing, and when it is broken, which is logged.
    static std::shared_ptr<AudioClip> Load(const std::string& path);
    /// Of the bytes of an OGG Vorbis or MPEG file, as downloads bring them. None for anything else, which is logged.
    static std::shared_ptr<AudioClip> Decode(std::string name, std::string file);

    const std::string& Name() const { return name_; }
    /// In seconds.
    float Length() const { return length_; }
    int Channels() const { return channels_; }
    /// What it takes in memory.
    std::int64_t Bytes() const { return std::int64_t(file_.size()); }
    const std::string& File() const { return file_; }

private:
    AudioClip(std::string name, std::string file) : name_(std::move(name)), file_(std::move(file)) {}

    std::string name_;
    std::string file_;
    float length_ = 0;
    int channels_ = 0;
};

}  // namespace engine

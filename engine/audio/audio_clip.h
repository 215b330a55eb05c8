#pragma once

#include <memory>
#include <string>

#include "engine/base/tracked.h"

namespace engine {

/// A sound in memory, as its file holds it: OGG, MP3 or WAV. For sounds that don't lie among the packaged ones: those
/// of bundles and downloads.
struct AudioClip : virtual Tracked {
    std::string name;  ///< that of its file
    std::string content;

    /// "sounds/kill" is the file sounds/kill.ogg, .mp3 or .wav, packaged or in a bundle. None when there is none.
    static std::shared_ptr<AudioClip> Load(const std::string& path);
    /// None for bytes that are no sound.
    static std::shared_ptr<AudioClip> Decode(std::string name, std::string content);
};

}  // namespace engine

#include "engine/audio/audio_clip.h"

#include "engine/assets/packaged_files.h"
#include "engine/console/console.h"

namespace engine {
namespace {

/// MP3 files begin with a tag, or with a frame: eleven bits that are set.
bool IsSound(std::string_view content) {
    if (content.size() < 12) return false;
    if (content.starts_with("OggS") || content.starts_with("ID3")) return true;
    if (content.starts_with("RIFF")) return content.substr(8, 4) == "WAVE";
    return content[0] == char(0xFF) && (content[1] & 0xE0) == 0xE0;
}

}  // namespace

std::shared_ptr<AudioClip> AudioClip::Decode(std::string name, std::string content) {
    if (!IsSound(content)) {
        LogWarning("'" + name + "' is no sound");
        return nullptr;
    }
    const auto clip = std::make_shared<AudioClip>();
    clip->name = std::move(name);
    clip->content = std::move(content);
    return clip;
}

std::shared_ptr<AudioClip> AudioClip::Load(const std::string& path) {
    for (const char* extension : {".ogg", ".mp3", ".wav"})
        if (auto content = ReadPackagedFile(path + extension))
            return Decode(path.substr(path.rfind('/') + 1), std::move(*content));
    return nullptr;
}

}  // namespace engine

#include "engine/audio/audio_clip.h"

#include "engine/assets/packaged_files.h"
#include "engine/audio/audio_decoder.h"
#include "engine/console/console.h"

namespace engine {

std::shared_ptr<AudioClip> AudioClip::Load(const std::string& path) {
    for (const char* extension : {".ogg", ".mp3"})
        if (auto file = ReadPackagedFile(path + extension))
            return Decode(path.substr(path.rfind('/') + 1), std::move(*file));
    return nullptr;
}

std::shared_ptr<AudioClip> AudioClip::Decode(std::string name, std::string file) {
    const std::shared_ptr<AudioClip> clip(new AudioClip(std::move(name), std::move(file)));
    const auto decoder = AudioDecoder::Open(clip->file_);
    if (!decoder) {
        LogWarning("'" + clip->name_ + "' is no sound that can be played");
        return nullptr;
    }
    clip->length_ = float(decoder->Length());
    clip->channels_ = decoder->Channels();
    return clip;
}

}  // namespace engine

#include "engine/audio/audio_clip.h"

#include "engine/assets/packaged_files.h"
#include "engine/audio/audio_decoder.h"
#include "engine/console/console.h"

namespace engine {

std::shared_ptr<AudioClip> AudioClip::Load(const std::string& path) {
    for (const char* extension : {".ogg", ".mp3"})
        if (auto file = ReadPackagedFile(path + extension))
            return std::shared_ptr<AudioClip>(new AudioClip(path.substr(path.rfind('/') + 1), std::move(*file)));
    return nullptr;
}

std::shared_ptr<AudioClip> AudioClip::Decode(std::string name, std::string file) {
    const std::shared_ptr<AudioClip> clip(new AudioClip(std::move(name), std::move(file)));
    return clip->Channels() ? clip : nullptr;
}

const AudioClip& AudioClip::Measured() const {
    if (channels_ != Unknown) return *this;
    const auto decoder = AudioDecoder::Open(file_);
    if (!decoder) LogWarning("'" + name_ + "' is no sound that can be played");
    length_ = decoder ? float(decoder->Length()) : 0;
    channels_ = decoder ? decoder->Channels() : 0;
    return *this;
}

}  // namespace engine

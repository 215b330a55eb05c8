#include "engine/audio/audio_decoder.h"

#include <SDL_audio.h>
#include <mpg123.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>
#include <vector>

namespace engine {
namespace {

/// Gives the libraries a file in memory to read.
struct MemoryFile {
    const std::string& bytes;
    std::size_t place = 0;

    std::size_t Read(void* to, std::size_t count) {
        count = std::min(count, bytes.size() - place);
        std::memcpy(to, bytes.data() + place, count);
        place += count;
        return count;
    }
    std::int64_t Seek(std::int64_t offset, int from) {
        const std::int64_t base = from == SEEK_SET ? 0 : from == SEEK_CUR ? place : bytes.size();
        if (base + offset < 0 || base + offset > std::int64_t(bytes.size())) return -1;
        return std::int64_t(place = std::size_t(base + offset));
    }
};

class VorbisDecoder : public AudioDecoder {
public:
    explicit VorbisDecoder(const std::string& bytes) : file_{bytes} {
        const ov_callbacks callbacks{[](void* to, std::size_t size, std::size_t count, void* file) {
                                         return static_cast<MemoryFile*>(file)->Read(to, size * count) / size;
                                     },
                                     [](void* file, ogg_int64_t offset, int from) {
                                         return static_cast<MemoryFile*>(file)->Seek(offset, from) < 0 ? -1 : 0;
                                     },
                                     nullptr, [](void* file) { return long(static_cast<MemoryFile*>(file)->place); }};
        isOpen_ = ov_open_callbacks(&file_, &vorbis_, nullptr, 0, callbacks) == 0;
        if (!isOpen_) return;
        const vorbis_info* info = ov_info(&vorbis_, -1);
        channels_ = info->channels;
        rate_ = info->rate;
        converter_.reset(SDL_NewAudioStream(AUDIO_F32SYS, Uint8(channels_), int(rate_), AUDIO_F32SYS, 2, MixRate));
        if (!converter_) isOpen_ = (ov_clear(&vorbis_), false);
    }
    ~VorbisDecoder() override {
        if (isOpen_) ov_clear(&vorbis_);
    }
    bool IsOpen() const { return isOpen_; }

    int Read(float* samples, int pairs) override {
        const int wanted = pairs * int(2 * sizeof(float));
        while (SDL_AudioStreamAvailable(converter_.get()) < wanted && Decode()) {
        }
        return std::max(0, SDL_AudioStreamGet(converter_.get(), samples, wanted)) / int(2 * sizeof(float));
    }
    void Seek(std::int64_t pair) override {
        ov_pcm_seek(&vorbis_, pair * rate_ / MixRate);
        SDL_AudioStreamClear(converter_.get());
        isAtEnd_ = false;
    }
    double Length() override { return std::max(0., ov_time_total(&vorbis_, -1)); }
    int Channels() const override { return channels_; }

private:
    /// False once nothing more comes.
    bool Decode() {
        if (isAtEnd_) return false;
        float** decoded = nullptr;
        int section = 0;
        const long count = ov_read_float(&vorbis_, &decoded, 1024, &section);
        if (count == OV_HOLE) return true;  // damaged there; what follows may be sound
        if (count <= 0) {
            isAtEnd_ = true;
            return SDL_AudioStreamFlush(converter_.get()) == 0;
        }
        mixed_.resize(std::size_t(count) * std::size_t(channels_));
        for (long i = 0; i < count; ++i)
            for (int channel = 0; channel < channels_; ++channel)
                mixed_[std::size_t(i * channels_ + channel)] = decoded[channel][i];
        return SDL_AudioStreamPut(converter_.get(), mixed_.data(), int(mixed_.size() * sizeof(float))) == 0;
    }

    struct FreeStream {
        void operator()(SDL_AudioStream* stream) const { SDL_FreeAudioStream(stream); }
    };

    MemoryFile file_;
    OggVorbis_File vorbis_{};
    bool isOpen_ = false;
    bool isAtEnd_ = false;
    int channels_ = 0;
    long rate_ = MixRate;
    std::unique_ptr<SDL_AudioStream, FreeStream> converter_;
    std::vector<float> mixed_;
};

class MpegDecoder : public AudioDecoder {
public:
    explicit MpegDecoder(const std::string& bytes) : file_{bytes} {
        [[maybe_unused]] static const int once = mpg123_init();
        mpeg_ = mpg123_new(nullptr, nullptr);
        if (!mpeg_) return;
        mpg123_param(mpeg_, MPG123_ADD_FLAGS, MPG123_QUIET | MPG123_FORCE_FLOAT, 0);
        mpg123_param(mpeg_, MPG123_FORCE_RATE, MixRate, 0);
        mpg123_format_none(mpeg_);
        mpg123_format(mpeg_, MixRate, MPG123_STEREO, MPG123_ENC_FLOAT_32);
        mpg123_replace_reader_handle(
            mpeg_,
            [](void* file, void* to, std::size_t count) {
                return ssize_t(static_cast<MemoryFile*>(file)->Read(to, count));
            },
            [](void* file, off_t offset, int from) {
                return off_t(static_cast<MemoryFile*>(file)->Seek(offset, from));
            },
            nullptr);
        long rate = 0;
        int encoding = 0;
        mpg123_frameinfo first{};
        isOpen_ = mpg123_open_handle(mpeg_, &file_) == MPG123_OK &&
                  mpg123_getformat(mpeg_, &rate, &channels_, &encoding) == MPG123_OK &&
                  mpg123_info(mpeg_, &first) == MPG123_OK;
        if (isOpen_) channels_ = first.mode == MPG123_M_MONO ? 1 : 2;
    }
    ~MpegDecoder() override { mpg123_delete(mpeg_); }
    bool IsOpen() const { return isOpen_; }

    int Read(float* samples, int pairs) override {
        std::size_t bytes = 0;
        mpg123_read(mpeg_, reinterpret_cast<unsigned char*>(samples), std::size_t(pairs) * 2 * sizeof(float), &bytes);
        return int(bytes / (2 * sizeof(float)));
    }
    void Seek(std::int64_t pair) override { mpg123_seek(mpeg_, off_t(pair), SEEK_SET); }
    double Length() override {
        mpg123_scan(mpeg_);  // else the length of one with a changing bit rate is a guess
        return double(std::max<off_t>(0, mpg123_length(mpeg_))) / MixRate;
    }
    int Channels() const override { return channels_; }

private:
    MemoryFile file_;
    mpg123_handle* mpeg_ = nullptr;
    bool isOpen_ = false;
    int channels_ = 0;
};

template <class Decoder>
std::unique_ptr<AudioDecoder> TryOpen(const std::string& file) {
    auto decoder = std::make_unique<Decoder>(file);
    return decoder->IsOpen() ? std::move(decoder) : nullptr;
}

}  // namespace

std::unique_ptr<AudioDecoder> AudioDecoder::Open(const std::string& file) {
    return file.starts_with("OggS") ? TryOpen<VorbisDecoder>(file) : TryOpen<MpegDecoder>(file);
}

}  // namespace engine

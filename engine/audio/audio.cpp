#include "engine/audio/audio.h"

#include <SDL.h>

#include <algorithm>
#include <array>

#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_decoder.h"
#include "engine/console/console.h"

namespace engine {

Voice::Voice(std::shared_ptr<const AudioClip> clip, float volume, bool loops)
    : clip_(std::move(clip)),
      length_(std::int64_t(double(clip_->Length()) * MixRate)),
      volume_(volume),
      loops_(loops),
      heardVolume_(volume) {}
Voice::~Voice() = default;

void Voice::Skip(std::int64_t pairs) {
    place_ += pairs;
    hasSkipped_ = true;
    if (place_ < length_) return;
    if (loops_ && length_ > 0)
        place_ %= length_;
    else
        hasEnded_ = true;
}

void Voice::AddTo(float* samples, int pairs) {
    const float from = heardVolume_, to = volume_;
    heardVolume_ = to;
    if (from <= 0 && to <= 0) return Skip(pairs);  // silent music costs nothing
    if (!decoder_) decoder_ = AudioDecoder::Open(clip_->File());
    if (!decoder_) return Stop();
    if (std::exchange(hasSkipped_, false)) decoder_->Seek(place_);

    std::array<float, 1024> read;
    bool isEmpty = false;
    for (int done = 0; done < pairs && !hasEnded_;) {
        const int count = decoder_->Read(read.data(), std::min(pairs - done, int(read.size() / 2)));
        for (int i = 0; i < count; ++i, ++done) {
            const float volume = from + (to - from) * float(done) / float(pairs);  // a jump would click
            samples[2 * done] += read[std::size_t(2 * i)] * volume;
            samples[2 * done + 1] += read[std::size_t(2 * i + 1)] * volume;
        }
        place_ += count;
        if (count > 0) {
            isEmpty = false;
        } else if (!loops_ || std::exchange(isEmpty, true)) {
            Stop();
        } else {
            decoder_->Seek(place_ = 0);
        }
    }
}

bool Audio::Open() {
    if (device_) return true;
    SDL_AudioSpec spec{};
    spec.freq = MixRate;
    spec.format = AUDIO_F32SYS;
    spec.channels = 2;
    spec.samples = 1024;
    spec.userdata = this;
    spec.callback = [](void* audio, Uint8* stream, int bytes) {
        static_cast<Audio*>(audio)->Mix(reinterpret_cast<float*>(stream), bytes / int(2 * sizeof(float)));
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
        LogWarning(std::string("There is no sound: ") + SDL_GetError());
        return false;
    }
    device_ = SDL_OpenAudioDevice(nullptr, 0, &spec, nullptr, 0);
    if (!device_) {
        LogWarning(std::string("There is no sound: ") + SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return false;
    }
    SDL_PauseAudioDevice(device_, isPaused_);
    return true;
}

void Audio::Close() {
    if (!device_) return;
    SDL_CloseAudioDevice(device_);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    device_ = 0;
}

std::shared_ptr<Voice> Audio::Play(std::shared_ptr<const AudioClip> clip, float volume, bool loops) {
    auto voice = std::make_shared<Voice>(std::move(clip), volume, loops);
    const std::lock_guard lock(arriving_);
    arrivals_.push_back(voice);
    return voice;
}

void Audio::Pause(bool paused) {
    isPaused_ = paused;
    if (device_) SDL_PauseAudioDevice(device_, paused);
}

void Audio::TakeArrivals() {
    const std::lock_guard lock(arriving_);
    voices_.insert(voices_.end(), arrivals_.begin(), arrivals_.end());
    arrivals_.clear();
}

void Audio::Mix(float* samples, int pairs) {
    std::fill_n(samples, 2 * pairs, 0.f);
    const std::lock_guard lock(mixing_);
    TakeArrivals();
    for (const auto& voice : voices_)
        if (!voice->HasEnded()) voice->AddTo(samples, pairs);
    for (int i = 0; i < 2 * pairs; ++i) samples[i] = std::clamp(samples[i], -1.f, 1.f);
}

void Audio::Step(float seconds) {
    const std::unique_lock lock(mixing_, std::try_to_lock);
    if (!lock) return;  // the next frame will do
    if (!device_ && !isPaused_) {
        TakeArrivals();
        owed_ += double(seconds) * MixRate;
        const auto pairs = std::int64_t(owed_);
        owed_ -= double(pairs);
        for (const auto& voice : voices_)
            if (!voice->HasEnded()) voice->Skip(pairs);
    }
    std::erase_if(voices_, [](const auto& voice) { return voice->HasEnded(); });
}

std::size_t Audio::CountVoices() {
    const std::lock_guard lock(mixing_);
    TakeArrivals();
    return std::size_t(std::ranges::count_if(voices_, [](const auto& voice) { return !voice->HasEnded(); }));
}

}  // namespace engine

#include "engine/audio/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <unordered_map>

#include "engine/assets/packaged_files.h"
#include "engine/console/console.h"

namespace engine {
namespace {

constexpr int Voices = 32;

int MixerVolume(float volume) { return int(volume * MIX_MAX_VOLUME); }

std::string SoundFile(const std::string& name) { return "sounds/" + name + ".ogg"; }

}  // namespace

struct Audio::Device {
    struct Loop {
        float volume;
        int channel = -1;  ///< none while effects are off
    };

    bool open = false;
    bool effectsOn = true;
    bool musicOn = true;
    std::unordered_map<std::string, Mix_Chunk*> chunks;
    std::unordered_map<std::string, Loop> loops;
    Mix_Music* music = nullptr;
    std::string musicName;
    float musicVolume = 1;

    Mix_Chunk* Find(const std::string& name) {
        const auto known = chunks.find(name);
        if (known != chunks.end()) return known->second;
        Mix_Chunk* chunk = Mix_LoadWAV(PackagedFilePath(SoundFile(name)).c_str());
        if (!chunk) LogWarning("The sound '" + name + "' can't be played: " + Mix_GetError());
        return chunks[name] = chunk;
    }
    int Start(const std::string& name, float volume, int loop) {
        Mix_Chunk* chunk = Find(name);
        const int channel = chunk ? Mix_PlayChannel(-1, chunk, loop) : -1;
        if (channel >= 0) Mix_Volume(channel, MixerVolume(volume));
        return channel;
    }
    void StartLoops() {
        if (!open || !effectsOn) return;
        for (auto& [name, loop] : loops)
            if (loop.channel < 0) loop.channel = Start(name, loop.volume, -1);
    }
    void Close() {
        if (!open) return;
        Mix_HaltChannel(-1);
        Mix_HaltMusic();
        for (const auto& [name, chunk] : chunks)
            if (chunk) Mix_FreeChunk(chunk);
        if (music) Mix_FreeMusic(music);
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
};

Audio::Audio() : device_(std::make_unique<Device>()) {}
Audio::~Audio() { device_->Close(); }

bool Audio::Open() {
    if (device_->open) return true;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) != 0) {
        LogWarning(std::string("There is no sound: ") + SDL_GetError());
        return false;
    }
    Mix_AllocateChannels(Voices);
    device_->open = true;
    return true;
}

bool Audio::Play(const std::string& name, float volume) {
    if (!PackagedFileExists(SoundFile(name))) return false;
    if (device_->open && device_->effectsOn) device_->Start(name, volume, 0);
    return true;
}

bool Audio::PlayLoop(const std::string& name, float volume) {
    if (!PackagedFileExists(SoundFile(name))) return false;
    device_->loops.try_emplace(name, Device::Loop{volume});
    device_->StartLoops();
    return true;
}

void Audio::StopLoop(const std::string& name) {
    const auto loop = device_->loops.find(name);
    if (loop == device_->loops.end()) return;
    if (loop->second.channel >= 0) Mix_FadeOutChannel(loop->second.channel, 80);
    device_->loops.erase(loop);
}

bool Audio::PlayMusic(const std::string& name, float volume) {
    if (!PackagedFileExists(SoundFile(name))) return false;
    if (device_->musicName == name) return true;
    device_->musicName = name;
    device_->musicVolume = volume;
    if (!device_->open) return true;
    Mix_HaltMusic();
    if (device_->music) Mix_FreeMusic(device_->music);
    device_->music = Mix_LoadMUS(PackagedFilePath(SoundFile(name)).c_str());
    if (!device_->music) {
        LogWarning("The music '" + name + "' can't be played: " + Mix_GetError());
        return true;
    }
    Mix_VolumeMusic(device_->musicOn ? MixerVolume(volume) : 0);
    Mix_FadeInMusic(device_->music, -1, 400);
    return true;
}

void Audio::StopMusic(float fadeSeconds) {
    device_->musicName.clear();
    if (device_->open) Mix_FadeOutMusic(int(fadeSeconds * 1000));
}

bool Audio::IsMusicPlaying() const { return !device_->musicName.empty(); }
const std::string& Audio::Music() const { return device_->musicName; }

bool Audio::IsPlaying(const std::string& name) const {
    if (device_->loops.contains(name) || (!name.empty() && device_->musicName == name)) return true;
    const auto known = device_->chunks.find(name);
    if (known == device_->chunks.end() || !known->second) return false;
    for (int channel = 0; channel < Voices; ++channel)
        if (Mix_Playing(channel) && Mix_GetChunk(channel) == known->second) return true;
    return false;
}

std::vector<Audio::LoadedEffect> Audio::LoadedEffects() const {
    int frequency = 0, channels = 0;
    Uint16 format = 0;
    if (!Mix_QuerySpec(&frequency, &format, &channels)) return {};
    const float bytesPerSecond = float(frequency) * float(channels) * SDL_AUDIO_BITSIZE(format) / 8;
    std::vector<LoadedEffect> effects;
    for (const auto& [name, chunk] : device_->chunks)
        if (chunk) effects.push_back({name, chunk->alen, float(chunk->alen) / bytesPerSecond, channels});
    return effects;
}

void Audio::SetEffectsOn(bool on) {
    device_->effectsOn = on;
    if (on) return device_->StartLoops();
    if (!device_->open) return;
    Mix_HaltChannel(-1);
    for (auto& [name, loop] : device_->loops) loop.channel = -1;
}
bool Audio::AreEffectsOn() const { return device_->effectsOn; }

void Audio::SetMusicOn(bool on) {
    device_->musicOn = on;
    if (device_->open) Mix_VolumeMusic(on ? MixerVolume(device_->musicVolume) : 0);
}
bool Audio::IsMusicOn() const { return device_->musicOn; }

void Audio::Pause(bool paused) {
    if (!device_->open) return;
    if (paused) {
        Mix_Pause(-1);
        Mix_PauseMusic();
    } else {
        Mix_Resume(-1);
        Mix_ResumeMusic();
    }
}

}  // namespace engine

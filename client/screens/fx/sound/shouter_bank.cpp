/*
 * Turns a shout key into a playing audio source. A subclass says how many clips a key has and
 * loads one by its index; the base class picks the index, asks the audio manager to load and play,
 * and arranges the callback. Init has to fill the bank before its keys can be found, and Cleanup
 * empties it. The banks in the second half keep only file names and build a resource path for each
 * load.
 */
#include "client/screens/fx/sound/shouter_bank.h"

#include "client/base/core/behaviour/routine_extensions.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/screens/fx/sound/audio_manager.h"

namespace KestrowLib {

bool ShouterBank::Init(IShouter& owner) {
    // Set before InitBank, so that a subclass can already reach its owner there. Cleanup goes the
    // other way round and drops the owner last.
    owner_ = &owner;
    return InitBank();
}

void ShouterBank::Cleanup() {
    CleanupBank();
    owner_ = nullptr;
}

std::string ShouterBank::ToString() const { return engine::ReadableTypeName(typeid(*this)); }

engine::AudioSource* ShouterBank::LoadShout(const ShoutKey& key, bool loop, int index) const {
    auto* const audio = AudioManager::Instance();
    const int count = GetNumClipsForShout(key);
    if (index == AnyClip) index = engine::Application::Current().Random().Below(count);
    // A key without clips has a count of 0, so no index passes. With 3 clips, 0 to 2 pass and 3
    // gives none.
    if (!audio || index < 0 || index >= count) return nullptr;
    return audio->LoadSound(LoadClip(key.Lower(), std::size_t(index)), loop);
}

engine::AudioSource* ShouterBank::Shout(const ShoutKey& key, int index, OnFinished onFinished, float timeout,
                                        bool fadeInOut, float volume) const {
    // Stays null when effects are off or the volume is 0. The callback is still handed on below,
    // so a caller that waits for the end isn't left hanging. The default volume of -1 passes the
    // test and goes to the audio manager as it is.
    engine::AudioSource* source = nullptr;
    if (auto* audio = AudioManager::Instance(); audio && audio->IsSfxEnabled() && volume != 0) {
        source = LoadShout(key, false, index);
        source = fadeInOut ? audio->PlaySoundFadeIn(source, volume, true, true) : audio->PlaySound(source, volume);
    }
    CallWhenFinished(source, std::move(onFinished), timeout);
    return source;
}

engine::AudioSource* ShouterBank::ShoutLoop(const ShoutKey& key, float volume) const {
    auto* const audio = AudioManager::Instance();
    if (!audio || !audio->IsSfxEnabled() || volume == 0) return nullptr;
    return audio->PlaySound(LoadShout(key, true), volume);
}

/// It keeps to the time that was told, also when the sound is cut short.
void ShouterBank::CallWhenFinished(const engine::AudioSource* source, OnFinished onFinished, float timeout) {
    if (!onFinished) return;
    // Without a sound the callback runs at once, before Shout has returned to its caller.
    if (!source) return onFinished();
    // A negative timeout means the length of the clip: for a clip of 4 seconds, -1 waits 4 and 2.5
    // waits 2.5.
    const float wait = timeout >= 0 ? timeout : source->Clip()->Length();
    Kestrow::SDK::Behaviour::RoutineExtensions::WaitForSecondsAndExec(*AudioManager::Instance(), wait,
                                                                      [onFinished] { onFinished(); });
}

// Packaged sounds

void ShouterBankFromResources::AddToBank(const ShoutKey& key, const std::vector<std::string>& names,
                                         const std::string& prefix) {
    // Adding to a key again appends to its clips and doesn't replace them. A name that is given
    // twice counts as two clips.
    auto& entry = soundBank_[key.Lower()];
    for (const std::string& name : names) entry.push_back(prefix + name);
}

std::vector<std::string> ShouterBankFromResources::GetKeys() const {
    std::vector<std::string> keys;
    for (const auto& [key, names] : soundBank_) keys.push_back(key);
    return keys;
}

int ShouterBankFromResources::GetNumClipsForShout(const ShoutKey& key) const {
    const auto entry = soundBank_.find(key.Lower());
    return entry == soundBank_.end() ? 0 : int(entry->second.size());
}

std::string ShouterBankFromResources::GetSoundResourcePath(const ShoutKey& key, int index) const {
    // An unknown key has a count of 0 and ends here, so at() below finds its entry.
    if (index < 0 || index >= GetNumClipsForShout(key)) return {};
    return AudioManager::GetSoundPath(soundBank_.at(key.Lower())[std::size_t(index)], !IsGameBank());
}

ShouterBank::Clip ShouterBankFromResources::LoadClip(const std::string& key, std::size_t index) const {
    return AudioManager::LoadClip(GetSoundResourcePath(key, int(index)));
}

bool CommonShouterBank::InitBank() {
    AddToBank(CommonShouterKeys::ButtonClick, {"btn-click"});
    AddToBank(CommonShouterKeys::CoinsAdded, {"coinsAdded"});
    AddToBank(CommonShouterKeys::CreditsAdded, {"creditsAdded"});
    AddToBank(CommonShouterKeys::ExpAdded, {"pointsAdded"});
    return true;
}

bool GameShouterBank::InitBank() {
    AddToBank(CommonShouterKeys::BackgroundMusic, {"background"});
    AddToBank(CommonShouterKeys::BackgroundMusicGame, {"background-game"});
    AddToBank(CommonShouterKeys::BackgroundDoubleOrNothing, {"musicWheel"});
    return true;
}

}  // namespace KestrowLib

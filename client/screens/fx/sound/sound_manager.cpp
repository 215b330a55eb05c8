/*
 * Lets a sound of this game through to the current shouter only if the server's settings have it
 * enabled. The switches are copied into a map by name, at the first question or when Initialize is
 * called.
 */
#include "client/screens/fx/sound/sound_manager.h"

#include "client/base/core/neighbours/i_shouter.h"
#include "client/servers/settings/server/tandrel_rudivirod_game_settings.h"

namespace TandrelRudivirod::Application::Shouter {

using KestrowLib::IShouter;

std::vector<engine::EnumValue> EnumNames(ZuruvevShouterKeys*) { return NAMES_OF_LIST(ZURUVEV_SHOUTER_KEYS); }

void SoundManager::Initialize() {
    availableSounds_.clear();
    for (const auto& sound : Domain::TandrelRudivirodGameSettings::Current().Sounds)
        availableSounds_[sound.UId] = sound.Enabled;
}

bool SoundManager::IsSoundAvailable(ZuruvevShouterKeys key) {
    // Later changes of the settings count only after another Initialize.
    if (availableSounds_.empty()) Initialize();
    const auto sound = availableSounds_.find(Kestrow::SDK::Extensions::EnumExtensions::ToString(key));
    return sound != availableSounds_.end() && sound->second;
}

void SoundManager::PlaySound(ZuruvevShouterKeys key) {
    if (IsSoundAvailable(key)) IShouter::Current().Shout(key);
}
void SoundManager::PlaySoundLoop(ZuruvevShouterKeys key) {
    if (IsSoundAvailable(key)) IShouter::Current().ShoutLoop(key);
}
// Not checked against the switches, so a loop can still be stopped after its sound was switched
// off.
void SoundManager::StopSoundLoop(ZuruvevShouterKeys key) { IShouter::Current().StopShoutLoop(key); }

}  // namespace TandrelRudivirod::Application::Shouter

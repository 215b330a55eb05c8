#include "client/fx/sound_manager.h"

#include "engine/app/application.h"
#include "engine/audio/audio.h"

namespace TandrelRudivirod::Application::Shouter {
namespace {

/// The file of each key, in the order of the keys.
constexpr const char* Files[] = {
    "button_press", "button_back", "level_up",   "level_up",   "button_press",     "pawn_selected",     "time_running",
    "victory",      "defeat",      "coins_loop", "pawn_jump",  "pawn_teleport_in", "pawn_teleport_out", "turn_start",
    "dice_roll",    "kill",        "pawn_death", "pawn_hop_1", "pawn_slide_loop",  "pawn_leap",         "pawn_goal",
    "enemy_goal",   "pawn_goal",   "enemy_goal", "pawn_jump",
};

const char* FileOf(ZuruvevShouterKeys key) { return Files[std::size_t(key)]; }
engine::Audio& Sounds() { return engine::Application::Current().Get<engine::Audio>(); }

}  // namespace

void SoundManager::PlaySound(ZuruvevShouterKeys key) { Sounds().Play(FileOf(key)); }
void SoundManager::PlaySoundLoop(ZuruvevShouterKeys key) { Sounds().PlayLoop(FileOf(key)); }
void SoundManager::StopSoundLoop(ZuruvevShouterKeys key) { Sounds().StopLoop(FileOf(key)); }

}  // namespace TandrelRudivirod::Application::Shouter

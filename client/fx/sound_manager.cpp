/*
 * Turns a sound key into a file name through a table and passes it to the engine's audio. Starting
 * a sound or a loop first looks in the server's list of sounds for the key's uid; stopping a loop
 * doesn't.
 */
#include "client/fx/sound_manager.h"

#include <algorithm>

#include "client/settings/server/tandrel_rudivirod_game_settings.h"
#include "engine/app/application.h"
#include "engine/audio/audio.h"

namespace TandrelRudivirod::Application::Shouter {
namespace {

struct Sound {
    const char* uid;  ///< as the server names it
    const char* file;
};
/// In the order of the keys.
constexpr Sound Table[] = {
    {"LobbyTap01", "button_press"},
    {"LobbyTap02", "button_back"},
    {"PetLevelUp", "level_up"},
    {"PlayerLevelUp", "level_up"},
    {"GameTap01", "button_press"},
    {"GameTap02", "pawn_selected"},
    {"TimeRunning", "time_running"},
    {"Victory", "victory"},
    {"Defeat", "defeat"},
    {"CoinParticle", "coins_loop"},
    {"PetSpawn", "pawn_jump"},
    {"PawnPortalIn", "pawn_teleport_in"},
    {"PawnPortalOut", "pawn_teleport_out"},
    {"TurnStart", "turn_start"},
    {"DiceRoll", "dice_roll"},
    {"Thunderbolt", "kill"},
    {"PawnDeath", "pawn_death"},
    {"PawnMovement01", "pawn_hop_1"},
    {"PawnMovement02", "pawn_slide_loop"},
    {"PawnLongMovement", "pawn_leap"},
    {"PawnCelebration", "pawn_goal"},
    {"EnemyCelebration", "enemy_goal"},
    {"PawnGoal", "pawn_goal"},
    {"EnemyGoal", "enemy_goal"},
    {"PawnJump", "pawn_jump"},
};

// The key's number is the row, so Victory, which is 7, gives "victory". A key put into the
// enumeration needs its row at the same place here.
const char* FileOf(ZuruvevShouterKeys key) { return Table[std::size_t(key)].file; }
engine::Audio& Sounds() { return engine::Application::Current().Get<engine::Audio>(); }

}  // namespace

bool SoundManager::IsSoundAvailable(ZuruvevShouterKeys key) {
    const auto& sounds = Domain::TandrelRudivirodGameSettings::Current().Sounds;
    if (sounds.empty()) return true;  // no server has chosen
    // Looked up by uid and not by file: PetSpawn and PawnJump both play "pawn_jump", yet the
    // server can silence one without the other.
    const auto found = std::ranges::find(sounds, Table[std::size_t(key)].uid, &Domain::SoundHash::UId);
    return found != sounds.end() && found->Enabled;
}

void SoundManager::PlaySound(ZuruvevShouterKeys key) {
    if (IsSoundAvailable(key)) Sounds().Play(FileOf(key));
}
void SoundManager::PlaySoundLoop(ZuruvevShouterKeys key) {
    if (IsSoundAvailable(key)) Sounds().PlayLoop(FileOf(key));
}
// Doesn't ask whether the sound is available, so a loop that was begun before the server silenced
// it can still be ended.
void SoundManager::StopSoundLoop(ZuruvevShouterKeys key) { Sounds().StopLoop(FileOf(key)); }

}  // namespace TandrelRudivirod::Application::Shouter

#pragma once

#include <map>
#include <string>

#include "client/base/core/ioc/service.h"
#include "client/base/core/neighbours/sound_keys.h"

namespace TandrelRudivirod::Application::Shouter {

#define ZURUVEV_SHOUTER_KEYS                                                                                      \
    LobbyTap01, LobbyTap02, PetLevelUp, PlayerLevelUp, GameTap01, GameTap02, TimeRunning, Victory, Defeat,        \
        CoinParticle, PetSpawn, PawnPortalIn, PawnPortalOut, TurnStart, DiceRoll, Thunderbolt, PawnDeath,         \
        PawnMovement01, PawnMovement02, PawnLongMovement, PawnCelebration, EnemyCelebration, PawnGoal, EnemyGoal, \
        PawnJump

/// The sounds of this game. The server may switch each of them off by its name, see ISoundManager.
enum class ZuruvevShouterKeys { ZURUVEV_SHOUTER_KEYS };
std::vector<engine::EnumValue> EnumNames(ZuruvevShouterKeys*);

/// Plays the sounds of this game, those that the server has switched on.
class ISoundManager : public KestrowLib::IOC::IService {
public:
    /// Looks anew at what the server has switched on.
    virtual void Initialize() = 0;
    virtual void PlaySound(ZuruvevShouterKeys key) = 0;
    /// Until StopSoundLoop.
    virtual void PlaySoundLoop(ZuruvevShouterKeys key) = 0;
    virtual void StopSoundLoop(ZuruvevShouterKeys key) = 0;
};

class SoundManager : public ISoundManager {
public:
    void Initialize() override;
    void PlaySound(ZuruvevShouterKeys key) override;
    void PlaySoundLoop(ZuruvevShouterKeys key) override;
    void StopSoundLoop(ZuruvevShouterKeys key) override;
    /// A sound that the server doesn't mention is off.
    bool IsSoundAvailable(ZuruvevShouterKeys key);

private:
    std::map<std::string, bool> availableSounds_;
};

}  // namespace TandrelRudivirod::Application::Shouter

#pragma once

#include "client/core/ioc/service.h"

namespace TandrelRudivirod::Application::Shouter {

/// The sounds of a match. Their numbers are stored in data.
enum class ZuruvevShouterKeys {
    LobbyTap01,
    LobbyTap02,
    PetLevelUp,
    PlayerLevelUp,
    GameTap01,
    GameTap02,
    TimeRunning,
    Victory,
    Defeat,
    CoinParticle,
    PetSpawn,
    PawnPortalIn,
    PawnPortalOut,
    TurnStart,
    DiceRoll,
    Thunderbolt,
    PawnDeath,
    PawnMovement01,
    PawnMovement02,
    PawnLongMovement,
    PawnCelebration,
    EnemyCelebration,
    PawnGoal,
    EnemyGoal,
    PawnJump,
};

/// Plays a match's sounds. One that is missing is silent.
class ISoundManager : public KestrowLib::IOC::IService {
public:
    virtual void PlaySound(ZuruvevShouterKeys key) = 0;
    /// Until StopSoundLoop.
    virtual void PlaySoundLoop(ZuruvevShouterKeys key) = 0;
    virtual void StopSoundLoop(ZuruvevShouterKeys key) = 0;
};

class SoundManager : public ISoundManager {
public:
    void PlaySound(ZuruvevShouterKeys key) override;
    void PlaySoundLoop(ZuruvevShouterKeys key) override;
    void StopSoundLoop(ZuruvevShouterKeys key) override;

    /// The server may silence sounds: only those that it lists as enabled are played then.
    static bool IsSoundAvailable(ZuruvevShouterKeys key);
};

}  // namespace TandrelRudivirod::Application::Shouter

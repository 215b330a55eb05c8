/*
 * Holds the countdown behind the ring: the running and warning flags, the seconds, the two sprites
 * and the share at which the warning zone begins. StartTimer, PauseTimer and StopTimer steer it
 * from outside, and Ended tells listeners that it is over.
 */
#pragma once

#include "client/core/game_names.h"
#include "client/fx/sound/sound_manager.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation {

/// The ring around a portrait that empties while its player's time runs.
class TurnTimerRing : public Actor {
public:
    static void Describe(ClassBuilder<TurnTimerRing>& type);

    void StartTimer(float seconds);
    // Clears only the running flag, so seconds_, left_ and the warning state keep their values.
    void PauseTimer() { isRunning_ = false; }
    void StopTimer();
    bool IsRunning() const { return isRunning_; }

    /// The time ran out.
    Kestrow::SDK::React::Event<> Ended;

protected:
    void OnStart() override;
    void OnDie() override;
    void Frame() override;

private:
    void Warn(bool warn);

    ServiceBridge<Application::Shouter::ISoundManager> sounds_;
    Ref<engine::SpriteRenderer> ring_;
    std::shared_ptr<const engine::Sprite> normal_, danger_;
    float warningZone_ = 0.25f;
    bool warnsBySound_ = false;
    float seconds_ = 0;
    float left_ = 0;
    bool isRunning_ = false;
    bool isWarning_ = false;
};

}  // namespace TandrelRudivirod::Presentation

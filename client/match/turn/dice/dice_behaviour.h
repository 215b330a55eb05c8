#pragma once

#include <string>

#include "client/base/core/behaviour/actor.h"
#include "client/screens/fx/players/animation_id.h"
#include "engine/tasks/task.h"

namespace engine {
class SkeletonPlayer;
}
namespace Kestrow::SDK::Animation {
class IAnimationPlayer;
}

namespace TandrelRudivirod::Presentation::Dices {

/// One die of a player's box. The server has rolled it: it spins until it is told its value, then falls on it.
class DiceBehaviour : public Kestrow::SDK::Behaviour::Actor {
public:
    enum class States { Idle, Floating, Rolling, RollingLoop, Used };
    static constexpr int INVALID_VALUE = -1;

    static void Describe(engine::ClassBuilder<DiceBehaviour>& type);

    int CurrentValue() const { return currentValue_; }
    States CurrentState() const { return currentState_; }
    bool IsUsed() const { return currentState_ == States::Used; }
    bool HasFace() const { return currentValue_ >= 1 && currentValue_ <= 6; }

    void Change(States state);
    void Float() { Change(States::Floating); }
    /// Falls on its value, or spins while it has none.
    void RollDice() { Change(currentValue_ == INVALID_VALUE ? States::RollingLoop : States::Rolling); }
    void Use() { Change(States::Used); }
    /// Falls on it at once when it was waiting for it, or when one of the flags says so.
    void SetCurrentValue(int value, bool ignoreWaiting, bool comesFromRecovery);
    void ResetValue() { currentValue_ = INVALID_VALUE; }

    /// Ends when the die has fallen. A new wait cancels the former.
    engine::Task<> WaitForFinishAnimation();
    /// Seconds that a roll takes at least.
    float GetRollTime() const;
    /// By the last part of the item's address; see GetSkin.
    void SetSkin(const std::string& url);
    /// The name of the skin that the address ends in, or of the default one.
    std::string GetSkin(const std::string& url) const;
    /// On which it falls, or lies when it is used.
    Kestrow::Game::Animation::AnimationId GetDiceAnimation(bool used) const;

protected:
    void OnStart() override;

private:
    void OnAnimationCompleted(const std::string& name);
    engine::SkeletonPlayer* Skeleton() const;
    Kestrow::SDK::Animation::IAnimationPlayer* Animations() const;

    std::string defaultSkin_ = "default";
    States currentState_ = States::Idle;
    int currentValue_ = INVALID_VALUE;
    bool isWaitingForDiceValue_ = false;
    engine::CompletionSource<> finished_;
};

}  // namespace TandrelRudivirod::Presentation::Dices

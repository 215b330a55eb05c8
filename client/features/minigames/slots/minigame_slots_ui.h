#pragma once

#include <optional>
#include <vector>

#include "client/base/core/behaviour/actor.h"
#include "client/features/minigames/play/minigame_ui.h"
#include "client/features/minigames/slots/slots_parts.h"

namespace engine {
class AudioSource;
class ParticleEmitter;
}  // namespace engine

namespace KestrowLib::Minigames {

/// The slot machine. "ButtonSpinStop" and the lever "SpriteLeverBall" start the reels, and stop them early;
/// "ButtonMinus" and "ButtonMore" choose the bet, "ButtonAutoSpin" lets it play by itself as long as it is in front,
/// "ButtonHelp" opens the paytable "BoxHelp".
class MinigameSlotsUi : public MinigameUi {
public:
    static void Describe(engine::ClassBuilder<MinigameSlotsUi>& type);

    void InitializeAvailableBets(const std::optional<Bet>& defaultBet, const std::vector<Bet>& bets) override;
    void InitializePaytable(const Paytable& paytable) override;
    /// The reels turn until they know what to stop on.
    void StartReels();
    void SetReward(const MinigameReward& reward) override;
    void SetRewardVisible(bool visible) override;
    void SetError(MinigameErrors error) override;
    void SetInteractable(bool interactable) override;
    void SetButtonsActive(bool active) override;
    void ResetState() override;
    void StopAutoPlay() override { SetAutoPlay(false); }
    /// The reels needn't run out while it plays by itself.
    void QuickStopAutoPush() {
        if (isAutoPlaying_ && isSpinning_) Hurry();
    }
    bool IsAutoPlaying() const { return isAutoPlaying_; }

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDie() override;

private:
    void ChooseBet(int position);
    void ShowBet();
    void ShowJackpot();
    void ShowHelp(bool show);
    void ShowLight(bool show);
    void ShowSpinButton();
    void SetAutoPlay(bool plays);
    bool IsInFront() const;

    void TouchLever();
    void Hurry();
    void LaunchSpin();
    bool AreReelsRunning() const;
    void StopOnReward();
    void OnReelStopped();
    void QuietReels();
    void Idle();

    float minRandomIdleTime_ = 4, maxRandomIdleTime_ = 7;  ///< seconds
    std::vector<engine::Ref<MinigameSlotsColumnWidget>> reels_;
    engine::Ref<Button> buttonMinus_, buttonMore_, lever_, buttonSpinStop_, buttonAutoSpin_;
    engine::Ref<engine::TextRenderer> labelJackpot_, labelBet_, labelPrize_;
    engine::Ref<engine::SceneObject> helpBox_, prizeMessage_, light_;
    engine::Ref<engine::ParticleEmitter> coins_;
    engine::Ref<engine::AudioSource> reelSound_;

    std::vector<Bet> bets_;
    int bet_ = 0;
    double bestMultiplier_ = 0;
    std::optional<MinigameReward> reward_;  ///< of the spin that the reels show
    bool isSpinning_ = false, isInteractable_ = true;
    bool isHurried_ = false;  ///< the player doesn't want to wait for the reels
    bool isAutoPlaying_ = false, isHelpShown_ = false;
    float rest_ = 0, idle_ = 0, leverBack_ = 0;  ///< seconds: since the last spin, until the next idle, until it is up
};

/// For motions of a machine's template: "autoPush" hurries its reels, see QuickStopAutoPush.
class MiniGameSlotAutoPush : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<MiniGameSlotAutoPush>& type);
    void AutoPush() {
        if (slots_) slots_->QuickStopAutoPush();
    }

private:
    engine::Ref<MinigameSlotsUi> slots_;
};

}  // namespace KestrowLib::Minigames

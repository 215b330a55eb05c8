#pragma once

#include <optional>

#include "client/features/minigames/play/minigame_ui.h"
#include "client/features/rewards/wheel/daily_bonus_roulette.h"
#include "client/screens/legacy_ui/lists/grid_layout.h"

namespace KestrowLib::Minigames {

class ExtraBonusMinigame;

/// What the wheel of fortune sounds like. The wheel that is paid for has music of its own.
class ExtraBonusMinigameSFX : public Node {
public:
    static void Describe(engine::ClassBuilder<ExtraBonusMinigameSFX>& type) { type.Base<Node>(); }

    virtual void PlayStartSpin();
    virtual void PlayStopSpin();
    virtual void PlayPrizeWon(const MinigameReward& reward);
    void SetMinigameBackgroundMusic();
    /// Puts the scene's own music back.
    void RestoreBackgroundMusic();
};

/// The screen of the wheel of fortune: puts the prizes on the wheel, turns it, and stops it where the backend says.
/// Below "RewardObject" it shows the prize in "SpriteIconPrize" and "LabelPrizeValor".
class ExtraBonusMinigameUi : public MinigameUi {
public:
    static void Describe(engine::ClassBuilder<ExtraBonusMinigameUi>& type);

    void StartSpinning();
    void SetBackgroundMusic();
    /// The prize's field on the wheel; -1 for a prize that isn't there.
    int GetIndexOfReward(const MinigameReward& reward) const;
    DailyBonusRoulette* Wheel() const { return roulette_.Get(); }

    void InitializeAvailableBets(const std::optional<Bet>&, const std::vector<Bet>&) override;
    void SetReward(const MinigameReward& reward) override;
    void SetRewardVisible(bool) override {}
    /// The wheel runs out, without a prize.
    void SetError(MinigameErrors error) override;
    void SetInteractable(bool interactable) override;
    void ResetState() override;
    void SetBenefits(const BetBenefits* benefits) override;
    void InitializePaymentMinigame(const Model::Store::CurrencyPack& pack) override;

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnDie() override;
    virtual void SetRewardVisualFeedback(const BenefitWrapper& benefit);
    virtual std::string GetVipCurrencySprite(BenefitWrapper::BenefitTypes type) const;

private:
    engine::Task<> LetOutInTime();
    void OnRouletteEndedSpinning();
    void ShowBestPrize();
    void ShowSpinButton(bool show);
    void ShowButtonClose(bool show);
    void ShowPrice();

    // Of its template.
    engine::Ref<DailyBonusRoulette> roulette_;
    engine::Ref<ExtraBonusMinigame> minigame_;
    engine::Ref<ExtraBonusMinigameSFX> sfx_;
    engine::Ref<engine::SceneObject> rewardObject_, spinButtonParticles_, buttonClose_, buttonVideo_;
    engine::Ref<engine::TextRenderer> labelSpin_, labelPrice_, labelVipAmount_;
    engine::Ref<engine::SpriteRenderer> spriteCoinVip_, flipperSprite_;
    std::vector<engine::Ref<engine::SpriteRenderer>> spriteBounds_, separationSprites_, knobShineSprites_;
    std::vector<engine::Color> paymentSliceColors_;
    engine::Color colorSeparation_, colorShine_;
    engine::Ref<GridLayout> vipGroup_;

    DailyBonusRoulette::Prizes prizes_;  ///< as they lie on the wheel
    std::optional<MinigameReward> reward_;
    int spins_ = 0;
};

}  // namespace KestrowLib::Minigames

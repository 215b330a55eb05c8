#pragma once

#include <optional>
#include <vector>

#include "client/features/goods/records/older_benefit.h"
#include "client/features/rewards/wheel/roulette.h"
#include "client/screens/fx/effects/custom_shader.h"
#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// What stands for a prize: "Benefit_coin" and the like. Things that have no picture of their own share one.
std::string BenefitSpriteName(const BenefitWrapper& benefit);
/// How often the player can use the things; those that never wear out count once.
std::int64_t CountOfItems(const BenefitWrapper& benefit);

/// A field with a prize. Besides the children of every field it has "SpritePrizeIcon", and sticks for the best prizes.
class DailyBonusRouletteSlice : public RouletteSlice {
public:
    static void Describe(engine::ClassBuilder<DailyBonusRouletteSlice>& type);

    void SetPrize(const BenefitWrapper& prize);
    void SetVipTextPreset(bool isHighlighted);
    /// One of the two best prizes of a wheel that is paid for: 1 or 2.
    void SetBestSlice(int place);
    void SetColors(const std::vector<engine::Color>& colors);

    void UpdateSlice() override;
    std::string GetLabelText() const override;

protected:
    void OnAwake() override;
    virtual void SetPrizeSprite();

private:
    std::optional<BenefitWrapper> prize_;
    engine::Ref<engine::SceneObject> highlightedSticks_;
    engine::Ref<CustomShader> prizeLabel_;
    std::shared_ptr<const ShaderPreset> vipPreset_, vipHighlightedPreset_;
};

/// The wheel of the extra bonus. Its child "SpinButton" lies dark while the player looks at what was won.
class DailyBonusRoulette : public Roulette {
public:
    using Prizes = std::vector<BenefitWrapper>;

    static void Describe(engine::ClassBuilder<DailyBonusRoulette>& type);

    /// Puts a prize on each field, and answers their order. A wheel that is paid for has its best two where they stand
    /// out. Where there are fewer prizes than fields they come again.
    Prizes SetBenefits(Prizes prizes, bool isPaidFor);
    /// By the order above, also one that found no field before; anywhere for a prize that there isn't, such as -1.
    void StopAtPrize(int prizeIndex);
    /// Without a prize, to see it turn.
    void FakeSpin() {
        SpinRandom(5, 10);
        StopAtRandom();
    }
    void ResetState();

    Button* SpinButton() const { return spinButton_.Get(); }
    DailyBonusRouletteSlice* Slice(int index) const;

    /// The fields of the best prizes.
    static constexpr int BestSlice = 0, SecondBestSlice = 6;

protected:
    void OnAwake() override;

private:
    static void RelocateBestPrizes(Prizes& prizes);
    void HighlightSelectedSlice();

    Prizes prizes_;
    engine::Ref<Button> spinButton_;
    std::optional<engine::Color> originalColor_;  ///< of the button, while it is dark
};

}  // namespace KestrowLib

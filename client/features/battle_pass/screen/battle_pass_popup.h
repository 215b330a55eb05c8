#pragma once

#include "client/features/battle_pass/screen/milestone_list.h"
#include "client/features/battle_pass/screen/season_texts.h"
#include "client/screens/views/base_ui_view.h"
#include "client/shell/app/game_controller.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {

/// The season: what it is called, how long it lasts, how near the next milestone is, and the path with all rewards. The
/// season stays as it is while the player looks at it, also when its time runs out.
class BattlePassPopup : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(ClassBuilder<BattlePassPopup>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;
    /// What it celebrates goes with it.
    engine::Task<> ExecuteOutroAnimation() override;

protected:
    void OnDie() override;
    void Frame() override;

private:
    engine::Task<> Load();
    void ShowSeason();
    void Refresh();
    void ShowPremiumOffer();
    void ShowPremiumButton(bool isMostImportant);
    void KnockBuyBattlePassDecisionPoint();
    void KnockHelpDecisionPoint();

    KestrowLib::MutedNotifications muted_;  ///< what was gained flies to its counter when the player sees that
    Ref<Scroll::BattlePass::BattlePassScrollViewController> list_;
    Ref<Sliders::BattlePassSlider> slider_;
    Ref<SceneObject> season_, noSeason_, timer_;
    Ref<engine::TextRenderer> titleText_, seasonText_, timerText_;
    Ref<Kestrow::SDK::UI::Button> closeButton_, premiumButton_, helpButton_;
    std::shared_ptr<const engine::Sprite> premiumSprite_, premiumSpriteWithoutPrizes_;  ///< of its button
    std::int32_t shownSeason_ = 0;
    std::int64_t shownSeconds_ = -1;
};

}  // namespace TandrelRudivirod::Presentation::Ui::Popups

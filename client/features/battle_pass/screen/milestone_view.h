#pragma once

#include <functional>

#include "client/features/battle_pass/screen/benefit_view.h"
#include "client/features/battle_pass/season/battle_pass_service.h"
#include "client/screens/views/kit/button.h"
#include "client/screens/views/kit/scroll_view.h"

namespace TandrelRudivirod::Presentation::Ui::Scroll::BattlePass {

using Kestrow::SDK::Services::Feature::BattlePass::BattlePassService;

/// What is seen of a milestone's reward on one side of the path.
struct MilestoneSide {
    Ref<SceneObject> locked, collected;
    Ref<Kestrow::SDK::UI::Button> collect;  ///< there while it can be taken
    Ref<BenefitView> reward;

    static void Describe(ClassBuilder<MilestoneSide>& type);
};

/// A milestone of the season's path, with its rewards on both sides. The next one can be skipped for money.
class BattlePassMilestoneViewItem : public Kestrow::SDK::UI::ScrollViewItem<BattlePassMilestoneViewItem> {
public:
    static void Describe(ClassBuilder<BattlePassMilestoneViewItem>& type);

    /// Counted from 1.
    void SetData(std::int32_t milestone, std::function<void()> onUnlock);
    void Refresh() override;

    bool NextToUnlock() const;
    bool LastUnlocked() const;
    /// Where the player stands while this milestone is the next one, or after the last one of all.
    SceneObject* Balloon() const { return (NextToUnlock() ? balloon_ : finalBalloon_).Get(); }
    /// The player's pawn, unless it is on its way.
    void ShowBalloon(bool isShown);
    void EnableButtonInteraction(bool isEnabled) { unlockButton_->ToggleInteractable(isEnabled); }

protected:
    void OnAwake() override;

private:
    void ShowSide(const MilestoneSide& side, bool premium);
    engine::Task<> RequestCollect(bool premium);

    std::int32_t milestone_ = -1;
    std::function<void()> onUnlock_;
    MilestoneSide free_, vip_;
    Ref<engine::TextRenderer> number_, unlockPrice_;
    Ref<Kestrow::SDK::UI::Button> unlockButton_;
    Ref<SceneObject> balloon_, finalBalloon_;
    Ref<SceneObject> way_;                           ///< winds: every second one is mirrored
    std::vector<Ref<SceneObject>> reached_, ahead_;  ///< below the milestone, the milestone itself, above it
};

}  // namespace TandrelRudivirod::Presentation::Ui::Scroll::BattlePass

#pragma once

#include "client/features/battle_pass/screen/milestone_view.h"

namespace TandrelRudivirod::Presentation::Ui::Scroll::BattlePass {

/// The season's path from the first milestone, below, to the last one. The player's pawn stands on it, and walks when a
/// milestone is skipped.
class BattlePassScrollViewController : public Kestrow::SDK::UI::UIActor,
                                       public Kestrow::SDK::UI::IScrollViewController {
public:
    using BaseScrollView = Kestrow::SDK::UI::BaseScrollView;
    using IScrollViewItem = Kestrow::SDK::UI::IScrollViewItem;

    static void Describe(ClassBuilder<BattlePassScrollViewController>& type);

    /// At the player's place.
    void LoadData();
    void RefreshData();

    int Count(const BaseScrollView&) const override;
    float Size(const BaseScrollView&, int) const override;
    IScrollViewItem& GetViewItem(BaseScrollView& scrollView, int dataIndex, int viewIndex) override;

protected:
    void OnAwake() override;

private:
    using Row = BattlePassMilestoneViewItem;
    /// While it lives the list takes no touches, and the pawn is the one that travels.
    struct Journey;

    enum class Pace { Instant, Fast, Regular };
    engine::Task<> MoveToCurrentMilestone(Pace pace);
    engine::Task<> Unlock();
    engine::Task<> Travel(engine::Vec3 to);
    std::vector<Row*> Rows() const;
    void ShowCurrentBalloon(bool isShown);
    std::optional<engine::Vec3> CurrentBalloonPosition() const;
    static bool CanPay();

    Ref<Kestrow::SDK::UI::ScrollView> scrollView_;
    std::shared_ptr<const SceneObject> rowTemplate_;
    Ref<engine::CanvasGroup> canvasGroup_;
    Ref<SceneObject> travellingBalloon_;
    bool isAnimating_ = false;
};

}  // namespace TandrelRudivirod::Presentation::Ui::Scroll::BattlePass

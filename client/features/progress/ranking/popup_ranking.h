#pragma once

#include "client/features/progress/ranking/ranking_records.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

class RankingPlayerWidget;

/// The ranking by experience in the older screens: the best of this week, or of the last one, as the RankingManager
/// knows them, and what the first one gets. The child "Players" has a RankingPlayerWidget for each place, "Prize" has
/// "SpritePrize" and "LabelPrize".
class PopupRanking : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupRanking>& type);

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    void Choose(bool isLastWeek);
    void Show();
    void ShowPrize(const Core::IGive* benefit);

    engine::Ref<engine::SceneObject> empty_;
    std::vector<engine::Ref<RankingPlayerWidget>> players_;
    bool isLastWeek_ = false;
    std::int64_t shownSeconds_ = -1;
};

}  // namespace KestrowLib

#pragma once

#include "client/features/community/tournaments/tournament_manager.h"
#include "client/features/community/tournaments/tournament_widgets.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"

namespace KestrowLib::Tournaments {

/// All matches of the cup, with a tab for each round and one for the winners and their prizes. It opens at the round
/// that is played or waited for.
class PopupTournamentWinners : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(engine::ClassBuilder<PopupTournamentWinners>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;

private:
    void InitTabButtons(std::size_t rounds);
    void Choose(std::size_t tab);
    void Show();

    engine::Ref<Kestrow::SDK::UI::Button> buttonClose_;
    engine::Ref<Kestrow::SDK::UI::Layouts::LayoutGroup> tabs_;
    std::shared_ptr<const engine::SceneObject> widgetTournamentTab_;
    std::vector<engine::Ref<engine::SceneObject>> tabButtons_;
    std::shared_ptr<const engine::Sprite> chosenFace_, otherFace_;
    engine::Ref<WidgetTournamentRoundList> roundContent_, winnersContent_;
    engine::Ref<TournamentPrizes> prizes_;
    engine::Ref<engine::SceneObject> winners_, labelNoInfo_;
    std::size_t tab_ = 0;
};

}  // namespace KestrowLib::Tournaments

#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/community/tournaments/tournament_manager.h"
#include "client/features/community/tournaments/tournament_widgets.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"

namespace KestrowLib::Tournaments {

/// The cup: who has met whom, what there is to win, and the one thing that the player can do now: join, or play.
class PopupTournamentInfo : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(engine::ClassBuilder<PopupTournamentInfo>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;

protected:
    void Frame() override;

private:
    void Init();
    void ShowButtonInfo(const Tournament& tournament);
    void ShowTree(const Tournament& tournament);
    void ShowDuel();
    void ShowTournamentBases();

    using KitButton = engine::Ref<Kestrow::SDK::UI::Button>;
    using Label = engine::Ref<LocalizedLabel>;
    KitButton buttonClose_, buttonRegister_, buttonPlay_, buttonTournamentBases_, buttonTournamentWinners_;
    Label labelTitle_, labelAvailablePlayers_, labelStatus_, labelPlayNumRound_;
    engine::Ref<engine::TextRenderer> labelPrice_, labelTimeRemaining_;
    engine::Ref<engine::SpriteRenderer> spritePrice_;
    std::shared_ptr<const engine::Sprite> coins_, credits_;
    engine::Ref<TournamentPrizes> prizes_;
    engine::Ref<engine::SceneObject> tree_, duel_;
    std::vector<engine::Ref<WidgetTournamentPlayer>> places_;  ///< round by round, the first one first
    engine::Ref<WidgetTournamentPlayer> player1_, player2_;
    bool hasTime_ = false;  ///< there is something to wait for: whoever is out of this cup isn't told when it goes on
    std::int64_t shownSeconds_ = -2;
};

}  // namespace KestrowLib::Tournaments

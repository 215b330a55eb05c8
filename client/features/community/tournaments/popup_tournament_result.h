#pragma once

#include <optional>

#include "client/base/core/behaviour/localized_label.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib::Tournaments {

/// How a match for the cup has ended for the player, and what comes next.
class PopupTournamentResult : public Kestrow::SDK::Views::BaseUIView {
public:
    enum class Result { LoseRound, WinRound, WinTournament };

    static void Describe(engine::ClassBuilder<PopupTournamentResult>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;

protected:
    void Frame() override;

private:
    void ShowNextRound();
    void Share();
    void Train();
    void PlayTournamentRound();

    engine::Ref<Kestrow::SDK::UI::Button> buttonClose_, buttonShare_, buttonTrain_, buttonPlayNextRound_;
    engine::Ref<LocalizedLabel> labelTitle_, labelSubtitle_;
    engine::Ref<engine::SceneObject> spriteWinner_, spriteRound_, spriteLoser_;
    Result result_ = Result::LoseRound;
    std::int64_t nextRound_ = -1;
    std::optional<std::int64_t> shownSeconds_;
};

}  // namespace KestrowLib::Tournaments

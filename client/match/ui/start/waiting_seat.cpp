#include "client/match/ui/start/waiting_seat.h"

#include "client/match/ui/seat_look.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation {

void WaitingSeat::Describe(ClassBuilder<WaitingSeat>& type) {
    type.Base<Actor>()
        .Field("figure", &WaitingSeat::figure_)
        .Field("free", &WaitingSeat::free_)
        .Field("name", &WaitingSeat::name_)
        .Field("ready", &WaitingSeat::ready_);
}

void WaitingSeat::ShowFree() {
    account_ = 0;
    free_->SetActive(true);
    figure_->Object().SetActive(false);
    ready_->SetActive(false);
    name_->SetText("");
}

void WaitingSeat::ShowPlayer(const KestrowLib::PlayerStatusDataWrapper& player, bool isReady) {
    free_->SetActive(false);
    ready_->SetActive(isReady);
    name_->SetText(player.ShownName());
    figure_->SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(
        "pawn_large_" + SeatLook::Of(player.Position).name));
    figure_->Object().SetActive(true);
    if (std::exchange(account_, player.KestrowId) == player.KestrowId) return;
    engine::KillTweensOf(figure_->Transform());
    figure_->Transform().SetLocalScale({0.5f, 0.5f, 1});
    engine::ScaleTo(figure_->Transform(), {1, 1, 1}, 0.18f).SetEase(engine::Ease::OutBack);
}

}  // namespace TandrelRudivirod::Presentation

#include "client/match/frame/header/header_gameplay_controller.h"

#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

void HeaderGameplayController::Describe(ClassBuilder<HeaderGameplayController>& type) {
    type.Base<Actor>()
        .Inject(&HeaderGameplayController::status_)
        .Inject(&HeaderGameplayController::match_)
        .Field("prizeText", &HeaderGameplayController::prizeText_)
        .Field("prizeTweener", &HeaderGameplayController::prizeTweener_)
        .Operation("updatePrizeText", &HeaderGameplayController::UpdatePrizeText);
}

void HeaderGameplayController::OnStart() {
    Actor::OnStart();
    SetPrize();
}

engine::Task<> HeaderGameplayController::SetPrize() {
    const std::function<bool()> isKnown = [this] { return match_->GetRoomBagCoins() != 0; };
    co_await engine::Until(isKnown);
    lastPrizeAmount_ = match_->GetRoomBagCoins() / (match_->IsRoomPairs() ? PAIRS_DIVIDER : 1);
    const auto status = status_->Status();
    if (status && status->IsNewGame() && prizeTweener_)
        prizeTweener_->Emit();
    else
        UpdatePrizeText();
}

void HeaderGameplayController::UpdatePrizeText() {
    if (prizeText_) prizeText_->SetNextValue(lastPrizeAmount_);
}

}  // namespace TandrelRudivirod::Presentation

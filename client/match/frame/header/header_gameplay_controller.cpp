#include "client/match/frame/header/header_gameplay_controller.h"

#include "client/shell/neighbours/i_cup.h"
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
    const std::function<bool()> isKnown = [this] { return match_->GetRoomBagCoins() != 0 || PrizeOfCup() != 0; };
    co_await engine::Until(isKnown);
    const std::int64_t stakes = match_->GetRoomBagCoins();
    lastPrizeAmount_ = stakes == 0 ? PrizeOfCup() : stakes / (match_->IsRoomPairs() ? PAIRS_DIVIDER : 1);
    const auto status = status_->Status();
    if (stakes != 0 && status && status->IsNewGame() && prizeTweener_)
        prizeTweener_->Emit();
    else
        UpdatePrizeText();
}

/// Its matches have no stakes.
std::int64_t HeaderGameplayController::PrizeOfCup() {
    const KestrowLib::ICup& cup = KestrowLib::ICup::Current();
    return cup.IsPlaying() ? cup.Prize() : 0;
}

void HeaderGameplayController::UpdatePrizeText() {
    if (prizeText_) prizeText_->SetNextValue(lastPrizeAmount_);
}

}  // namespace TandrelRudivirod::Presentation

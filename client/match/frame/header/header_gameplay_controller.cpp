#include "client/match/frame/header/header_gameplay_controller.h"

#include "client/shell/neighbours/i_cup.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

void HeaderGameplayController::Describe(ClassBuilder<HeaderGameplayController>& type) {
    type.Base<Actor>()
        .Inject(&HeaderGameplayController::signals_)
        .Inject(&HeaderGameplayController::status_)
        .Inject(&HeaderGameplayController::match_)
        .Field("prizeText", &HeaderGameplayController::prizeText_)
        .Field("prizeTweener", &HeaderGameplayController::prizeTweener_)
        .Operation("updatePrizeText", &HeaderGameplayController::UpdatePrizeText);
}

void HeaderGameplayController::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&HeaderGameplayController::OnRoomVariables>(this);
    SetPrize();
}

engine::Task<> HeaderGameplayController::SetPrize() {
    const std::function<bool()> isKnown = [this] { return Prize() != 0; };
    co_await engine::Until(isKnown);
    lastPrizeAmount_ = Prize();
    const auto status = status_->Status();
    if (match_->GetRoomBagCoins() != 0 && status && status->IsNewGame() && prizeTweener_)
        prizeTweener_->Emit();
    else
        UpdatePrizeText();
}

void HeaderGameplayController::OnRoomVariables(const Domain::Signals::RoomVariablesSignal&) {
    const std::int64_t prize = Prize();
    if (lastPrizeAmount_ == 0 || prize == 0 || prize == lastPrizeAmount_) return;
    lastPrizeAmount_ = prize;
    UpdatePrizeText();
}

/// The matches of a cup have no stakes.
std::int64_t HeaderGameplayController::Prize() const {
    const std::int64_t stakes = match_->GetRoomBagCoins();
    const KestrowLib::ICup& cup = KestrowLib::ICup::Current();
    if (stakes == 0) return cup.IsPlaying() ? cup.Prize() : 0;
    return stakes / (match_->IsRoomPairs() ? PAIRS_DIVIDER : 1);
}

void HeaderGameplayController::UpdatePrizeText() {
    if (prizeText_) prizeText_->SetNextValue(lastPrizeAmount_);
}

}  // namespace TandrelRudivirod::Presentation

#include "client/match/turn/dice/re_roll_manager.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_match_tutorial.h"
#include "client/match/turn/states/turn_state.h"
#include "client/servers/net/users/user_variables.h"
#include "client/shell/currency_helper.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation::Dices {
namespace {

/// Of the offer, until the server tells its time. One that refuses the roll tells none, and soon plays on by itself.
constexpr float FirstSeconds = 3;

}  // namespace

using namespace Domain::Signals;

void ReRollManager::Describe(engine::ClassBuilder<ReRollManager>& type) {
    type.Base<Actor>()
        .Inject(&ReRollManager::signals_)
        .Inject(&ReRollManager::diceIndex_)
        .Inject(&ReRollManager::offer_)
        .Inject(&ReRollManager::players_)
        .Inject(&ReRollManager::movements_)
        .Inject(&ReRollManager::config_)
        .Inject(&ReRollManager::acceptDice_)
        .Field("panel", &ReRollManager::panel_)
        .Field("price", &ReRollManager::price_)
        .Field("balance", &ReRollManager::balance_)
        .Field("button", &ReRollManager::button_);
}

void ReRollManager::OnStart() {
    Actor::OnStart();
    if (panel_) panel_->SetActive(false);
    if (!config_->IsReRollEnabled()) return;
    Enable(false);
    signals_->Subscribe<&ReRollManager::OnTimerChanged>(this);
    signals_->Subscribe<&ReRollManager::OnSelectedPawn>(this);
    signals_->Subscribe<&ReRollManager::OnAutoMoveStarted>(this);
    signals_->Subscribe<&ReRollManager::OnStartedGame>(this);
    signals_->Subscribe<&ReRollManager::OnDiceClicked>(this);
    signals_->Subscribe<&ReRollManager::OnInterrupted>(this);
    ShowPrice(GetCurrentReRollPrice(playerZone_));
}

void ReRollManager::OnDie() {
    offer_->ActiveReRollTimer = false;
    Actor::OnDie();
}

int ReRollManager::GetPrice(int zone, int later) const {
    const auto* info = players_->GetReRollInfo(zone);
    const int index = info ? info->CurrentReroll + later : -1;
    return index >= 0 && index < int(info->RerollPrices.size()) ? info->RerollPrices[std::size_t(index)] : -1;
}

void ReRollManager::ShowPrice(int price) {
    if (!price_) return;
    price_->SetText(price < 0 ? "" : KestrowLib::Extensions::MiscExt::ToStringLocale(price));
    price_->Object().Parent()->SetActive(price >= 0);
}

void ReRollManager::OnStartedGame(const Game::StartedGameSignal&) { ShowPrice(GetCurrentReRollPrice(playerZone_)); }

/// The offer stands as soon as the dice roll. Over a slow line the server's time for it comes when they lie.
void ReRollManager::OnDiceClicked(const Game::DiceClickedSignal&) {
    const auto* dice = players_->GetCurrentDiceContainer();
    isRollKept_ = false;
    isTimeAwaited_ = true;
    rollStartTime_ = engine::Application::Current().Clock().Time();
    if (!dice || dice->PendingDiceRoll.DiceRoll.size() < 2 || GetCurrentReRollPrice(playerZone_) < 0) return;
    offer_->ActiveReRollTimer = true;
    if (timer_) timer_->StartReRollTimer(FirstSeconds);
}

void ReRollManager::OnTimerChanged(const RoomVars::LastTimerChangedSignal& signal) {
    if (!signal.IsReRoll || !config_->IsReRollEnabled() || isRollKept_) return;
    const auto* player = players_->GetCurrentPlayerPlaying();
    if (player && player->Zone != playerZone_) return;  // another one is asked
    isTimeAwaited_ = false;
    offer_->ActiveReRollTimer = true;
    const float elapsed = engine::Application::Current().Clock().Time() - rollStartTime_;
    if (timer_) timer_->StartReRollTimer(std::max(signal.TimerSeconds - elapsed, 0.01f));
}

void ReRollManager::CheckForReRoll() {
    // All may have been bought. An offer that comes later is too late: the roll has been accepted without it.
    const bool isOffered = offer_->ActiveReRollTimer && GetCurrentReRollPrice(playerZone_) >= 0;
    Enable(isOffered);
    if (!isOffered && movements_->AnyValidMovement())
        Domain::StateMachines::Game::DontWaitFor(acceptDice_->SendAsync(diceIndex_->DiceIndex));
}

void ReRollManager::Enable(bool open) {
    offer_->ActiveReRollTimer = open;
    isRollKept_ = !open;
    if (panel_) panel_->SetActive(open);
    if (button_) button_->SetInteractable(open && !Domain::IMatchTutorial::Current().IsTutorialActive());
    if (!open && timer_) timer_->StopReRollTimer();
    if (!open) return;
    ShowPrice(GetCurrentReRollPrice(playerZone_));  // the server may have refused the last one
    ShowBalance();
}

void ReRollManager::ShowBalance() {
    const auto* profile = KestrowLib::IGameClient::Current().PlayerVariables();
    if (!balance_) return;
    balance_->Object().Parent()->SetActive(profile != nullptr);
    if (profile) balance_->SetText(KestrowLib::Extensions::MiscExt::ToStringLocale(std::int64_t(profile->Credits)));
}

void ReRollManager::Withdraw() {
    if (Object().IsActiveInHierarchy()) Enable(false);
}

bool ReRollManager::EnoughCreditsForReRoll() const {
    const int price = GetCurrentReRollPrice(playerZone_);
    if (price < 0) return false;
    // Without a profile the server decides.
    return !KestrowLib::IGameClient::Current().PlayerVariables() ||
           Helpers::CurrencyHelper::CheckForCredits(price, true);
}

void ReRollManager::ReRoll() {
    KestrowLib::ICampaigns::Current().KnockGameEventDecisionPoint("REROLL");
    PublishReRollDecision(false);  // the turn flow moves on to the next roll inside this call
    isRollKept_ = isTimeAwaited_;  // the server may offer yet another one, but what it says late is of the last one
    rollStartTime_ = engine::Application::Current().Clock().Time();
    Domain::StateMachines::Game::DontWaitFor(acceptDice_->SendAsync(diceIndex_->DiceIndex));
}

void ReRollManager::PublishReRollDecision(bool reject) {
    offer_->ActiveReRollTimer = false;
    Game::ReRollDecisionTakenSignal decision;
    decision.RejectedReRoll = reject;
    signals_->Publish(decision);
    if (!reject) ShowPrice(GetNextReRollPrice(playerZone_));
    Enable(false);
}

}  // namespace TandrelRudivirod::Presentation::Dices

/*
 * Shows the player's coins, first as they were before the prize, then counting to each new amount
 * that OnPlayerChanged passes to CountUpTo. That stores the target at once; Show, called directly
 * or when the particles are done, counts to the latest one.
 */
#include "client/match/frame/results/match_balance.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {
namespace {

/// The player has read the result by then.
constexpr float SecondsBeforePrize = 0.6f;

}  // namespace

void MatchBalance::Describe(ClassBuilder<MatchBalance>& type) {
    type.Base<Actor>()
        .Inject(&MatchBalance::handler_)
        .Field("amount", &MatchBalance::amount_)
        .Field("prize", &MatchBalance::prize_);
}

void MatchBalance::OnStart() {
    Actor::OnStart();
    if (!KestrowLib::IGameClient::Current().PlayerVariables() || !amount_) return Object().SetActive(false);
    coins_ = handler_->CoinsBefore();
    amount_->ForceValue(coins_);
    if (prize_) prize_->OnParticleComplete.AddListener<&MatchBalance::Show>(this);
    FollowPlayer(Patience::UntilShown);
}

engine::Task<> MatchBalance::CountUpTo(std::int64_t coins) {
    // From 500 to 620 gives 120 and the prize flies; from 500 to 450 gives -50 and the number
    // changes without it.
    const std::int64_t gained = coins - std::exchange(coins_, coins);
    if (gained == 0) co_return;
    co_await engine::Delay(SecondsBeforePrize);
    if (gained > 0 && prize_)
        prize_->Emit();
    else
        Show();
}

void MatchBalance::Show() { amount_->SetNextValue(coins_); }

}  // namespace TandrelRudivirod::Presentation

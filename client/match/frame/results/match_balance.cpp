#include "client/match/frame/results/match_balance.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/shell/app/game_controller.h"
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
    auto* const player = KestrowLib::IGameClient::Current().PlayerVariables();
    if (!player || !amount_) return Object().SetActive(false);
    coins_ = handler_->CoinsBefore();
    amount_->ForceValue(coins_);
    player->OnValuesChanged.AddListener<&MatchBalance::OnValuesChanged>(this);
    if (auto* const controller = KestrowLib::GameController::Instance())
        controller->OnNotificationsReleased.AddListener({*this, [this] { CountUp(); }});
    if (prize_) prize_->OnParticleComplete.AddListener<&MatchBalance::Show>(this);
    CountUp();
}

engine::Task<> MatchBalance::CountUp() {
    const auto* const controller = KestrowLib::GameController::Instance();
    if (controller && controller->AreNotificationsHeld()) co_return;
    const auto* const player = KestrowLib::IGameClient::Current().PlayerVariables();
    const std::int64_t gained = player ? player->Coins - std::exchange(coins_, player->Coins) : 0;
    if (gained == 0) co_return;
    co_await engine::Delay(SecondsBeforePrize);
    if (gained > 0 && prize_)
        prize_->Emit();
    else
        Show();
}

void MatchBalance::Show() { amount_->SetNextValue(coins_); }

}  // namespace TandrelRudivirod::Presentation

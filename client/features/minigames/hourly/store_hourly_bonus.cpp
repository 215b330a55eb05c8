#include "client/features/minigames/hourly/store_hourly_bonus.h"

#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/features/minigames/play/placed_bet.h"
#include "client/features/minigames/records/api.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;

void StoreHourlyBonusWidget::Describe(engine::ClassBuilder<StoreHourlyBonusWidget>& type) {
    type.Base<Actor>()
        .Field("givesCredits", &StoreHourlyBonusWidget::givesCredits_)
        .Field("labelBonusValue", &StoreHourlyBonusWidget::labelBonusValue_)
        .Field("currency", &StoreHourlyBonusWidget::currency_)
        .Field("free", &StoreHourlyBonusWidget::free_)
        .Field("timer", &StoreHourlyBonusWidget::timer_);
}

void StoreHourlyBonusWidget::OnAwake() {
    Actor::OnAwake();
    const auto& settings = Settings::DefaultGameServerSettings::Current().StoreHourlyBonus;
    uid_ = givesCredits_ ? settings.UidStoreHourlyBonusCredits : settings.UidStoreHourlyBonusCoins;
    if (uid_.empty()) return Object().SetActive(false);
    button_ = Get<Kestrow::SDK::UI::Button>();
    if (button_) button_->OnClick.AddListener({*this, [this] { Claim(); }});
    if (timer_) timer_->OnEnd = TimerWidget::EndCallback(*this, [this] { CheckExtraBonus(); });
    ShowFree(false);
    SetActive(currency_, false);  // until the backend says which
    if (!givesCredits_) Events::GlobalEventManager::TriggerEvent(Events::EnableStoreHourlyCoinsEvent());
}

void StoreHourlyBonusWidget::OnStart() {
    Actor::OnStart();
    Load();
}

/// The shop lives as long as the lobby: who comes back to it may have more luck.
void StoreHourlyBonusWidget::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    if (active && again_.IsMissing()) Load();
}

void StoreHourlyBonusWidget::LoadIfSeen() {
    if (IsActive()) Load();
}

engine::Task<> StoreHourlyBonusWidget::Load() {
    client_ = std::make_shared<Minigames::MinigameClient>(uid_);
    const bool isLoaded = co_await client_->Load();
    if (!isLoaded) co_return again_.Later();
    ShowPrize();
    CheckExtraBonus();
}

void StoreHourlyBonusWidget::ShowPrize() {
    const Minigames::BetBenefits* const prizes = client_->GetBenefitsForBetIndex(0);
    if (!prizes || prizes->Benefits.empty()) return;
    const BenefitWrapper& prize = prizes->Benefits.front();
    const bool isCredits = prize.BenefitType() == BenefitWrapper::BenefitTypes::CREDITS;
    SetActive(currency_, isCredits || prize.BenefitType() == BenefitWrapper::BenefitTypes::COINS);
    ShowSprite(currency_.Get(), isCredits ? "credits" : "coin");
    if (labelBonusValue_) labelBonusValue_->SetText("+" + Extensions::MiscExt::ToStringLocale(prize.Value()));
}

void StoreHourlyBonusWidget::ShowFree(bool isFree) {
    if (button_) button_->ToggleInteractable(isFree);
    SetActive(free_, isFree);
    SetActive(timer_, !isFree && timer_ && timer_->IsCounting());
}

engine::Task<> StoreHourlyBonusWidget::CheckExtraBonus() {
    REST::Minigames::ExtrabonusResponseWrapper state;
    try {
        state = co_await REST::Minigames::Api::GetExtrabonus(uid_);
        again_.Settle();
    } catch (const std::exception&) {  // the log has why
        again_.Later();
    }
    if (timer_ && !state.CanCollect && state.NextCollect > 0) {
        const std::int64_t now = TimeUtils::CurrentTimeMillis();
        timer_->Object().SetActive(true);
        timer_->Init(now, now + state.TimeToWait());
    }
    ShowFree(state.CanCollect);
}

/// Once for each touch, and no touch counts before the answer.
engine::Task<> StoreHourlyBonusWidget::Claim() {
    if (!free_ || !free_->IsActive()) co_return;
    ShowFree(false);
    Minigames::PlacedBet nothing;
    const auto reward = co_await client_->PlayWithBetIndex(0, {});
    if (reward && client_->PlayLastBetResponse()) nothing.Settle(client_->PlayLastBetResponse()->Extract);
    Events::GlobalEventManager::TriggerEvent(Events::TouchStoreHourlyEvent());
    co_await CheckExtraBonus();
    if (reward) co_return;
    IToasts::Current().SayWhatBecameOfIt(again_.IsMissing() ? std::nullopt : std::optional(!free_->IsActive()));
}

}  // namespace KestrowLib

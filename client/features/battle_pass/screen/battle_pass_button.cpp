#include "client/features/battle_pass/screen/battle_pass_button.h"

#include "client/base/core/ioc/active_container.h"
#include "client/features/battle_pass/season/battle_pass_service.h"
#include "client/servers/settings/server/feature_service.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation::Ui::Buttons {
namespace {

using Kestrow::SDK::Services::Feature::BattlePass::BattlePassService;

constexpr float SHINE_ANIMATION_POSITION = 425, SHINE_ANIMATION_DURATION = 0.4f, SHINE_REPETITION = 14;

}  // namespace

void BattlePassButton::Describe(ClassBuilder<BattlePassButton>& type) {
    type.Base<Actor>()
        .Inject(&BattlePassButton::commands_)
        .Field("comingSoonLayer", &BattlePassButton::comingSoonLayer_)
        .Field("progressLayer", &BattlePassButton::progressLayer_)
        .Field("prizeLayer", &BattlePassButton::prizeLayer_)
        .Field("shine", &BattlePassButton::shine_)
        .Field("slider", &BattlePassButton::slider_)
        .Field("titleText", &BattlePassButton::titleText_);
}

void BattlePassButton::OnAwake() {
    Actor::OnAwake();
    button_ = Get<Kestrow::SDK::UI::Button>();
    UpdateLayers();
}

void BattlePassButton::OnStart() {
    Actor::OnStart();
    using KestrowLib::Settings::IFeatureService;
    if (!KestrowLib::IOC::ActiveContainer::Resolve<IFeatureService>()->IsEnabled("battle.pass.enabled")) return;
    BattlePassService& service = BattlePassService::Get();
    for (auto* const news : {&service.Advanced, &service.RewardCollected, &service.Activated, &service.Expired})
        news->AddListener<&BattlePassButton::UpdateLayers>(this);
    commands_->Register<&BattlePassButton::OnCurrency>(this);
    FetchStatus();
    Shine();
}

engine::Task<> BattlePassButton::FetchStatus() {
    co_await BattlePassService::Get().GetBattlePassStatus();
    BattlePassService::Get().RequestAdvance();
    UpdateLayers();
}

void BattlePassButton::UpdateLayers() {
    const BattlePassService& service = BattlePassService::Get();
    const bool isActive = service.IsBattlePassActive(),
               hasPrizes = isActive && service.Status()->User().HasPendingPrizes();
    comingSoonLayer_->SetActive(!isActive);
    progressLayer_->SetActive(isActive && !hasPrizes);
    prizeLayer_->SetActive(hasPrizes);
    button_->ToggleInteractable(isActive);
    if (!isActive || hasPrizes) return;
    titleText_->SetText(service.Status()->Season().Translated.ShortDescription);
    slider_->UpdateCurrentMilestoneText();
    slider_->UpdateProgress();
}

void BattlePassButton::OnCurrency(const KestrowLib::Events::UserCurrencyUpdatedEvent& event) {
    const auto* const status = BattlePassService::Get().Status();
    if (status && event.CurrencyType == status->Season().GetProgressPriceType()) slider_->UpdateProgress();
}

engine::Task<> BattlePassButton::Shine() {
    auto& place = dynamic_cast<engine::RectTransform&>(shine_->Transform());
    const engine::Vec2 start = place.AnchoredPosition();
    while (true) {
        place.SetAnchoredPosition(start);
        engine::MoveAnchoredTo(place, {SHINE_ANIMATION_POSITION, start.y}, SHINE_ANIMATION_DURATION);
        co_await engine::Delay(SHINE_REPETITION);
    }
}

}  // namespace TandrelRudivirod::Presentation::Ui::Buttons

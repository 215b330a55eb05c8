#include "client/features/battle_pass/screen/season_texts.h"

#include "client/features/battle_pass/season/battle_pass_service.h"

namespace TandrelRudivirod::Presentation::Ui {

namespace Sliders {

using Kestrow::SDK::Services::Feature::BattlePass::BattlePassService;

void BattlePassSlider::Describe(ClassBuilder<BattlePassSlider>& type) {
    type.Base<Actor>()
        .Field("bar", &BattlePassSlider::bar_)
        .Field("progress", &BattlePassSlider::progress_)
        .Field("milestone", &BattlePassSlider::milestone_);
}

void BattlePassSlider::UpdateCurrentMilestoneText() {
    const auto* const status = BattlePassService::Get().Status();
    if (status && milestone_)
        milestone_->SetText(std::to_string(status->User().CurrentMilestone + (status->BattlePassCompleted() ? 0 : 1)));
}

void BattlePassSlider::UpdateProgress() {
    const auto* const status = BattlePassService::Get().Status();
    if (!status) return;
    const bool isCompleted = status->BattlePassCompleted();
    const std::int64_t progress = status->GetCurrentMilestoneProgression(), price = status->ProgressPriceAmount;
    if (bar_) bar_->SetProgress(isCompleted || price <= 0 ? 1 : float(progress) / float(price));
    if (progress_ && isCompleted)
        progress_->SetLabelText("BattlePass.Completed");
    else if (progress_)
        progress_->SetPlainText(std::to_string(progress) + " / " + std::to_string(price));
}

}  // namespace Sliders
}  // namespace TandrelRudivirod::Presentation::Ui

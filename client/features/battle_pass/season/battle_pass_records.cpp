#include "client/features/battle_pass/season/battle_pass_records.h"

#include <algorithm>

#include "client/base/util/date/date_utils.h"
#include "engine/culture/culture.h"

namespace Kestrow::SDK::Services::Feature::BattlePass::Models {

void BattlePassDto::Describe(ClassBuilder<BattlePassDto>& type) {
    BackendKeys(type)
        .Field("id", &BattlePassDto::Id)
        .Field("idPremiumPathItem", &BattlePassDto::IdPremiumPathItem)
        .Field("progressPriceType", &BattlePassDto::ProgressPriceType)
        .Field("unlockPriceType", &BattlePassDto::UnlockPriceType)
        .Field("startDate", &BattlePassDto::StartDate)
        .Field("endDate", &BattlePassDto::EndDate)
        .Field("translated", &BattlePassDto::Translated);
}

KestrowLib::CurrencyType BattlePassDto::GetProgressPriceType() const {
    return KestrowLib::CurrencyTypeConv::FromString(ProgressPriceType);
}
KestrowLib::CurrencyType BattlePassDto::GetUnlockPriceType() const {
    return KestrowLib::CurrencyTypeConv::FromString(UnlockPriceType);
}

std::int64_t BattlePassDto::EndMilliseconds() const {
    const auto date = engine::Culture::Invariant().ParseDate(EndDate);
    return date ? Date::DateUtils::ToUtc(*date).UnixMilliseconds() : 0;
}

void BattlePassMilestoneDto::Describe(ClassBuilder<BattlePassMilestoneDto>& type) {
    BackendKeys(type)
        .Field("id", &BattlePassMilestoneDto::Id)
        .Field("freeBenefits", &BattlePassMilestoneDto::FreeBenefits)
        .Field("premiumBenefits", &BattlePassMilestoneDto::PremiumBenefits);
}

void BattlePassPathDto::Describe(ClassBuilder<BattlePassPathDto>& type) {
    BackendKeys(type).Field("id", &BattlePassPathDto::Id).Field("milestones", &BattlePassPathDto::Milestones);
}

void UserBattlePassDto::Describe(ClassBuilder<UserBattlePassDto>& type) {
    BackendKeys(type)
        .Field("idBattlePass", &UserBattlePassDto::IdBattlePass)
        .Field("currentMilestone", &UserBattlePassDto::CurrentMilestone)
        .Field("premiumPath", &UserBattlePassDto::PremiumPath)
        .Field("collectedFreeMilestones", &UserBattlePassDto::CollectedFreeMilestones)
        .Field("collectedPremiumMilestones", &UserBattlePassDto::CollectedPremiumMilestones);
}

bool UserBattlePassDto::MilestoneAlreadyCollected(std::int32_t milestone, bool premium) const {
    const auto& collected = premium ? CollectedPremiumMilestones : CollectedFreeMilestones;
    return std::ranges::find(collected, milestone) != collected.end();
}

UserBattlePassDto::State UserBattlePassDto::GetMilestoneState(std::int32_t milestone, bool premium) const {
    if (CurrentMilestone < milestone || (premium && !PremiumPath)) return State::Locked;
    return MilestoneAlreadyCollected(milestone, premium) ? State::Collected : State::Unlocked;
}

int UserBattlePassDto::CountPending(bool premium) const {
    const auto& collected = premium ? CollectedPremiumMilestones : CollectedFreeMilestones;
    return std::max(0, CurrentMilestone - int(collected.size()));
}

void ActiveBattlePassResponse::Describe(ClassBuilder<ActiveBattlePassResponse>& type) {
    BackendKeys(type)
        .Field("battlePass", &ActiveBattlePassResponse::BattlePass)
        .Field("userPath", &ActiveBattlePassResponse::UserPath)
        .Field("userBattlePass", &ActiveBattlePassResponse::UserBattlePass);
}

void CurrentActiveBattlePassResponse::Describe(ClassBuilder<CurrentActiveBattlePassResponse>& type) {
    BackendKeys(type)
        .Field("activeBattlePass", &CurrentActiveBattlePassResponse::ActiveBattlePass)
        .Field("progressPriceAmount", &CurrentActiveBattlePassResponse::ProgressPriceAmount)
        .Field("unlockPriceAmount", &CurrentActiveBattlePassResponse::UnlockPriceAmount);
}

void BattlePassStepResponse::Describe(ClassBuilder<BattlePassStepResponse>& type) {
    BackendKeys(type)
        .Field("userBattlePass", &BattlePassStepResponse::UserBattlePass)
        .Field("progressPriceAmount", &BattlePassStepResponse::ProgressPriceAmount)
        .Field("unlockPriceAmount", &BattlePassStepResponse::UnlockPriceAmount)
        .Field("positionsToAdvance", &BattlePassStepResponse::PositionsToAdvance);
}

void BattlePassCollectMilestoneResponse::Describe(ClassBuilder<BattlePassCollectMilestoneResponse>& type) {
    BackendKeys(type)
        .Field("userBattlePass", &BattlePassCollectMilestoneResponse::UserBattlePass)
        .Field("benefits", &BattlePassCollectMilestoneResponse::Benefits);
}

}  // namespace Kestrow::SDK::Services::Feature::BattlePass::Models

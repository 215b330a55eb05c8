#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/features/goods/records/item.h"

// What the backend tells of the season's pass and of the player's way along it.

namespace Kestrow::SDK::Services::Feature::BattlePass::Models {

using Kestrow::SDK::ApiRest::Common::Models::Benefit;
using Kestrow::SDK::ApiRest::Common::Models::ItemTranslated;
using KestrowLib::BackendRecord;

/// A season.
struct BattlePassDto : BackendRecord<BattlePassDto> {
    std::int32_t Id = 0;
    std::int32_t IdPremiumPathItem = 0;  ///< whoever gets that item walks on the premium side, too
    std::string ProgressPriceType, UnlockPriceType;
    std::string StartDate, EndDate;
    ItemTranslated Translated;  ///< its title, and which season it is

    KestrowLib::CurrencyType GetProgressPriceType() const;
    KestrowLib::CurrencyType GetUnlockPriceType() const;
    /// Milliseconds on the server's clock; 0 for a date that is none.
    std::int64_t EndMilliseconds() const;

    static void Describe(ClassBuilder<BattlePassDto>& type);
};

struct BattlePassMilestoneDto : BackendRecord<BattlePassMilestoneDto> {
    std::int32_t Id = 0;
    std::vector<Benefit> FreeBenefits, PremiumBenefits;

    const std::vector<Benefit>& BenefitsOf(bool premium) const { return premium ? PremiumBenefits : FreeBenefits; }

    static void Describe(ClassBuilder<BattlePassMilestoneDto>& type);
};

/// A path, whose milestones are counted from 1.
struct BattlePassPathDto : BackendRecord<BattlePassPathDto> {
    std::int32_t Id = 0;
    std::vector<BattlePassMilestoneDto> Milestones;

    static void Describe(ClassBuilder<BattlePassPathDto>& type);
};

/// How far the player is.
struct UserBattlePassDto : BackendRecord<UserBattlePassDto> {
    enum class State { Locked, Unlocked, Collected };

    std::int32_t IdBattlePass = 0;
    std::int32_t CurrentMilestone = 0;  ///< the last one that was reached; 0 before the first
    bool PremiumPath = false;
    std::vector<std::int32_t> CollectedFreeMilestones, CollectedPremiumMilestones;

    bool MilestoneAlreadyCollected(std::int32_t milestone, bool premium) const;
    State GetMilestoneState(std::int32_t milestone, bool premium) const;
    /// Of one side, whether or not the player may take from it.
    bool HasAnyPathPendingPrize(bool premium) const { return CountPending(premium) > 0; }
    /// Something can be taken.
    bool HasPendingPrizes() const { return PendingPrizes() > 0; }
    int PendingPrizes() const { return CountPending(false) + (PremiumPath ? CountPending(true) : 0); }

    static void Describe(ClassBuilder<UserBattlePassDto>& type);

private:
    int CountPending(bool premium) const;
};

struct ActiveBattlePassResponse : BackendRecord<ActiveBattlePassResponse> {
    BattlePassDto BattlePass;
    BattlePassPathDto UserPath;
    UserBattlePassDto UserBattlePass;

    static void Describe(ClassBuilder<ActiveBattlePassResponse>& type);
};

/// The season with the player's place in it, and what the next steps cost.
struct CurrentActiveBattlePassResponse : BackendRecord<CurrentActiveBattlePassResponse> {
    ActiveBattlePassResponse ActiveBattlePass;
    std::int32_t ProgressPriceAmount = 0, UnlockPriceAmount = 0;

    static void Describe(ClassBuilder<CurrentActiveBattlePassResponse>& type);
};

/// After a step along the path.
struct BattlePassStepResponse : BackendRecord<BattlePassStepResponse> {
    UserBattlePassDto UserBattlePass;
    std::int32_t ProgressPriceAmount = 0, UnlockPriceAmount = 0, PositionsToAdvance = 0;

    static void Describe(ClassBuilder<BattlePassStepResponse>& type);
};

struct BattlePassCollectMilestoneResponse : BackendRecord<BattlePassCollectMilestoneResponse> {
    UserBattlePassDto UserBattlePass;
    std::vector<Benefit> Benefits;

    static void Describe(ClassBuilder<BattlePassCollectMilestoneResponse>& type);
};

}  // namespace Kestrow::SDK::Services::Feature::BattlePass::Models

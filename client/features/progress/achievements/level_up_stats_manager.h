#pragma once

#include <map>
#include <optional>
#include <vector>

#include "client/base/core/react/event.h"
#include "client/features/goods/records/older_benefit.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// What a ladder of prizes is for.
enum class LevelUpType { None, EXTRA_PRIZE };
std::vector<engine::EnumValue> EnumNames(LevelUpType*);

struct LevelUpStatsBenefit : ServerObjectWrapper<LevelUpStatsBenefit> {
    enum class BenefitType { None, DAILY_BONUS };
    BenefitWrapper Benefit;
    BenefitType Type = BenefitType::None;

    void UpdateObject(const ServerObject& source);
};
std::vector<engine::EnumValue> EnumNames(LevelUpStatsBenefit::BenefitType*);

/// A step of a ladder; or the one that the player stands on, with the player's points.
struct LevelUpStats : ServerObjectWrapper<LevelUpStats> {
    std::int32_t Id = -1, MinPoints = 0, CurrentPoints = 0;
    std::vector<LevelUpStatsBenefit> Benefits;

    void UpdateObject(const ServerObject& source);
};

/// The ladders of prizes that the backend has, and how far the player is on them:
///   co_await stats.UpdateLevelUpStats(LevelUpType::EXTRA_PRIZE);
///   const auto own = stats.GetLevelUpStatsUser(LevelUpType::EXTRA_PRIZE);
/// A ladder is fetched once.
class LevelUpStatsManager : public virtual engine::Tracked {
public:
    static LevelUpStatsManager& Current();

    /// The player's place has changed; with the former one, if it was known.
    Kestrow::SDK::React::Event<LevelUpType, std::optional<LevelUpStats>> OnLevelUpStatsUpdated;

    /// A failure is only logged: what is known stays.
    engine::Task<> UpdateLevelUpStats(LevelUpType type);
    /// As far as it is known. It is asked for when it isn't, or when that is wanted.
    std::optional<LevelUpStats> GetLevelUpStatsUser(LevelUpType type, bool forceRequest = false);
    /// Fails with what the backend says.
    engine::Task<std::vector<LevelUpStats>> GetLevelUpStats(LevelUpType type);
    /// In all, for the step after that one: the first step for one that isn't on the ladder, and the last one at its
    /// end. 0 for an empty ladder.
    engine::Task<std::int32_t> GetNextLevelUpPointsNeeded(LevelUpType type, std::int32_t statsId);

private:
    /// Several people may play on one phone.
    using Place = std::pair<std::int64_t, LevelUpType>;
    static Place PlaceOf(LevelUpType type);

    std::map<Place, LevelUpStats> levelUpStatsUser_;
    std::map<LevelUpType, std::vector<LevelUpStats>> levelUpStats_;
};

}  // namespace KestrowLib

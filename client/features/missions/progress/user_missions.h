#pragma once

#include <list>

#include "client/features/missions/progress/mission.h"

namespace KestrowLib::Quests {

/// The player's missions of one family, with the rules that it has at present.
struct UserMissionsGroup {
    Quests::DecisionPoint DecisionPoint;
    DecisionPointType Type = DecisionPointType::DEFAULT;
    std::int64_t CurrentPeriodStartDate = 0;  ///< on the server's clock
    std::int32_t CanceledMissions = 0;        ///< in this period
    std::vector<UserMissionPtr> UserMissions;

    /// What the backend has answered takes the place of what was known. New missions get the places of those that are
    /// gone.
    void UpdateUserMissions(std::vector<UserMission> missions, const Quests::DecisionPoint& rules,
                            std::int64_t periodStart, std::int32_t canceled);
    bool Contains(std::int32_t userMission) const;
    /// One that the player has been paid for leaves the group.
    void AddOrUpdateMission(const UserMission& mission);

    /// On the server's clock; 0 for a family without periods.
    std::int64_t GetNextPeriodStartDate() const;
    /// How many more missions can come in this period.
    std::int32_t GetNumEmptyMissions() const;
    std::int32_t GetNumCancellationsAvailable() const {
        return DecisionPoint.AmountOfDiscardsPerPeriod - CanceledMissions;
    }
    bool CancellationsAvailable() const {
        return DecisionPoint.AmountOfDiscardsPerPeriod == 0 || GetNumCancellationsAvailable() > 0;
    }
};

/// All missions of the player who is here, as the backend told them last.
class UserMissionsSettings {
public:
    /// Made when it is new.
    UserMissionsGroup& GroupOf(DecisionPointType type);
    const UserMissionsGroup* FindGroup(DecisionPointType type) const;

    /// NONE stands for all families.
    std::vector<UserMissionPtr> GetListUserMissions(DecisionPointType type) const;
    /// The missions that are under way or wait for the player to take their reward.
    std::vector<UserMissionPtr> GetUserActiveMissionsByType(DecisionPointType type, Mission::MissionType mission) const;
    std::vector<UserMissionPtr> GetUserMissionsOfTypeAndCategory(DecisionPointType type, Mission::MissionType mission,
                                                                 const std::string& category) const;
    /// The one of them that takes the fewest events, or none.
    UserMissionPtr GetNextUserMissionOfTypeAndCategory(DecisionPointType type, Mission::MissionType mission,
                                                       const std::string& category) const;
    /// By the uid of its mission.
    UserMissionPtr GetUserMissionByUid(const std::string& uid) const;

    /// Somebody else plays.
    void Clear() { groups_.clear(); }

private:
    std::list<UserMissionsGroup> groups_;
};

}  // namespace KestrowLib::Quests

#include "client/features/missions/progress/user_missions.h"

#include <algorithm>

#include "client/features/missions/progress/mission_progression.h"

namespace KestrowLib::Quests {

bool UserMissionsGroup::Contains(std::int32_t userMission) const {
    return std::ranges::any_of(UserMissions, [=](const auto& known) { return known->Id == userMission; });
}

void UserMissionsGroup::UpdateUserMissions(std::vector<UserMission> missions, const Quests::DecisionPoint& rules,
                                           std::int64_t periodStart, std::int32_t canceled) {
    DecisionPoint = rules;
    CurrentPeriodStartDate = periodStart;
    CanceledMissions = canceled;

    const auto isGone = [&](const UserMissionPtr& known) {
        return std::ranges::find(missions, known->Id, &UserMission::Id) == missions.end();
    };
    std::vector<std::int32_t> freePlaces;
    for (const UserMissionPtr& known : UserMissions)
        if (isGone(known) && known->Position >= 0) freePlaces.push_back(known->Position);
    std::erase_if(UserMissions, isGone);

    for (UserMission& mission : missions) {
        if (!Contains(mission.Id)) {
            std::int32_t last = 0;
            for (const UserMissionPtr& known : UserMissions) last = std::max(last, known->Position);
            mission.Position = freePlaces.empty() ? last + 1 : freePlaces.front();
            if (!freePlaces.empty()) freePlaces.erase(freePlaces.begin());
        }
        AddOrUpdateMission(mission);
    }
    UserMissionsProgressionSettings::RemoveOldProgressionData(missions, Type);
}

void UserMissionsGroup::AddOrUpdateMission(const UserMission& mission) {
    UserMissionsProgressionSettings::AddUserMissionProgressionIfNeeded(mission, Type);
    if (auto* const progression = UserMissionsProgressionSettings::Find(mission.Id))
        progression->BeginAfter(mission.AmountOfQuestCompleted);
    const auto known =
        std::ranges::find(UserMissions, mission.Id, [](const auto& userMission) { return userMission->Id; });
    if (known == UserMissions.end()) {
        UserMissions.push_back(std::make_shared<UserMission>(mission));
        UserMissions.back()->Family = Type;
        return;
    }
    (*known)->UpdateUserMission(mission);
    if ((*known)->Status() == UserMission::MissionStatus::Collected) UserMissions.erase(known);
}

std::int64_t UserMissionsGroup::GetNextPeriodStartDate() const {
    const std::int64_t period = std::int64_t(DecisionPoint.PeriodBetweenActivationsMins) * 60'000;
    return period == 0 ? 0 : CurrentPeriodStartDate + period;
}

/// However many the backend names, the list stays one that can be shown.
std::int32_t UserMissionsGroup::GetNumEmptyMissions() const {
    constexpr std::int64_t MostEmptyPlaces = 50;
    const auto isNormal = [](const UserMissionPtr& mission) {
        return mission->Mission.Type() == Mission::MissionType::Normal;
    };
    const std::int64_t left =
        DecisionPoint.AmountOfActivationsPerPeriod - std::ranges::count_if(UserMissions, isNormal);
    const std::int64_t places = std::min<std::int64_t>(left, DecisionPoint.MaxActiveNormalMissions);
    return std::int32_t(std::clamp<std::int64_t>(places, 0, MostEmptyPlaces));
}

UserMissionsGroup& UserMissionsSettings::GroupOf(DecisionPointType type) {
    for (UserMissionsGroup& group : groups_)
        if (group.Type == type) return group;
    groups_.emplace_back().Type = type;
    return groups_.back();
}

const UserMissionsGroup* UserMissionsSettings::FindGroup(DecisionPointType type) const {
    const auto group = std::ranges::find(groups_, type, &UserMissionsGroup::Type);
    return group == groups_.end() ? nullptr : &*group;
}

std::vector<UserMissionPtr> UserMissionsSettings::GetListUserMissions(DecisionPointType type) const {
    std::vector<UserMissionPtr> missions;
    for (const UserMissionsGroup& group : groups_)
        if (type == DecisionPointType::NONE || type == group.Type)
            missions.insert(missions.end(), group.UserMissions.begin(), group.UserMissions.end());
    return missions;
}

std::vector<UserMissionPtr> UserMissionsSettings::GetUserActiveMissionsByType(DecisionPointType type,
                                                                              Mission::MissionType mission) const {
    using Status = UserMission::MissionStatus;
    std::vector<UserMissionPtr> missions = GetListUserMissions(type);
    std::erase_if(missions, [&](const UserMissionPtr& each) {
        const bool isOpen = each->Status() == Status::Active || each->Status() == Status::Completed;
        return !isOpen || each->Mission.Type() != mission;
    });
    return missions;
}

std::vector<UserMissionPtr> UserMissionsSettings::GetUserMissionsOfTypeAndCategory(DecisionPointType type,
                                                                                   Mission::MissionType mission,
                                                                                   const std::string& category) const {
    std::vector<UserMissionPtr> missions = GetUserActiveMissionsByType(type, mission);
    std::erase_if(missions, [&](const UserMissionPtr& each) { return each->Mission.Category.Uid != category; });
    return missions;
}

UserMissionPtr UserMissionsSettings::GetNextUserMissionOfTypeAndCategory(DecisionPointType type,
                                                                         Mission::MissionType mission,
                                                                         const std::string& category) const {
    const auto missions = GetUserMissionsOfTypeAndCategory(type, mission, category);
    const auto next = std::ranges::min_element(missions, {}, [](const auto& each) { return each->GetMaxEvents(); });
    return next == missions.end() ? nullptr : *next;
}

UserMissionPtr UserMissionsSettings::GetUserMissionByUid(const std::string& uid) const {
    for (const UserMissionPtr& mission : GetListUserMissions(DecisionPointType::NONE))
        if (mission->Mission.Uid == uid) return mission;
    return nullptr;
}

}  // namespace KestrowLib::Quests

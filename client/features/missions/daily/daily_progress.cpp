#include "client/features/missions/daily/daily_progress.h"

#include <algorithm>

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/lobby/doors.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Domain::DailyMissions {
namespace {

using KestrowLib::MissionsManager;
using KestrowLib::Quests::DecisionPointType;
using KestrowLib::Quests::QuestStatus;
using KestrowLib::Quests::UserMission;

/// In milliseconds: the client asks for the next ones a moment after the period.
constexpr std::int64_t DelayRequestTime = 5000;

std::vector<KestrowLib::Quests::UserMissionPtr> Missions() {
    return MissionsManager::Get().Missions().GetListUserMissions(DecisionPointType::DAILY);
}

DailyMissionProgress Begin(const UserMission& mission) {
    const MissionEvents events = MissionEvents::Of(mission);
    return {events.achieved, events.achieved, events.needed, mission.Mission.Uid,
            mission.Mission.Translated.Description};
}

}  // namespace

/// What was done after the last round, before the backend had counted it, is no progress any more.
MissionEvents MissionEvents::Of(const UserMission& mission) {
    const auto result = mission.LastEvaluationResult();
    const bool hasQuests = !result.QuestResults.empty();
    const std::int32_t events = hasQuests ? result.QuestResults.front().StateResult.NumEvents
                                          : std::int32_t(result.Status == QuestStatus::Accepted);
    const std::int32_t ofRound = hasQuests ? result.QuestResults.front().StateResult.MaxEvents : 1;
    const std::int32_t needed = ofRound * std::max(1, mission.Mission.AmountOfQuestToComplete);
    return {std::min(events + ofRound * mission.AmountOfQuestCompleted, needed), needed};
}

DailyMissionsCacheProgress& DailyMissionsCacheProgress::Get() {
    return engine::Application::Current().Get<DailyMissionsCacheProgress>();
}

void DailyMissionsCacheProgress::Start() {
    KestrowLib::IOC::ActiveContainer::Resolve<Kestrow::SDK::React::ISignalBus>()
        ->Subscribe<&DailyMissionsCacheProgress::OnMissionsUpdated>(this);
}

void DailyMissionsCacheProgress::OnMissionsUpdated(const KestrowLib::MissionsUpdatedSignal& signal) {
    if (signal.DecisionPointType != DecisionPointType::DAILY) return;
    const std::int64_t player = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
    if (std::exchange(player_, player) != player) {
        progress_.clear();
        newMissions_.clear();
        isInitialized_ = false;
    }
    std::map<std::int32_t, DailyMissionProgress> present;
    for (const auto& mission : Missions()) {
        const auto known = progress_.find(mission->Id);
        present[mission->Id] = known == progress_.end() ? Begin(*mission) : known->second;
        present[mission->Id].NumEventsAfter = MissionEvents::Of(*mission).achieved;
        if (isInitialized_ && known == progress_.end()) newMissions_.insert(mission->Id);
    }
    progress_ = std::move(present);
    std::erase_if(newMissions_, [this](std::int32_t mission) { return !progress_.contains(mission); });
    isInitialized_ = true;
    Tell();
}

std::vector<DailyMissionProgress> DailyMissionsCacheProgress::ConsumeProgression() {
    std::vector<DailyMissionProgress> moved;
    for (const auto& mission : Missions()) {
        const auto known = progress_.find(mission->Id);
        if (known == progress_.end()) continue;
        known->second.NumEventsAfter = MissionEvents::Of(*mission).achieved;
        known->second.Description = mission->Mission.Translated.Description;  // the language may be another one
        if (known->second.HasProgressed()) moved.push_back(known->second);
        known->second = Begin(*mission);
    }
    return moved;
}

void DailyMissionsCacheProgress::ConsumeNewMissions() {
    newMissions_.clear();
    Tell();
}

void DailyMissionsCacheProgress::Tell() const {
    const auto isWorthALook = [this](const auto& mission) {
        return mission->Status() == UserMission::MissionStatus::Completed || IsNew(*mission);
    };
    KestrowLib::Doors::Current().SetBadge("missions", int(std::ranges::count_if(Missions(), isWorthALook)));
    OnChanged.InvokeSafe();
}

std::optional<float> GetDailyMissionsExpirationTime() {
    const auto* const group = MissionsManager::Get().Missions().FindGroup(DecisionPointType::DAILY);
    if (!group || group->GetNextPeriodStartDate() == 0) return {};
    const std::int64_t end = group->GetNextPeriodStartDate() + DelayRequestTime;
    return float(std::max<std::int64_t>(0, end - TimeUtils::CurrentAdjustedServerTimeMillis())) / 1000;
}

}  // namespace TandrelRudivirod::Domain::DailyMissions

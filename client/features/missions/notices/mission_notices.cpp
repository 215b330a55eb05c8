#include "client/features/missions/notices/mission_notices.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/culture/composite_format.h"

namespace KestrowLib {
namespace {

using Quests::DecisionPointType;
using Quests::MissionResult;
using Quests::QuestStatus;

/// With several quests all of them count as one step.
int EventsOfRound(const MissionResult& result, int ofRound) {
    const bool isDone = result.Status == QuestStatus::Accepted;
    if (isDone || result.QuestResults.size() != 1) return isDone ? ofRound : 0;
    return result.QuestResults.front().StateResult.NumEvents;
}

std::optional<NotificationProgressBenefitData> FirstBenefit(const Quests::Mission& mission) {
    if (mission.Benefits.empty()) return {};
    const auto& benefit = mission.Benefits.front();
    const bool hasPicture = benefit.Item && benefit.Item->StoreGraphic;
    return NotificationProgressBenefitData{.BenefitDesc = benefit.GiveDesc(),
                                           .BenefitPath = hasPicture ? benefit.Item->StoreGraphic->Path : "",
                                           .BenefitAmount = benefit.Amount(),
                                           .BenefitValue = benefit.Value};
}

}  // namespace

void NotificationsMissionsProgressManager::Start() {
    IOC::ActiveContainer::Resolve<Kestrow::SDK::React::ISignalBus>()
        ->Subscribe<&NotificationsMissionsProgressManager::OnProgress>(this);
}

/// Of a tutorial it would say that all is done at every other step.
bool NotificationsMissionsProgressManager::IsShown(const Quests::UserMission& mission) {
    if (mission.Family != DecisionPointType::FILLMETERS) return !MissionsManager::IsOfTutorial(mission);
    const auto next = MissionsManager::Get().Missions().GetNextUserMissionOfTypeAndCategory(
        mission.Family, mission.Mission.Type(), mission.Mission.Category.Uid);
    return next && next->Id == mission.Id;
}

void NotificationsMissionsProgressManager::OnProgress(const MissionsProgressUpdateSignal& signal) {
    const Quests::UserMission& mission = *signal.UserMission;
    auto* const notices = IsShown(mission) ? NotificationProgressManager::Instance() : nullptr;
    if (!notices) return;
    const bool isFillMeter = mission.Family == DecisionPointType::FILLMETERS;
    const auto* const state = signal.StatusAfter.OnlyState();
    const int ofRound = state ? state->MaxEvents : 1;
    const int total = ofRound * std::max(1, mission.Mission.AmountOfQuestToComplete);
    // What was done after the last round, before the backend had counted it, is no progress any more.
    const auto eventsOf = [&](const MissionResult& result) {
        return std::min(ofRound * mission.AmountOfQuestCompleted + EventsOfRound(result, ofRound), total);
    };
    notices->AddNotification({.Template = engine::Application::Current().Assets().Load<const engine::SceneObject>(
                                  "templates/missions/notice"),
                              .Uid = mission.Mission.Uid,
                              .Title = mission.Mission.Translated.Description,
                              .LogoPath = engine::FormatText(engine::Culture::Invariant(),
                                                             isFillMeter ? REMOTE_URL_FILLMETERS : REMOTE_URL_MISSIONS,
                                                             {mission.Mission.GraphicResources.Path}),
                              .TotalElements = total,
                              .ProgressBefore = eventsOf(signal.StatusBefore),
                              .ProgressAfter = eventsOf(signal.StatusAfter),
                              .Benefit = FirstBenefit(mission.Mission)});
}

void MissionNotificationProgressWidget::Describe(engine::ClassBuilder<MissionNotificationProgressWidget>& type) {
    type.Base<NotificationProgressWidget>();
}

void MissionNotificationProgressWidget::OnStart() {
    NotificationProgressWidget::OnStart();
    OnTouched += Callback::Of<&MissionNotificationProgressWidget::OnNotificationTouched>(this);
}

void MissionNotificationProgressWidget::OnNotificationTouched(Button&) {
    if (auto* const scene = CurrentScene::Get()) scene->ShowMissions();
}

}  // namespace KestrowLib

#include "client/features/missions/progress/mission_progression.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/servers/settings/server/tutorial_server_settings.h"
#include "client/servers/settings/user_settings_manager.h"

namespace KestrowLib::Quests {

void UserMissionQuestProgression::Describe(ClassBuilder<UserMissionQuestProgression>& type) {
    type.Field("userQuestsProgression", &UserMissionQuestProgression::UserQuestsProgression)
        .Field("decisionPoint", &UserMissionQuestProgression::Family)
        .Field("category", &UserMissionQuestProgression::Category)
        .Field("rounds", &UserMissionQuestProgression::Rounds);
}

void UserMissionQuestProgression::UpdateQuests(const std::vector<Quest>& quests) {
    LastEvaluationResult = {};
    if (quests.empty()) return;  // an answer may leave out what the mission is about
    std::vector<QuestProgression> updated;
    for (const Quest& quest : quests) {
        const auto isSame = [&](const QuestProgression& known) { return known.Quest.Uid == quest.Uid; };
        const auto known = std::ranges::find_if(UserQuestsProgression, isSame);
        updated.push_back(known == UserQuestsProgression.end() ? QuestProgression() : *known);
        updated.back().Quest.Uid = quest.Uid;
        updated.back().UpdateQuest(quest);
    }
    UserQuestsProgression = std::move(updated);
}

bool UserMissionQuestProgression::KnowsQuests() const {
    return std::ranges::all_of(UserQuestsProgression, [](const auto& known) { return known.Quest.Root != nullptr; });
}

bool UserMissionQuestProgression::AddAtoms(const std::vector<QAtom>& atoms) {
    bool isAnyTaken = false;
    for (QuestProgression& quest : UserQuestsProgression) isAnyTaken |= quest.AddAtoms(atoms);
    return isAnyTaken;
}

MissionResult UserMissionQuestProgression::EvalQuests(bool forceEval) {
    MissionResult result{.Status = QuestStatus::Accepted, .QuestResults = {}};
    for (QuestProgression& quest : UserQuestsProgression) {
        result.QuestResults.push_back(quest.Eval(forceEval));
        if (result.QuestResults.back().Status != QuestStatus::Accepted)
            result.Status = result.QuestResults.back().Status;
    }
    return LastEvaluationResult = result;
}

void UserMissionQuestProgression::BeginAfter(std::int32_t rounds) {
    if (rounds <= Rounds) return;
    const std::int32_t before = std::exchange(Rounds, rounds);
    for (std::int32_t i = std::max(before, 0); before >= 0 && i < rounds; ++i)
        for (QuestProgression& quest : UserQuestsProgression) quest.StartNextRound();
    LastEvaluationResult = {};
}

void UserMissionQuestProgression::Reset() {
    for (QuestProgression& quest : UserQuestsProgression) quest.Reset();
    LastEvaluationResult = {};
}

// All of them

void UserMissionsProgressionSettings::Describe(ClassBuilder<UserMissionsProgressionSettings>& type) {
    type.With(NameAttribute("missions"))
        .With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .With(KestrowLib::SettingAttribute(true, "missions"))
        .Field("userMissionsProgression", &UserMissionsProgressionSettings::userMissionsProgression_);
}

void UserMissionsProgressionSettings::Deserialize(const engine::Table& hash) {
    SettingsGroup::Deserialize(hash);
    stored_ = Serialize();
}

UserMissionQuestProgression* UserMissionsProgressionSettings::Find(std::int32_t userMission) {
    if (!Instance()) return nullptr;
    const auto found = Instance()->userMissionsProgression_.find(std::to_string(userMission));
    return found == Instance()->userMissionsProgression_.end() ? nullptr : &found->second;
}

void UserMissionsProgressionSettings::AddUserMissionProgressionIfNeeded(const UserMission& mission,
                                                                        DecisionPointType type) {
    if (!Instance()) return;
    const auto [known, isNew] = Instance()->userMissionsProgression_.try_emplace(std::to_string(mission.Id));
    if (isNew) {
        known->second.Family = type;
        known->second.Category = mission.Mission.Category;
    }
    known->second.UpdateQuests(mission.Mission.ParallelQuests);
}

void UserMissionsProgressionSettings::RemoveOldProgressionData(const std::vector<UserMission>& missions,
                                                               DecisionPointType type) {
    if (!Instance()) return;
    std::erase_if(Instance()->userMissionsProgression_, [&](const auto& known) {
        const auto isKnown = [&](const UserMission& mission) { return std::to_string(mission.Id) == known.first; };
        return known.second.Family == type && std::ranges::none_of(missions, isKnown);
    });
}

void UserMissionsProgressionSettings::ResetTutorial() {
    if (!Instance()) return;
    const auto& tutorial = KestrowLib::Settings::TutorialServerSettings::Current();
    for (auto& [id, progression] : Instance()->userMissionsProgression_)
        if (progression.Family == DecisionPointType::TUTORIAL && tutorial.IsOfTutorial(progression.Category.Uid))
            progression.Reset();
}

void UserMissionsProgressionSettings::MissionsProgressionSettingsUpdated() {
    UserMissionsProgressionSettings* const settings = Instance();
    if (!settings || std::exchange(settings->stored_, settings->Serialize()) == settings->stored_) return;
    settings->NotifyPropertyChanged("userMissionsProgression");
    settings->StoreAtOnce(engine::FileSafety::Crash);  // each tap of a led match comes here
}

void UserMissionsProgressionSettings::SyncSettings() {
    if (IOC::ActiveContainer::HasContainers())
        IOC::ActiveContainer::Resolve<IUserSettingsManager>()->SyncSettings(SyncSettingsState::SaveOnly);
}

}  // namespace KestrowLib::Quests

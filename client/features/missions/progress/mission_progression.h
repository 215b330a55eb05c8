#pragma once

#include <map>

#include "client/features/missions/progress/mission.h"
#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Quests {

/// How far the player is with one mission.
struct UserMissionQuestProgression : Record<UserMissionQuestProgression> {
    std::vector<QuestProgression> UserQuestsProgression;  ///< one for each quest of the mission
    DecisionPointType Family = DecisionPointType::DEFAULT;
    MissionCategory Category;
    MissionResult LastEvaluationResult;
    std::int32_t Rounds = -1;  ///< that the backend had counted when the present one began; -1 before its first answer

    /// The mission has these quests now. What is known of those that it had already stays.
    void UpdateQuests(const std::vector<Quest>& quests);
    /// The backend has told what each quest expects. Until then nothing counts.
    bool KnowsQuests() const;
    /// False when none of them matters to any quest.
    bool AddAtoms(const std::vector<QAtom>& atoms);
    /// Done when every quest is.
    MissionResult EvalQuests(bool forceEval);
    /// The backend has counted so many: what they took counts for none of those that follow.
    void BeginAfter(std::int32_t rounds);
    void Reset();

    static void Describe(ClassBuilder<UserMissionQuestProgression>& type);
};

struct UserMissionsProgressionSettingsChangedEvent : BaseSettingsChangedEvent<class UserMissionsProgressionSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// How far the player is with all missions, on this device and at the backend.
class UserMissionsProgressionSettings
    : public SettingsGroup<UserMissionsProgressionSettings, UserMissionsProgressionSettingsChangedEvent> {
public:
    /// Valid until missions come or go; none for a mission that the player doesn't have.
    static UserMissionQuestProgression* Find(std::int32_t userMission);
    /// Begins one for a new mission, and tells the others what their quests expect.
    static void AddUserMissionProgressionIfNeeded(const UserMission& mission, DecisionPointType type);
    /// Forgets those of this family that aren't among the missions.
    static void RemoveOldProgressionData(const std::vector<UserMission>& missions, DecisionPointType type);
    /// Players are led from the beginning again.
    static void ResetTutorial();

    /// Somebody may have changed them: then they are stored on this device at once.
    static void MissionsProgressionSettingsUpdated();
    /// ... and sent to the backend.
    static void SyncSettings();

    void Deserialize(const engine::Table& hash) override;
    static void Describe(ClassBuilder<UserMissionsProgressionSettings>& type);

private:
    std::map<std::string, UserMissionQuestProgression> userMissionsProgression_;  ///< by the ids of the missions
    engine::Table stored_;
};

}  // namespace KestrowLib::Quests

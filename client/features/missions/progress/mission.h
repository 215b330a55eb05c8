#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "client/features/goods/records/item.h"
#include "client/features/missions/quests/quest_progression.h"

// What the backend sets players to do, and how far one of them has come with it.

namespace KestrowLib::Quests {

/// A family of missions, with rules of its own.
struct DecisionPoint : BackendRecord<DecisionPoint> {
    enum class DecisionPointType : std::int32_t { NONE, DEFAULT, FILLMETERS, DAILY, TUTORIAL };

    std::string Uid;
    std::int32_t MaxActiveNormalMissions = 0, PeriodBetweenActivationsMins = 0;
    std::int32_t AmountOfActivationsPerPeriod = 0, AmountOfDiscardsPerPeriod = 0;

    /// By its uid, in any case; DEFAULT for another name.
    DecisionPointType Type() const;
    static std::string NameOf(DecisionPointType type);

    static void Describe(ClassBuilder<DecisionPoint>& type);
};
using DecisionPointType = DecisionPoint::DecisionPointType;
std::vector<engine::EnumValue> EnumNames(DecisionPointType*);

/// What missions have in common: those that belong to the tutorial, those with the same picture.
struct MissionCategory : BackendRecord<MissionCategory> {
    std::int32_t Id = 0;
    std::string Uid;

    static void Describe(ClassBuilder<MissionCategory>& type);
};

/// Texts in the player's language.
struct MissionTranslated : BackendRecord<MissionTranslated> {
    std::string Title, Description, Cta;

    static void Describe(ClassBuilder<MissionTranslated>& type);
};

struct Mission : BackendRecord<Mission> {
    enum class MissionType : std::int32_t { Unknown = -1, Normal = 1, Event };

    std::int32_t Id = -1;
    std::string Uid, TypeName;
    std::int64_t StartDate = 0, EndDate = 0;
    std::int32_t MaxDurationMins = 0, MaxRepetitions = 0;
    bool Cancelable = false;
    bool ExpireOnActivation = false;           ///< nobody wants to see it once it has expired
    std::int32_t AmountOfQuestToComplete = 0;  ///< rounds of its quests
    Kestrow::SDK::ApiRest::Common::Models::GraphicResource GraphicResources;  ///< the base of its pictures
    MissionCategory Category;
    std::vector<Quest> ParallelQuests;  ///< all of them make a round
    std::vector<Kestrow::SDK::ApiRest::Common::Models::Benefit> Benefits;
    MissionTranslated Translated;
    std::int64_t Timestamp = 0;  ///< its version

    MissionType Type() const;
    /// Takes what a newer version says.
    void UpdateMission(const Mission& other);

    static void Describe(ClassBuilder<Mission>& type);
};

struct MissionResult {
    QuestStatus Status = QuestStatus::InProgress;
    std::vector<QuestResult> QuestResults;  ///< in the order of the mission's quests

    /// Of the only quest; none when there are several.
    const QStateResult* OnlyState() const { return QuestResults.size() == 1 ? &QuestResults[0].StateResult : nullptr; }
};

struct UserMissionQuestProgression;

/// A mission that the player has.
struct UserMission : BackendRecord<UserMission> {
    enum class MissionStatus { Unknown, Active, Completed, Collected, Expired };

    std::int32_t Id = -1;
    std::int32_t Position = -1;  ///< among those of its family
    std::string StatusName;
    std::int64_t Created = 0, Updated = 0;  ///< on the server's clock
    bool Expired = false;
    std::int64_t ExpirationDate = 0;  ///< on the server's clock; 0 or less: never
    std::int32_t AmountOfQuestCompleted = 0;
    Quests::Mission Mission;
    bool Shown = false;
    DecisionPointType Family = DecisionPointType::DEFAULT;

    MissionStatus Status() const;
    bool IsMissionExpired() const;

    void UpdateStatus(const std::string& status);
    void UpdateAmountOfQuestCompleted(std::int32_t amount);
    /// What a later answer says of it.
    void UpdateUserMission(const UserMission& other);

    // How far it is, which outlives the program.

    /// False when none of them matters to it now.
    bool AddAtoms(const std::vector<QAtom>& atoms);
    MissionResult LastEvaluationResult() const;
    MissionResult EvalQuests(bool forceEval);
    /// Events of one round.
    std::int32_t GetMaxEvents() const;
    std::int32_t GetNumEventsAchieved() const;
    /// The backend has counted so many rounds of it.
    void BeginAfter(std::int32_t rounds);

    static void Describe(ClassBuilder<UserMission>& type);

private:
    UserMissionQuestProgression* Progression() const;
};
using UserMissionPtr = std::shared_ptr<UserMission>;

}  // namespace KestrowLib::Quests

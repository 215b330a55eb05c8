#include "client/features/missions/progress/mission.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/features/missions/progress/mission_progression.h"

namespace KestrowLib::Quests {

// Families

std::vector<engine::EnumValue> EnumNames(DecisionPointType*) {
    return {{"NONE", 0}, {"DEFAULT", 1}, {"FILLMETERS", 2}, {"DAILY", 3}, {"TUTORIAL", 4}};
}

void DecisionPoint::Describe(ClassBuilder<DecisionPoint>& type) {
    BackendKeys(type)
        .Field("uid", &DecisionPoint::Uid)
        .Field("maxActiveNormalMissions", &DecisionPoint::MaxActiveNormalMissions)
        .Field("periodBetweenActivationsMins", &DecisionPoint::PeriodBetweenActivationsMins)
        .Field("amountOfActivationsPerPeriod", &DecisionPoint::AmountOfActivationsPerPeriod)
        .Field("amountOfDiscardsPerPeriod", &DecisionPoint::AmountOfDiscardsPerPeriod);
}

DecisionPointType DecisionPoint::Type() const {
    using Kestrow::SDK::Extensions::EnumExtensions::TryParse;
    const auto number = TryParse(Uid, engine::TypeOf<DecisionPointType>(), true);
    return number ? DecisionPointType(*number) : DecisionPointType::DEFAULT;
}

std::string DecisionPoint::NameOf(DecisionPointType type) {
    return Kestrow::SDK::Extensions::EnumExtensions::ToString(engine::TypeOf<DecisionPointType>(), std::int64_t(type));
}

// Missions

void MissionCategory::Describe(ClassBuilder<MissionCategory>& type) {
    BackendKeys(type).Field("id", &MissionCategory::Id).Field("uid", &MissionCategory::Uid);
}

void MissionTranslated::Describe(ClassBuilder<MissionTranslated>& type) {
    BackendKeys(type)
        .Field("shortDescription", &MissionTranslated::Title)
        .Field("description", &MissionTranslated::Description)
        .Field("cta", &MissionTranslated::Cta);
}

void Mission::Describe(ClassBuilder<Mission>& type) {
    BackendKeys(type)
        .Field("id", &Mission::Id)
        .Field("uid", &Mission::Uid)
        .Field("type", &Mission::TypeName)
        .Field("startDate", &Mission::StartDate)
        .Field("endDate", &Mission::EndDate)
        .Field("maxDurationMins", &Mission::MaxDurationMins)
        .Field("maxRepetitions", &Mission::MaxRepetitions)
        .Field("cancelable", &Mission::Cancelable)
        .Field("expireOnActivation", &Mission::ExpireOnActivation)
        .Field("amountOfQuestToComplete", &Mission::AmountOfQuestToComplete)
        .Field("graphicResources", &Mission::GraphicResources)
        .Field("category", &Mission::Category)
        .Field("parallelQuests", &Mission::ParallelQuests)
        .Field("benefits", &Mission::Benefits)
        .Field("translated", &Mission::Translated)
        .Field("timestamp", &Mission::Timestamp);
}

Mission::MissionType Mission::Type() const {
    return TypeName == "NORMAL" ? MissionType::Normal : TypeName == "EVENT" ? MissionType::Event : MissionType::Unknown;
}

/// What it is stays, whatever a later version says.
void Mission::UpdateMission(const Mission& other) {
    if (Timestamp >= other.Timestamp) return;
    Mission updated = other;
    updated.Id = Id;
    updated.TypeName = TypeName;
    updated.Category = Category;
    updated.AmountOfQuestToComplete = AmountOfQuestToComplete;
    *this = std::move(updated);
}

// The player's

void UserMission::Describe(ClassBuilder<UserMission>& type) {
    BackendKeys(type)
        .Field("id", &UserMission::Id)
        .Field("position", &UserMission::Position)
        .Field("status", &UserMission::StatusName)
        .Field("created", &UserMission::Created)
        .Field("updated", &UserMission::Updated)
        .Field("expired", &UserMission::Expired)
        .Field("expirationDate", &UserMission::ExpirationDate)
        .Field("amountOfQuestCompleted", &UserMission::AmountOfQuestCompleted)
        .Field("mission", &UserMission::Mission)
        .Field("shown", &UserMission::Shown)
        .Field("decisionPoint", &UserMission::Family);
}

UserMission::MissionStatus UserMission::Status() const {
    static constexpr std::pair<std::string_view, MissionStatus> Names[] = {{"ACTIVE", MissionStatus::Active},
                                                                           {"COMPLETED", MissionStatus::Completed},
                                                                           {"COLLECTED", MissionStatus::Collected},
                                                                           {"EXPIRED", MissionStatus::Expired}};
    for (const auto& [name, status] : Names)
        if (StatusName == name) return status;
    return MissionStatus::Unknown;
}

bool UserMission::IsMissionExpired() const {
    if (Expired || Status() == MissionStatus::Expired) return true;
    return ExpirationDate > 0 && TimeUtils::CurrentAdjustedServerTimeMillis() >= ExpirationDate;
}

void UserMission::UpdateStatus(const std::string& status) {
    if (!status.empty()) StatusName = status;
}

void UserMission::UpdateAmountOfQuestCompleted(std::int32_t amount) {
    if (amount != -1) AmountOfQuestCompleted = amount;
}

void UserMission::UpdateUserMission(const UserMission& other) {
    StatusName = other.StatusName;
    if (Updated < other.Updated) {
        AmountOfQuestCompleted = other.AmountOfQuestCompleted;
        Created = other.Created;
        Updated = other.Updated;
        Expired = other.Expired;
        ExpirationDate = other.ExpirationDate;
    }
    Mission.UpdateMission(other.Mission);
}

// How far it is

UserMissionQuestProgression* UserMission::Progression() const { return UserMissionsProgressionSettings::Find(Id); }

bool UserMission::AddAtoms(const std::vector<QAtom>& atoms) {
    if (Status() != MissionStatus::Active || IsMissionExpired()) return false;
    if (UserMissionQuestProgression* const progression = Progression()) return progression->AddAtoms(atoms);
    KWLog::E(CommonLogCategories::Missions)("KeyNotFoundException in AddAtoms with Id [{0}].", Id);
    return false;
}

MissionResult UserMission::LastEvaluationResult() const {
    const auto* const progression = Progression();
    return progression ? progression->LastEvaluationResult : MissionResult();
}

MissionResult UserMission::EvalQuests(bool forceEval) {
    auto* const progression = Progression();
    return progression ? progression->EvalQuests(forceEval) : MissionResult();
}

std::int32_t UserMission::GetMaxEvents() const {
    const MissionResult result = LastEvaluationResult();
    const QStateResult* const state = result.OnlyState();
    return state ? state->MaxEvents : 1;
}

std::int32_t UserMission::GetNumEventsAchieved() const {
    if (Status() == MissionStatus::Completed) return GetMaxEvents();
    const MissionResult result = LastEvaluationResult();
    const QStateResult* const state = result.OnlyState();
    return state ? state->NumEvents : 0;
}

void UserMission::BeginAfter(std::int32_t rounds) {
    UpdateAmountOfQuestCompleted(std::max(rounds, AmountOfQuestCompleted));
    if (auto* const progression = Progression()) progression->BeginAfter(rounds);
}

}  // namespace KestrowLib::Quests

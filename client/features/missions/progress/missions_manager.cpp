#include "client/features/missions/progress/missions_manager.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/util/json/json_extensions.h"
#include "client/base/util/text/string_utils.h"
#include "client/features/game_client/game_client.h"
#include "client/features/missions/progress/mission_progression.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/tutorial_server_settings.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using engine::Table;
using Quests::DecisionPointType;
using Quests::MissionResult;
using Quests::QAtom;
using Quests::QuestStatus;
using Quests::UserMission;
using Status = UserMission::MissionStatus;

/// In order of TypeAtom.
constexpr const char* OwnAtoms[] = {"facebookconnect", "invitefriends", "watchad", "watchad_fillmeter"};

constexpr CommonLogCategories Log = CommonLogCategories::Missions;

/// From the line to the game server until the player's settings are known.
constexpr double ExpectedSeconds = 10;

bool IsMissionSystemOn() {
    if (ProjectSettings::HasGameMissionSystem()) return true;
    KWLog::W(Log)("Mission system is not activated in this game projectSettings.");
    return false;
}

Table ClientData() {
    const GameClient* const client = GameClient::Get();
    return client ? client->GetMissionsClientData() : Table();
}

template <class TSignal>
void Publish(const TSignal& signal) {
    IOC::ActiveContainer::Resolve<Kestrow::SDK::React::ISignalBus>()->Publish(signal);
}

void LogFailure(const char* format, const std::exception& error) {
    KWLog::E(CommonLogCategories::HTTP)(format, error.what());
}

/// For a line of the log, which asks only if it is written.
auto JsonOf(const Table& data) {
    return [&data] { return Kestrow::SDK::Extensions::JSONExtensions::ToJSONString(data).value_or("?"); };
}
auto JsonOf(const Kestrow::SDK::Serialization::Hashable& record) {
    return [&record] { return JsonOf(record.ToHash(true))(); };
}

/// Whoever has earned the reward of an expired mission can still take it.
bool IsWorthShowing(const UserMission& mission) {
    const bool isExpired = mission.Expired || mission.Status() == Status::Expired;
    return !mission.Mission.ExpireOnActivation || !isExpired || mission.Status() == Status::Completed;
}

/// A tutorial also leads back to earlier steps; of other missions only what brings the player further is worth a word.
bool HasMissionChanged(const MissionResult& before, const MissionResult& after, bool isOfTutorial) {
    if (before.Status != after.Status) return true;
    const auto* const state = after.OnlyState();
    const Quests::QStateResult former =
        before.QuestResults.empty() ? Quests::QStateResult() : before.QuestResults.front().StateResult;
    if (!state) return false;
    if (state->NumEvents > former.NumEvents) return true;
    return isOfTutorial && !former.LastState.empty() && state->LastState != former.LastState;
}

std::string FirstQuest(const MissionResult& result) {
    return result.QuestResults.empty() ? std::string() : result.QuestResults.front().QuestUid;
}

/// The atoms of each quest, for the backend to check.
Table ProofOf(const UserMission& mission) {
    Table proof;
    const auto* const progression = Quests::UserMissionsProgressionSettings::Find(mission.Id);
    if (!progression) return proof;
    for (const auto& quest : progression->UserQuestsProgression) {
        engine::ValueList atoms;
        for (const QAtom& atom : quest.Progression) atoms.push_back(atom.ToHash(true));
        proof.Set(quest.Quest.Uid, atoms);
    }
    return proof;
}

}  // namespace

MissionsManager& MissionsManager::Get() { return engine::Application::Current().Get<MissionsManager>(); }

void MissionsManager::Forget() {
    ++player_;
    reported_.clear();
    expected_.clear();
    missions_.Clear();
    for (auto& [type, list] : lists_) list.UpdateMissions({}, 0);
}

// From the backend

void MissionsManager::ExpectMissions(DecisionPointType type) {
    if (!IsMissionSystemOn()) return;
    expected_.erase(type);
    const engine::Task<Table> answer = AskForMissions(type);
    answer.Error();  // after a failure they are asked for again
    expected_.insert({type, {answer, changes_, engine::RealSeconds() + ExpectedSeconds}});
}

/// What was expected counts once, and only if the player has changed nothing since. Not every new line to the servers
/// is followed by a request: what was asked then is old news minutes later.
engine::Task<Table> MissionsManager::AskForMissions(DecisionPointType type) {
    const auto expected = expected_.extract(type);
    if (expected && expected.mapped().changes == changes_ && engine::RealSeconds() < expected.mapped().until) {
        const engine::Task<Table>& answer = expected.mapped().answer;
        if (!answer.IsDone() || answer.Status() == engine::TaskStatus::Succeeded) return answer;
    }
    return Backend::PostJson<Table>("/missions/decisionPoint/" + Quests::DecisionPoint::NameOf(type), ClientData());
}

engine::Task<bool> MissionsManager::RequestMissions(DecisionPointType type) {
    if (!IsMissionSystemOn()) co_return false;
    if (type == DecisionPointType::TUTORIAL) Quests::UserMissionsProgressionSettings::ResetTutorial();
    try {
        int changes = changes_;
        Table answer = co_await AskForMissions(type);
        while (std::exchange(changes, changes_) != changes_)  // it may not know yet what was done meanwhile
            answer = co_await AskForMissions(type);
        TakeMissions(answer);
        co_return true;
    } catch (const engine::OperationCanceledException&) {  // somebody else plays by now
        co_return false;
    } catch (const std::exception& error) {
        LogFailure("Error receiving missions: {0}", error);
    }
    co_return false;
}

void MissionsManager::TakeMissions(const Table& answer) {
    const auto rules = FromJson<Quests::DecisionPoint>(answer["decisionPoint"].IsTable() ? answer["decisionPoint"]
                                                                                         : engine::Value(Table()));
    std::vector<UserMission> missions;
    if (const auto* const list = answer["userMissions"].If<engine::ValueList>())
        missions = FromJson<std::vector<UserMission>>(*list);
    std::erase_if(missions, [](const UserMission& mission) { return !IsWorthShowing(mission); });
    const DecisionPointType type = rules.Type();
    missions_.GroupOf(type).UpdateUserMissions(std::move(missions), rules, answer["currentPeriodStartDate"].ToInt64(),
                                               std::int32_t(answer["canceledMissions"].ToInt64()));
    EvalMissions(true, type);
    UpdateMissions(type);
    Quests::UserMissionsProgressionSettings::SyncSettings();
}

void MissionsManager::CompleteProgressions() {
    using Progressions = Quests::UserMissionsProgressionSettings;
    std::set<DecisionPointType> outdated;
    for (const UserMissionPtr& mission : missions_.GetListUserMissions(DecisionPointType::NONE)) {
        const auto* const progression = Progressions::Find(mission->Id);
        const bool counts = progression && progression->KnowsQuests();
        if (counts || mission->Mission.ParallelQuests.empty()) continue;
        Progressions::AddUserMissionProgressionIfNeeded(*mission, mission->Family);
        outdated.insert(mission->Family);
    }
    if (outdated.contains(DecisionPointType::TUTORIAL)) Progressions::ResetTutorial();
    for (const DecisionPointType type : outdated) {
        EvalMissions(true, type);
        UpdateMissions(type);
    }
}

void MissionsManager::UpdateMissions(DecisionPointType type) {
    Quests::UserMissionsProgressionSettings::MissionsProgressionSettingsUpdated();
    if (const auto* const group = missions_.FindGroup(type))
        lists_[type].UpdateMissions(group->UserMissions, group->GetNumEmptyMissions());
    Publish(MissionsUpdatedSignal{.DecisionPointType = type});
}

engine::Task<bool> MissionsManager::CollectMissionRewards(UserMissionPtr mission) {
    if (!mission || !IsMissionSystemOn()) co_return false;
    try {
        const std::string path = "/missions/collect/" + std::to_string(mission->Id) + "/";
        const auto answer = co_await Backend::Post<UserMission>(path);
        KWLog::L(Log)("CollectMission --> Result: {0}", JsonOf(answer));
        ++changes_;
        auto& group = missions_.GroupOf(mission->Family);
        if (group.Contains(mission->Id)) group.AddOrUpdateMission(answer);  // a second tap has been answered already
        UpdateMissions(mission->Family);
        Quests::UserMissionsProgressionSettings::SyncSettings();
        OnUserMissionsUpdated.InvokeSafe(mission->Family);
        Publish(CollectedMissionSignal{.DecisionPointType = mission->Family});
        co_return true;
    } catch (const engine::OperationCanceledException&) {  // somebody else plays by now
        co_return false;
    } catch (const std::exception& error) {
        LogFailure("Error collecting mission rewards: {0}", error);
    }
    ++changes_;  // it may have been done
    OnUserMissionsOutdated.InvokeSafe(mission->Family);
    co_return false;
}

engine::Task<bool> MissionsManager::CancelMission(UserMissionPtr mission) {
    if (!mission || !IsMissionSystemOn()) co_return false;
    try {
        const std::string path = "/missions/cancel/" + std::to_string(mission->Id) + "/";
        const Table data = ClientData();
        const Table answer = co_await Backend::PostJson<Table>(path, data);
        ++changes_;
        TakeMissions(answer);
        co_return true;
    } catch (const engine::OperationCanceledException&) {  // somebody else plays by now
        co_return false;
    } catch (const std::exception& error) {
        LogFailure("Error cancelling mission rewards: {0}", error);
    }
    ++changes_;  // it may have been done
    OnUserMissionsOutdated.InvokeSafe(mission->Family);
    co_return false;
}

engine::Task<std::optional<bool>> MissionsManager::HasGone(UserMissionPtr mission) {
    const bool isKnown = co_await RequestMissions(mission->Family);
    if (!isKnown) co_return std::nullopt;
    co_return !missions_.GroupOf(mission->Family).Contains(mission->Id);
}

void MissionsManager::ExpectOtherTexts() {
    ++changes_;
    for (const UserMissionPtr& mission : missions_.GetListUserMissions(DecisionPointType::NONE))
        mission->Mission.Timestamp = 0;
}

// What the player does

void MissionsManager::OnAtomsReceived(const engine::ValueList& atoms) { ProcessNewAtoms(QAtom::CreateMultiple(atoms)); }

void MissionsManager::CreateNewAtoms(TypeAtom type, int amount) {
    const bool isKnown = std::size_t(type) < std::size(OwnAtoms);
    if (amount > 0 && isKnown)
        ProcessNewAtoms(
            std::vector(std::size_t(amount), QAtom::Create(StringUtils::NewGuid(), OwnAtoms[std::size_t(type)])));
}

void MissionsManager::CreateNewAtom(const std::string& uid) {
    ProcessNewAtoms({QAtom::Create(StringUtils::NewGuid(), uid)});
}

void MissionsManager::ProcessNewAtoms(const std::vector<QAtom>& atoms) {
    if (atoms.empty() || !IsMissionSystemOn()) return;
    KWLog::L(Log)("NEW ATOMS RECEIVED:");
    for (const QAtom& atom : atoms) KWLog::L(Log)("ATOM: {0}", JsonOf(atom));
    std::vector<UserMissionPtr> concerned = missions_.GetListUserMissions(DecisionPointType::NONE);
    std::erase_if(concerned, [&](const UserMissionPtr& mission) { return !mission->AddAtoms(atoms); });
    EvalMissions(false, DecisionPointType::NONE);
    if (concerned.empty()) return;
    for (const UserMissionPtr& mission : concerned) lists_[mission->Family].UpdateMission(mission->Id);
    Quests::UserMissionsProgressionSettings::MissionsProgressionSettingsUpdated();
}

void MissionsManager::UnmuteNotifications(bool eval) {
    MissionNotificationsMuted = false;
    if (eval) EvalMissions(false, DecisionPointType::NONE);
}

void MissionsManager::EvalMissions(bool forceEval, DecisionPointType type) {
    if (MissionNotificationsMuted) return;
    bool isAnyChanged = false;
    for (const UserMissionPtr& mission : missions_.GetListUserMissions(type)) {
        if (mission->Status() == Status::Collected) continue;
        const MissionResult before = mission->LastEvaluationResult(), after = mission->EvalQuests(forceEval);
        KWLog::L(Log)("Eval Mission {0}, Results: {1}", mission->Mission.Uid, after.Status);
        const bool isOver = before.Status != after.Status && after.Status != QuestStatus::InProgress;
        if (mission->Status() == Status::Active && isOver) UpdateMissionStatus(mission, after.Status);
        const bool hasChanged = HasMissionChanged(before, after, IsOfTutorial(*mission));
        if (hasChanged && !forceEval) OnChanged(mission, before, after);
        isAnyChanged = isAnyChanged || hasChanged || FirstQuest(before) != FirstQuest(after);
    }
    if (isAnyChanged) OnUserMissionsUpdated.InvokeSafe(type);
}

void MissionsManager::OnChanged(const UserMissionPtr& mission, const MissionResult& before,
                                const MissionResult& after) {
    Publish(MissionsProgressUpdateSignal{
        .DecisionPoint = mission->Family, .UserMission = mission, .StatusBefore = before, .StatusAfter = after});
    if (IsOfTutorial(*mission)) OnTutorialUpdated.InvokeSafe(*mission, after);
}

bool MissionsManager::IsOfTutorial(const UserMission& mission) {
    return Settings::TutorialServerSettings::Current().IsOfTutorial(mission.Mission.Category.Uid);
}

// What is finished

std::string MissionsManager::GetExpectedStatus(const UserMission& mission) {
    if (mission.AmountOfQuestCompleted < mission.Mission.AmountOfQuestToComplete - 1) return "ACTIVE";
    return IsOfTutorial(mission) ? "COLLECTED" : "COMPLETED";
}

/// Tries again as long as the same player is here, and has the mission. Another round may be over by the time when the
/// backend answers, and the missions' next answer may tell that it knows already.
engine::Task<> MissionsManager::UpdateMissionStatus(UserMissionPtr mission, QuestStatus status) {
    if (!reported_.insert(mission->Id).second) co_return;
    const int player = player_;
    const auto isDue = [&] {
        return missions_.GroupOf(mission->Family).Contains(mission->Id) && mission->Status() == Status::Active &&
               mission->LastEvaluationResult().Status == status;
    };
    for (std::size_t failures = 0; isDue();) {
        const std::int32_t rounds = mission->AmountOfQuestCompleted;
        const bool hasArrived = co_await Report(mission, status);
        if (player != player_) co_return;
        if (!isDue() || (hasArrived && status == QuestStatus::Rejected)) break;
        if (mission->AmountOfQuestCompleted > rounds) continue;
        const auto isHurried = [this, hurries = hurries_] { return hurries != hurries_; };
        co_await engine::UntilOrAfter(Retries[std::min(failures++, std::size(Retries) - 1)], isHurried);
        if (player != player_) co_return;
    }
    reported_.erase(mission->Id);
}

engine::Task<bool> MissionsManager::Report(UserMissionPtr mission, QuestStatus status) {
    const bool isAccepted = status == QuestStatus::Accepted;
    Table answer;
    try {
        const std::string path = "/missions/status/" + std::to_string(mission->Id) + "/" +
                                 (isAccepted ? GetExpectedStatus(*mission) : "FAILED");
        const Table proof = ProofOf(*mission);
        KWLog::L(Log)("UpdateMissionStatus --> Progression-json: {0}", JsonOf(proof));
        answer = co_await Backend::PostJson<Table>(path, proof);
    } catch (const engine::OperationCanceledException&) {
        throw;  // somebody else plays by now
    } catch (const std::exception& error) {
        LogFailure("Error updating mission status: {0}", error);
        co_return false;
    }
    KWLog::L(Log)("UpdateMissionStatus --> Result: {0}", JsonOf(answer));
    ++changes_;
    const auto* const amount = answer.Find("amountOfQuestCompleted");
    const std::int32_t completed = amount ? std::int32_t(amount->ToInt64()) : -1;
    if (isAccepted) mission->BeginAfter(completed);
    if (const auto* const newStatus = answer["status"].If<std::string>()) mission->UpdateStatus(*newStatus);
    EvalMissions(true, mission->Family);
    UpdateMissions(mission->Family);
    if (isAccepted && completed == mission->Mission.AmountOfQuestToComplete) OnUserMissionCompleted.InvokeSafe(mission);
    co_return true;
}

// Questions

bool MissionsManager::HasAnyMissionCompleted(DecisionPointType type) const {
    const auto missions = missions_.GetListUserMissions(type);
    return std::ranges::any_of(missions, [](const auto& mission) { return mission->Status() == Status::Completed; });
}

std::optional<float> MissionsManager::GetRemainingTimeForNextPeriodInSeconds(DecisionPointType type) const {
    const auto* const group = missions_.FindGroup(type);
    if (!group) return {};
    const std::int64_t left = group->GetNextPeriodStartDate() - TimeUtils::CurrentAdjustedServerTimeMillis();
    return float(std::max<std::int64_t>(left, 0)) / 1000;
}

}  // namespace KestrowLib

#include "client/features/tutorial/tutorial_manager.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/features/missions/progress/mission_progression.h"
#include "client/features/online/analytics/tutorial_events.h"
#include "client/match/model/service/game_service_signals.h"
#include "client/shell/travel/traveler.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Application {
namespace {

using Domain::Signals::AtomTypes;
using Kestrow::SDK::Tutorial::TutorialStep;
using KestrowLib::MissionsManager;
using KestrowLib::Quests::DecisionPointType;
using KestrowLib::Settings::TutorialServerSettings;

constexpr const char* FirstMatch = "Tutorial Rookie";
/// As quests name them; in order of AtomTypes.
constexpr const char* Atoms[] = {"enterlobby",         "selectmode",   "previousstepfinished", "selectroom",
                                 "selectpet",          "selectplay",   "startmatch",           "tapdice",
                                 "showselectablepawn", "selectpawn",   "selectmovement",       "showendgame",
                                 "selectpetscreen",    "upgradepet",   "selecthomescreen",     "showlevelup",
                                 "selectclaimrewards", "selectnewpet", "newmissionentered"};

std::vector<KestrowLib::Quests::UserMissionPtr> FirstMatches() {
    return MissionsManager::Get().Missions().GetUserMissionsOfTypeAndCategory(
        DecisionPointType::TUTORIAL, KestrowLib::Quests::Mission::MissionType::Normal, FirstMatch);
}

/// Several quests are as good as the first of them.
std::string StateOf(const KestrowLib::Quests::MissionResult& result) {
    return result.QuestResults.empty() ? "" : result.QuestResults.front().StateResult.LastState;
}

ISignalBus& Signals() { return KestrowLib::IOC::ActiveContainer::Resolve<ISignalBus>().Service(); }

void Count(const std::string& mission, const std::string& state) {
    using Events = Analytics::ZuruvevTutorialAnalyticsEvents;
    const auto named = [](const std::string& uid) { return Events::ConvertToAnalyticsNomenclature(uid, '_'); };
    if (!state.empty()) Events::RegisterEvent(named(mission), named(state), false, true);
}

}  // namespace

void TutorialManager::Start() {
    SetCurrent(this);
    Signals().Subscribe<&TutorialManager::OnAtom>(this);
    Signals().Subscribe<&TutorialManager::OnMissionsUpdated>(this);
    MissionsManager::Get().OnTutorialUpdated.AddListener<&TutorialManager::OnProgress>(this);
    KestrowLib::SceneTravel::OnTravelStart.AddListener<&TutorialManager::OnTravelStart>(this);
    KestrowLib::SceneTravel::OnTravelComplete.AddListener<&TutorialManager::OnTravelComplete>(this);
}

bool TutorialManager::IsTutorialActive() const { return !FirstMatches().empty(); }

void TutorialManager::RemoveTutorialProgression() {
    KestrowLib::Quests::UserMissionsProgressionSettings::ResetAll(DecisionPointType::TUTORIAL);
}

TutorialManager::Place TutorialManager::Here() {
    const auto& scene = KestrowLib::ICurrentScene::Current();
    return scene.IsLobby() ? Place::Lobby : scene.IsGame() ? Place::Match : Place::Elsewhere;
}

// What the player does

void TutorialManager::OnAtom(const Domain::Signals::TriggerAtomSignal& signal) { Feed(signal.Atom); }

void TutorialManager::Feed(AtomTypes atom) {
    if (!IsTutorialActive()) return;
    MissionsManager::Get().CreateNewAtom(std::string(KestrowLib::Quests::QAtomInventory::Tutorial) +
                                         Atoms[std::size_t(atom)]);
}

void TutorialManager::OnMissionsUpdated(const KestrowLib::MissionsUpdatedSignal& signal) {
    if (signal.DecisionPointType != DecisionPointType::TUTORIAL) return;
    const auto missions = FirstMatches();
    state_ = missions.empty() ? "" : StateOf(missions.front()->LastEvaluationResult());
    if (!KestrowLib::Traveler::IsTraveling()) TellWhereThePlayerIs();
}

void TutorialManager::TellWhereThePlayerIs() {
    const Place place = Here();
    if (place != Place::Elsewhere) Feed(place == Place::Lobby ? AtomTypes::EnterLobby : AtomTypes::StartMatch);
}

void TutorialManager::OnTravelComplete(const std::string&, const std::string&) {
    TellWhereThePlayerIs();
    // An interruption is over: the player is where the step was.
    if (!step_ && !isOver_ && place_ == Here() && IsTutorialActive()) ShowNewest();
}

// Steps

/// A step that gives way counts as finished. That may lead to a newer one, and only the newest is shown.
void TutorialManager::OnProgress(const KestrowLib::Quests::UserMission& mission,
                                 const KestrowLib::Quests::MissionResult& result) {
    const std::string state = StateOf(result);
    if (std::exchange(state_, state) == state) return;
    isOver_ = false;
    place_ = Here();
    Count(mission.Mission.Uid, state);
    if (TakeAway()) Feed(AtomTypes::PreviousStepFinished);
    if (state_ == state && !step_) ShowNewest();
}

void TutorialManager::ShowNewest() {
    const auto& steps = TutorialServerSettings::Current().TutorialConfigs;
    const auto config = std::ranges::find(steps, state_, &KestrowLib::Settings::StepConfigs::Uid);
    if (state_.empty() || config == steps.end()) return;
    Signals().Publish(Domain::Signals::TriggerTutorialSignal{.Enabled = true});
    const auto look = engine::Application::Current().Assets().Load<const SceneObject>("templates/tutorial/step");
    step_ = KestrowLib::IOC::ActiveContainer::Instantiate(look).Get<TutorialStep>();
    step_->OnFinished.AddListener<&TutorialManager::OnStepFinished>(this);
    step_->Begin(*config);
}

bool TutorialManager::TakeAway() {
    const auto step = std::exchange(step_, nullptr);
    if (step) step->Object().SetActive(false);
    if (step) step->Object().Destroy();
    return bool(step);
}

void TutorialManager::OnStepFinished() {
    TakeAway();
    isOver_ = true;
    Feed(AtomTypes::PreviousStepFinished);
}

}  // namespace TandrelRudivirod::Application

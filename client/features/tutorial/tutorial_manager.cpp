#include "client/features/tutorial/tutorial_manager.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/features/missions/progress/mission_progression.h"
#include "client/features/online/analytics/tutorial_events.h"
#include "client/match/model/service/game_service_signals.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/shell/travel/traveler.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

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

/// By the first match, or by what the backend wants to be shown later.
bool IsLed() {
    const auto missions = MissionsManager::Get().Missions().GetListUserMissions(DecisionPointType::TUTORIAL);
    return std::ranges::any_of(missions, [](const auto& mission) {
        return mission->Status() == KestrowLib::Quests::UserMission::MissionStatus::Active &&
               MissionsManager::IsOfTutorial(*mission);
    });
}

/// Several quests are as good as the first of them.
std::string StateOf(const KestrowLib::Quests::MissionResult& result) {
    return result.QuestResults.empty() ? "" : result.QuestResults.front().StateResult.LastState;
}

/// Some mission of a tutorial has reached this state, and stays there.
bool IsAnyAt(const std::string& state) {
    const auto missions = MissionsManager::Get().Missions().GetListUserMissions(DecisionPointType::TUTORIAL);
    return !state.empty() && std::ranges::any_of(missions, [&](const auto& mission) {
        return MissionsManager::IsOfTutorial(*mission) && StateOf(mission->LastEvaluationResult()) == state;
    });
}

template <class T>
T* Make(const char* name) {
    const auto original = engine::Application::Current().Assets().Load<const SceneObject>(name);
    return KestrowLib::IOC::ActiveContainer::Instantiate(original).Get<T>();
}

ISignalBus& Signals() { return KestrowLib::IOC::ActiveContainer::Resolve<ISignalBus>().Service(); }

void Count(const std::string& mission, const std::string& state) {
    using Events = Analytics::ZuruvevTutorialAnalyticsEvents;
    const auto named = [](const std::string& uid) { return Events::ConvertToAnalyticsNomenclature(uid, '_'); };
    Events::RegisterEvent(named(mission), named(state), false, true);
}

/// None for a state in which players see nothing.
const KestrowLib::Settings::StepConfigs* FindStep(const std::string& state) {
    const auto& steps = TutorialServerSettings::Current().TutorialConfigs;
    const auto config = std::ranges::find(steps, state, &KestrowLib::Settings::StepConfigs::Uid);
    return state.empty() || config == steps.end() ? nullptr : &*config;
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
    KestrowLib::Quests::UserMissionsProgressionSettings::ResetTutorial();
}

TutorialManager::Place TutorialManager::Here() {
    const auto& scene = KestrowLib::ICurrentScene::Current();
    return scene.IsLobby() ? Place::Lobby : scene.IsGame() ? Place::Match : Place::Elsewhere;
}

bool TutorialManager::IsAtTable() {
    const auto room = KestrowLib::IGameServerClient::Current().GetLastJoinedRoom();
    return room && room->isGame;
}

// What the player does

void TutorialManager::OnAtom(const Domain::Signals::TriggerAtomSignal& signal) { Feed(signal.Atom); }

/// Also without a tutorial: other missions may count the same things.
void TutorialManager::Feed(AtomTypes atom) {
    MissionsManager::Get().CreateNewAtom(std::string(KestrowLib::Quests::QAtomInventory::Tutorial) +
                                         Atoms[std::size_t(atom)]);
}

void TutorialManager::OnMissionsUpdated(const KestrowLib::MissionsUpdatedSignal& signal) {
    if (signal.DecisionPointType != DecisionPointType::TUTORIAL) return;
    if (IsAnyAt(state_)) return;  // the backend has only answered a report
    state_.clear();
    BeginAnew();
}

/// Once it is settled where the player is: a trip may be called off, and after a login the screen may show a match that
/// the server has taken the player out of.
engine::Task<> TutorialManager::BeginAnew() {
    co_await engine::Until(
        [] { return !KestrowLib::Traveler::IsTraveling() && (Here() != Place::Match || IsAtTable()); });
    if (!state_.empty() || !IsLed()) co_return;  // or a trip's end has begun it
    TakeAway();                                  // what it led to doesn't count any more
    TellWhereThePlayerIs();
    Signals().Publish(Domain::Signals::TutorialRestartedSignal());
}

/// Of other matches their waiting room tells.
void TutorialManager::TellWhereThePlayerIs() {
    const Place place = Here();
    if (place == Place::Lobby) Feed(AtomTypes::EnterLobby);
    if (place == Place::Match && IsAtTable() && IsTutorialActive()) Feed(AtomTypes::StartMatch);
}

void TutorialManager::OnTravelStart(const std::string&, const std::string&) {
    TakeAway();
    hasEndedHere_ = isDark_ = false;
}

void TutorialManager::OnTravelComplete(const std::string&, const std::string&) {
    TellWhereThePlayerIs();
    // An interruption is over: the player is where the step was.
    if (!step_ && !isOver_ && place_ == Here() && IsLed()) ShowNewest();
}

// Steps

/// A step stays until it is done or another one comes: not every state has one. It comes again when the quest has
/// counted something and wants more of it. A step that gives way counts as finished. That may lead to a newer one, and
/// only the newest is shown.
void TutorialManager::OnProgress(const KestrowLib::Quests::UserMission& mission,
                                 const KestrowLib::Quests::MissionResult& result) {
    const std::string state = StateOf(result);
    const bool isKnown = std::exchange(state_, state) == state;
    if (!FindStep(state) || (isKnown && step_)) return;
    isOver_ = false;
    place_ = Here();
    Count(mission.Mission.Uid, state);
    if (TakeAway()) Finish();
    if (state_ == state && !step_) ShowNewest();
}

void TutorialManager::ShowNewest() {
    const auto* const config = FindStep(state_);
    if (!config || hasEndedHere_) return;
    isLast_ = config->LastUIStep;
    Signals().Publish(Domain::Signals::TriggerTutorialSignal{.Enabled = true});
    if (!view_) view_ = Make<Kestrow::SDK::Tutorial::TutorialView>("templates/tutorial/view");
    step_ = Make<TutorialStep>("templates/tutorial/step");
    step_->OnFinished.AddListener<&TutorialManager::OnStepFinished>(this);
    step_->Begin(*config, *view_, isDark_);
}

bool TutorialManager::TakeAway() {
    const auto step = std::exchange(step_, nullptr);
    if (!step) return false;
    isDark_ = step->LeavesDark();
    step->Object().SetActive(false);
    step->Object().Destroy();
    return true;
}

void TutorialManager::OnStepFinished() {
    TakeAway();
    isOver_ = true;
    Finish();
}

void TutorialManager::Finish() {
    hasEndedHere_ |= isLast_;
    Feed(AtomTypes::PreviousStepFinished);
}

}  // namespace TandrelRudivirod::Application

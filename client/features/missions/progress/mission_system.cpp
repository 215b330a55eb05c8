#include "client/features/missions/progress/mission_system.h"

#include <algorithm>

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/features/game_client/zuruvev_game_client.h"
#include "client/features/missions/progress/mission_progression.h"
#include "client/match/turn/signals/trigger_atom_signal.h"
#include "client/servers/net/connection/i_game_server_connection.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/neighbours/i_lobby_mode.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Application {
namespace {

using KestrowLib::MissionsManager;

/// The new missions may need a moment.
constexpr float DELAY_REQUEST_TIME = 5;

bool HasDailyMissions() {
    using KestrowLib::Settings::IFeatureService;
    return KestrowLib::IOC::ActiveContainer::Resolve<IFeatureService>()->IsEnabled("DailyMissions");
}

void Trigger(Domain::Signals::AtomTypes atom) {
    Domain::Signals::TriggerAtomSignal signal;
    signal.Atom = atom;
    KestrowLib::IOC::ActiveContainer::Resolve<Kestrow::SDK::React::ISignalBus>()->Publish(signal);
}

}  // namespace

void MissionSystem::Start() {
    SetCurrent(this);
    auto& missions = MissionsManager::Get();
    missions.OnUserMissionCompleted.AddListener<&MissionSystem::AskForMoreActiveMissionsIfNeeded>(this);
    // What the player has just done in vain isn't yet another try of the same: the waits begin anew.
    const auto renew = [this](DecisionPointType type) {
        failures_.erase(type);
        RequestUserMissions(type);
    };
    missions.OnUserMissionsOutdated.AddListener({*this, renew});
    using ProgressionChanged = KestrowLib::Quests::UserMissionsProgressionSettingsChangedEvent;
    KestrowLib::Events::GlobalEventManager::AddListener(KestrowLib::Events::EventDelegate<ProgressionChanged>(
        *this, [&missions](const ProgressionChanged&) { missions.CompleteProgressions(); }));
    KestrowLib::SceneTravel::OnTravelComplete.AddListener(
        {*this, [&missions](const std::string&, const std::string&) { missions.UnmuteNotifications(false); }});
    KestrowLib::ILocales::OnLocalesUpdated.AddListener<&MissionSystem::OnLocalesUpdated>(this);
    KestrowLib::ConnectionEvents::OnPlayerGone.AddListener({*this, [&missions] { missions.Forget(); }});
    const auto onLine = [this](const std::optional<KestrowLib::RequestError>& error) {
        if (!error) ExpectAllUserMissions();
    };
    using KestrowLib::IGameServerConnection;
    KestrowLib::IOC::ActiveContainer::Resolve<IGameServerConnection>()->OnConnectionEvent.AddListener({*this, onLine});
    KestrowLib::GameController::OnPostAwake().AddListener<&MissionSystem::OnControllerReady>(this);
    OnControllerReady();
}

/// Missions wait with their news for the same moment as the counters.
void MissionSystem::OnControllerReady() {
    if (auto* const controller = KestrowLib::GameController::Instance())
        controller->OnNotificationsReleased.AddListener(
            {*this, [] { MissionsManager::Get().UnmuteNotifications(true); }});
}

/// Nobody reads what those of the tutorial are called.
void MissionSystem::OnLocalesUpdated(const std::string& language) {
    if (language_.empty() || language == language_) return;
    MissionsManager::Get().ExpectOtherTexts();
    if (KestrowLib::ILoginState::Current().HasValidToken()) RequestUserMissionDaily();
}

void MissionSystem::ExpectAllUserMissions() {
    language_ = KestrowLib::ILocales::Current().LocaleCode();
    MissionsManager::Get().ExpectMissions(DecisionPointType::TUTORIAL);
    if (HasDailyMissions()) MissionsManager::Get().ExpectMissions(DecisionPointType::DAILY);
}

engine::Task<> MissionSystem::RequestAllUserMissions() {
    const engine::Task<> tutorial = RequestUserMissionTutorial(), daily = RequestUserMissionDaily();
    co_await tutorial;
    co_await daily;
}

engine::Task<> MissionSystem::RequestUserMissionTutorial() { return RequestUserMissions(DecisionPointType::TUTORIAL); }

engine::Task<> MissionSystem::RequestUserMissionDaily() {
    return HasDailyMissions() ? RequestUserMissions(DecisionPointType::DAILY) : engine::Task<>::Done();
}

engine::Task<> MissionSystem::RequestUserMissions(DecisionPointType type) {
    using Domain::Signals::AtomTypes;
    language_ = KestrowLib::ILocales::Current().LocaleCode();
    renewals_[type] = {};
    const engine::CancellationToken isLatest = renewals_[type].Token();
    const bool hasMissions = co_await MissionsManager::Get().RequestMissions(type);
    if (isLatest.IsCancelled()) co_return;
    if (hasMissions) {
        const auto tab = Domain::ILobbyMode::Current().CurrentSceneType;
        if (tab == Domain::ILobbyMode::SceneTypes::Pets) Trigger(AtomTypes::SelectPetScreen);
        Trigger(AtomTypes::NewMissionEntered);
    }
    Renew(type, hasMissions);
}

/// Waits by the server's clock: the game may sleep in the meantime.
engine::Task<> MissionSystem::Renew(DecisionPointType type, bool hasMissions) {
    std::size_t& failures = failures_[type];
    float wait = MissionsManager::Retries[std::min(failures, std::size(MissionsManager::Retries) - 1)];
    failures = hasMissions ? 0 : failures + 1;
    if (hasMissions) {
        const float left = MissionsManager::Get().GetRemainingTimeForNextPeriodInSeconds(type).value_or(0);
        if (left <= 0) co_return;
        wait = left + DELAY_REQUEST_TIME;
    }
    const std::int64_t due = TimeUtils::CurrentAdjustedServerTimeMillis() + std::int64_t(wait * 1000);
    const std::function<bool()> isDue = [due] { return TimeUtils::CurrentAdjustedServerTimeMillis() >= due; };
    const engine::CancellationToken isLatest = renewals_[type].Token();
    co_await engine::Until(isDue, isLatest);
    if (KestrowLib::ILoginState::Current().HasValidToken()) RequestUserMissions(type);  // else the next login does
}

void MissionSystem::OnAtomsReceived(const engine::ValueList& atoms) { MissionsManager::Get().OnAtomsReceived(atoms); }

void MissionSystem::OnInvitationShared() {
    MissionsManager::Get().CreateNewAtoms(MissionsManager::TypeAtom::InviteFriends, 1);
}

void MissionSystem::AskForMoreActiveMissionsIfNeeded(const KestrowLib::Quests::UserMissionPtr& mission) {
    if (!MissionsManager::IsOfTutorial(*mission)) return;
    if (auto* const client = dynamic_cast<ZuruvevGameClient*>(KestrowLib::GameClient::Get()))
        client->RequestTutorialMissionsOnCurrencyUpdate = true;
    RequestUserMissionTutorial();
}

}  // namespace TandrelRudivirod::Application

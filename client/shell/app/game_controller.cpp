#include "client/shell/app/game_controller.h"

#include "client/core/diagnostics/kw_log.h"
#include "client/core/events/app_events.h"
#include "client/core/events/global_event_manager.h"
#include "client/core/neighbours/connection_events.h"
#include "client/core/neighbours/i_game_client.h"
#include "client/core/neighbours/i_traveler.h"
#include "client/core/neighbours/scene_travel.h"
#include "client/settings/project/scene_settings.h"
#include "client/settings/project_settings.h"
#include "client/settings/server/default_game_server_settings.h"
#include "client/shell/app/device_report.h"
#include "engine/culture/culture.h"

namespace KestrowLib {
namespace {

using Events::GlobalEventManager;

std::string HostKey(const std::string& host) { return engine::Culture::Invariant().ToLower(host); }

}  // namespace

void GameController::Describe(engine::ClassBuilder<GameController>& type) {
    type.Base<Component>().Inject(&GameController::connection_).Inject(&GameController::appEvents_);
}

// Its life

void GameController::OnAwake() {
    PersistentSingleton::OnAwake();
    IGameController::SetCurrent(this);
    Env = ProjectSettings::GetBackOfficeEnvironment();
    GameHost = ProjectSettings::GetGameHost();
    KWLog::L(CommonLogCategories::GameController)("Env:{0}, GameHost:{1}, FacebookAppId:{2}",
                                                  ProjectSettings::GetBackofficeEnvironmentLabel(), GameHost,
                                                  ProjectSettings::GetFacebookAppId());
    ConnectionEvents::OnLoginComplete.AddListener<&GameController::OnLogin>(this);
    ConnectionEvents::OnLogoutComplete.AddListener<&GameController::OnLogout>(this);
    ConnectionEvents::OnReloginComplete.AddListener<&GameController::RequestClientReady>(this);
    ConnectionEvents::OnInvalidKWToken.AddListener<&GameController::GoToLogin>(this);
}

/// Whoever waits for the arrival in a scene hears of the first one twice.
void GameController::OnStart() {
    const std::string& name = engine::Application::Current().Scenes().Active().Name();
    SceneTravel::Complete("", name);
    SceneTravel::Complete("", name);
}

void GameController::OnPause(bool paused) {
    OnPauseEvent.InvokeSafe(paused);
    connection_->OnPause(paused);
}

void GameController::AppExit() { engine::Application::Current().Quit(); }

void GameController::OnLogin() {
    OnLoginCompleted.InvokeSafe();
    GlobalEventManager::TriggerEvent(Events::AppLoginEvent());
    appEvents_->NotifyOnLogin();
    RequestClientReady();
}

void GameController::RequestClientReady() { IGameClient::Current().RequestClientReady(); }

void GameController::GoToLogin() {
    ITraveler::Current().TravelToScene(Settings::SceneSettings::Current().LoginScene.SceneName);
}

// The global properties

void GameController::OnReceivedGlobalProperties() {
    if (!std::exchange(areGlobalServicesStarted_, true)) StartGlobalServices();
    for (const auto& [host, route] : Settings::DefaultGameServerSettings::Current().Configuration.HostRoutes) {
        const std::string* target = route.If<std::string>();
        if (!target || !hostRoutingTable_.try_emplace(HostKey(host), *target).second)
            KWLog::W(CommonLogCategories::GlobalProperties)("The route from {0} to {1} is left out: {2}", host, route,
                                                            target ? "there is one already" : "that is no host");
    }
}

void GameController::StartGlobalServices() {
    KWLog::L(CommonLogCategories::Core)("Init Global Services for {0} [{1}]", ProjectSettings::GetEnvironmentLabel(),
                                        engine::Application::Current().WallClock().UtcMilliseconds());
}

std::string GameController::GetRoutedHost(const std::string& host) {
    const GameController* controller = Instance();
    if (!controller) return host;
    const auto route = controller->hostRoutingTable_.find(HostKey(host));
    return route == controller->hostRoutingTable_.end() ? host : route->second;
}

// Motions

void GameController::AddNode(IActionNode& node) {
    if (std::find(activeNodes_.begin(), activeNodes_.end(), &node) == activeNodes_.end()) activeNodes_.push_back(&node);
}

bool GameController::RemoveNode(const IActionNode& node) { return std::erase(activeNodes_, &node) > 0; }

/// A node that takes itself out moves the next one up, which then waits for the next frame.
void GameController::OnLateUpdate() {
    if (activeNodes_.empty()) return;
    std::erase_if(activeNodes_, [](const auto& node) { return !node; });
    const float seconds = engine::Application::Current().Clock().SmoothDelta();
    for (std::size_t i = 0; i < activeNodes_.size(); ++i) {
        const engine::Ref<IActionNode> node = activeNodes_[i];
        if (!node) continue;
        try {
            node->UpdateActions(seconds);
        } catch (...) {
            KWLog::F(CommonLogCategories::NodeActions, std::current_exception())(
                "Failed to update node action for node '{0}'", i);
        }
    }
}

// Gains

void GameController::MuteNotifications() {
    if (std::exchange(areNotificationsMuted_, true)) return;
    IGameClient::Current().DisableNotifications();
    OnNotificationsMuted.InvokeSafe();
}

void GameController::UnMuteNotifications(bool force, bool animate, bool particles) {
    if (!std::exchange(areNotificationsMuted_, false)) return;
    IGameClient::Current().EnableNotifications(force, animate, particles);
    OnNotificationsUnMuted.InvokeSafe();
}

void GameController::AllowOneTimeNotification(bool force, bool animate, bool particles) {
    if (IGameClient::Current().NotifyVariablesUpdated()) return;
    UnMuteNotifications(force, animate, particles);
    MuteNotifications();
}

std::string GameController::GetDeviceInfo() const {
    return DeviceReport(ProjectSettings::GetBackofficeEnvironmentLabel());
}

}  // namespace KestrowLib

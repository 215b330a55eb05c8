/*
 * Stands between the connection, the game client and the rest of the app. OnAwake hooks it up to
 * the connection's events; from then on logins, logouts and rejected tokens are passed on as
 * events of its own and as global ones. The global properties start the services that depend on
 * them and fill the table that GetRoutedHost reads. Gains are silenced in two independent ways: a
 * flag that is switched by name, and a count of living MutedNotifications.
 */
#include "client/shell/app/game_controller.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_traveler.h"
#include "client/base/core/neighbours/i_ui_analytics.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/app/device_report.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/neighbours/i_start_content.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/culture/culture.h"

namespace KestrowLib {
namespace {

using Events::GlobalEventManager;

// Used for storing as well as for looking up, so that case makes no difference on either side.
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
    // A relogin only asks for the client to be made ready: OnLoginCompleted and AppLoginEvent
    // belong to a full login and aren't repeated.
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

// The subscribers hear of it before the connection does, both when the app pauses and when it
// comes back.
void GameController::OnPause(bool paused) {
    OnPauseEvent.InvokeSafe(paused);
    connection_->OnPause(paused);
}

void GameController::AppExit() { engine::Application::Current().Quit(); }

// The client is asked to be ready last, after everybody who listens for the login has been told.
// AppLoginEvent is also what makes the user settings sync.
void GameController::OnLogin() {
    IUIAnalytics::Current().RegisterUIEvent("Login", "Logged", UIType::LOGIN_END);
    OnLoginCompleted.InvokeSafe();
    GlobalEventManager::TriggerEvent(Events::AppLoginEvent());
    appEvents_->NotifyOnLogin();
    RequestClientReady();
}

void GameController::RequestClientReady() { IGameClient::Current().RequestClientReady(); }

engine::Tracked* GameController::GetCurrentScene() const { return CurrentScene::Get(); }

// Comes with every pong, even if no number has changed. A listener of OnGiftsCounted that reads
// LastGames or LastPlayers still finds the previous ones, as they are set after it.
void GameController::OnReceivedLobbyPong(int games, int players, int gifts) {
    OnGiftsCounted.InvokeSafe(gifts);
    ILobbyClient::Current().LastGames = games;
    ILobbyClient::Current().LastPlayers = players;
    // Between scenes there may be none; the counts are kept all the same.
    if (auto* scene = CurrentScene::Get()) scene->OnReceivedLobbyPong(games, players, gifts);
}

/// From wherever the player is, or is being taken to; but the entry scene goes there by itself.
void GameController::GoToLogin() {
    // Sent before the destination is checked, so the logout is announced even when no travel
    // follows.
    GlobalEventManager::TriggerEvent(Events::AppLogoutEvent());
    const auto& scenes = Settings::SceneSettings::Current();
    const std::string destination = ITraveler::Current().Destination();
    if (destination == scenes.LoginScene.SceneName || destination == scenes.EntryScene.SceneName) return;
    ITraveler::Current().TravelToScene(scenes.LoginScene.SceneName);
}

// The global properties

void GameController::OnReceivedGlobalProperties() {
    // The flag is set before the services start, so AreGlobalServicesStarted already says true to
    // whatever they call. Later arrivals skip this and only go through the routes.
    if (!std::exchange(areGlobalServicesStarted_, true)) StartGlobalServices();
    for (const auto& [host, route] : Settings::DefaultGameServerSettings::Current().Configuration.HostRoutes) {
        // Null when the value isn't a string; the condition below then stops before it touches the
        // table.
        const std::string* target = route.If<std::string>();
        // try_emplace leaves an existing entry alone, so the first route of a host wins. "Lobby"
        // and "LOBBY" have the same key, and the second of them is logged and left out.
        if (!target || !hostRoutingTable_.try_emplace(HostKey(host), *target).second)
            KWLog::W(CommonLogCategories::GlobalProperties)("The route from {0} to {1} is left out: {2}", host, route,
                                                            target ? "there is one already" : "that is no host");
    }
}

void GameController::StartGlobalServices() {
    const auto now = TimeUtils::GetLocalDateTime(TimeUtils::GetUtcTimeNow());
    KWLog::L(CommonLogCategories::Core)("Init Global Services for {0} [{1}]", ProjectSettings::GetEnvironmentLabel(),
                                        engine::Culture::Invariant().Format(now));
    IUIAnalytics::Current().OnReceivedGlobalProperties();
    IOC::ActiveContainer::Resolve<IStartContent>()->Initialize(engine::Application::Current().Scenes().Active().Name());
}

// Looks up one step only: with routes from A to B and from B to C, asking for A gives B. Before
// there is a controller, hosts come back unchanged.
std::string GameController::GetRoutedHost(const std::string& host) {
    const GameController* controller = Instance();
    if (!controller) return host;
    const auto route = controller->hostRoutingTable_.find(HostKey(host));
    return route == controller->hostRoutingTable_.end() ? host : route->second;
}

// Gains

void GameController::MuteNotifications() {
    // A flag and not a count: after three calls a single UnMuteNotifications is enough, and the
    // game client has been told once.
    if (std::exchange(areNotificationsMuted_, true)) return;
    IGameClient::Current().DisableNotifications();
    OnNotificationsMuted.InvokeSafe();
}

void GameController::UnMuteNotifications(bool force, bool animate, bool particles) {
    if (!std::exchange(areNotificationsMuted_, false)) return;
    IGameClient::Current().EnableNotifications(force, animate, particles);
    OnNotificationsUnMuted.InvokeSafe();
}

// Counted apart from areNotificationsMuted_, so UnMuteNotifications can't end the hold. Without a
// controller it takes nothing.
MutedNotifications::MutedNotifications() : controller_(GameController::Instance()) {
    if (!controller_) return;
    ++controller_->muteHolders_;
    IGameClient::Current().DisableNotifications();
}

// The count goes down first, so AreNotificationsHeld speaks of the holders that are left. With two
// of them, the first to go brings it from 2 to 1 and stays quiet; the second brings it to 0 and
// OnNotificationsReleased is raised.
MutedNotifications::~MutedNotifications() {
    if (!controller_) return;
    --controller_->muteHolders_;
    IGameClient::Current().EnableNotifications(false, true, true);
    if (!controller_->AreNotificationsHeld()) controller_->OnNotificationsReleased.InvokeSafe();
}

// If the client answers true there is nothing more to do. Otherwise muted notifications are let
// through for a moment, with the caller's flags, and then muted again; listeners of both events
// hear of it.
void GameController::AllowOneTimeNotification(bool force, bool animate, bool particles) {
    if (IGameClient::Current().NotifyVariablesUpdated()) return;
    UnMuteNotifications(force, animate, particles);
    MuteNotifications();
}

std::string GameController::GetDeviceInfo() const {
    return DeviceReport(ProjectSettings::GetBackofficeEnvironmentLabel());
}

}  // namespace KestrowLib

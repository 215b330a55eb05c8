#include "client/servers/settings/user_settings_manager.h"

#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/servers/settings/prefs.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

using Events::GlobalEventManager;

void IUserSettingsManager::PostInjection() {
    ISettingsManager::PostInjection();
    GlobalEventManager::AddListener<&IUserSettingsManager::OnLogin>(this);
    GlobalEventManager::AddListener<&IUserSettingsManager::OnLogout>(this);
    GlobalEventManager::AddListener<&IUserSettingsManager::OnTravelStarted>(this);
    GlobalEventManager::AddListener<&IUserSettingsManager::OnTravelCompleted>(this);
    GlobalEventManager::AddListener<&IUserSettingsManager::OnAppPause>(this);
    GlobalEventManager::AddListener<&IUserSettingsManager::OnShutdown>(this);
    auto& definition = static_cast<UserSettingsDefinition&>(Definition());
    ConnectionEvents::OnLostConnection.AddListener<&UserSettingsDefinition::DoubtAll>(&definition);
    ConnectionEvents::OnPostMerge.AddListener<&UserSettingsDefinition::EndSession>(&definition);
}

void IUserSettingsManager::OnLogin(const Events::AppLoginEvent&) {
    isLoggedIn_ = true;
    SyncSettings(SyncSettingsState::CompleteSync);
}

void IUserSettingsManager::OnLogout(const Events::AppLogoutEvent&) {
    isLoggedIn_ = false;
    SaveOnDevice();
}

void IUserSettingsManager::OnTravelStarted(const Events::AppLifeCycleTravelStartedEvent&) { pendingSave_ = !SaveNow(); }

void IUserSettingsManager::OnTravelCompleted(const Events::AppLifeCycleTravelCompletedEvent&) {
    if (std::exchange(pendingSave_, false)) SaveSoon();
}

/// Also on the way out: the player may go on with another device. What didn't get through then may be older than that
/// one's copy by the time they come back.
void IUserSettingsManager::OnAppPause(const Events::AppLifeCyclePauseEvent& event) {
    if (!event.PauseState) static_cast<UserSettingsDefinition&>(Definition()).DoubtUnsent();
    SaveSoon();
    if (event.PauseState) SaveOnDevice();
}

void IUserSettingsManager::OnShutdown(const Events::AppLifeCycleShutdownEvent&) { SaveOnDevice(); }

bool IUserSettingsManager::SaveNow() { return !isLoggedIn_ || Definition().SyncSettings(SyncSettingsState::SaveOnly); }

engine::Task<> IUserSettingsManager::SaveSoon() {
    if (std::exchange(isSaveDue_, true)) co_return;
    co_await engine::Until([this] { return Definition().SyncState() == SyncSettingsState::NotSyncing; });
    isSaveDue_ = false;
    SaveNow();
}

void IUserSettingsManager::SaveOnDevice() {
    Definition().SaveDeviceSettings(false);  // they stay marked as changed, so that the next synchronisation sends them
    Prefs::Save();
}

}  // namespace KestrowLib

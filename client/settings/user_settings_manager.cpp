/*
 * Keeps the player's settings in step with the login. A login starts a full sync and adds the
 * listeners that save during play; a logout takes those away again, while the ones for login and
 * logout themselves stay.
 */
#include "client/settings/user_settings_manager.h"

#include "client/core/events/app_events.h"
#include "client/core/events/global_event_manager.h"

namespace KestrowLib {

using Events::GlobalEventManager;

void IUserSettingsManager::PostInjection() {
    ISettingsManager::PostInjection();
    GlobalEventManager::AddListener<&IUserSettingsManager::OnLogin>(this);
    GlobalEventManager::AddListener<&IUserSettingsManager::OnLogout>(this);
}

// A second login without a logout in between syncs again, but returns before the listeners would
// be added twice.
void IUserSettingsManager::OnLogin(const Events::AppLoginEvent&) {
    SyncSettings(SyncSettingsState::CompleteSync);
    if (std::exchange(isLoggedIn_, true)) return;  // not every logout is announced
    GlobalEventManager::AddListener<&IUserSettingsManager::OnTravelStarted>(this);
    GlobalEventManager::AddListener<&IUserSettingsManager::OnTravelCompleted>(this);
    GlobalEventManager::AddListener<&IUserSettingsManager::OnAppPause>(this);
}

void IUserSettingsManager::OnLogout(const Events::AppLogoutEvent&) {
    isLoggedIn_ = false;
    GlobalEventManager::RemoveListener<&IUserSettingsManager::OnTravelStarted>(this);
    GlobalEventManager::RemoveListener<&IUserSettingsManager::OnTravelCompleted>(this);
    GlobalEventManager::RemoveListener<&IUserSettingsManager::OnAppPause>(this);
}

// A save that doesn't succeed at the start of a travel is remembered for its end.
void IUserSettingsManager::OnTravelStarted(const Events::AppLifeCycleTravelStartedEvent&) { pendingSave_ = !SaveNow(); }

// The flag is cleared before the second try, so there is just one for each travel.
void IUserSettingsManager::OnTravelCompleted(const Events::AppLifeCycleTravelCompletedEvent&) {
    if (std::exchange(pendingSave_, false)) SaveNow();
}

void IUserSettingsManager::OnAppPause(const Events::AppLifeCyclePauseEvent& event) {
    if (!event.PauseState) SaveNow();
}

}  // namespace KestrowLib

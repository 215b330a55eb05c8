#pragma once

#include "client/servers/settings/settings_manager.h"
#include "client/servers/settings/user_settings_definition.h"

namespace KestrowLib {

namespace Events {
struct AppLoginEvent;
struct AppLogoutEvent;
struct AppLifeCyclePauseEvent;
struct AppLifeCycleShutdownEvent;
struct AppLifeCycleTravelStartedEvent;
struct AppLifeCycleTravelCompletedEvent;
}  // namespace Events

/// Keeps the player's settings in step with the backend: completely at the login, and from then to the logout by saving
/// at each travel to another scene and whenever the game goes to the background or comes back from there. Before the
/// system may end the game, what has changed is saved on this device, too.
class IUserSettingsManager : public ISettingsManager, public IOC::IService {
public:
    void PostInjection() override;

private:
    void OnLogin(const Events::AppLoginEvent&);
    void OnLogout(const Events::AppLogoutEvent&);
    void OnTravelStarted(const Events::AppLifeCycleTravelStartedEvent&);
    void OnTravelCompleted(const Events::AppLifeCycleTravelCompletedEvent&);
    void OnAppPause(const Events::AppLifeCyclePauseEvent& event);
    void OnShutdown(const Events::AppLifeCycleShutdownEvent&);
    /// False when it was refused.
    bool SaveNow();
    /// When a synchronisation that is under way has ended.
    engine::Task<> SaveSoon();
    void SaveOnDevice();

    bool isLoggedIn_ = false;
    bool pendingSave_ = false;  ///< refused at the start of a travel
    bool isSaveDue_ = false;    ///< once the present synchronisation has ended
};

/// A game with more groups gives it a definition of its own.
template <std::derived_from<UserSettingsDefinition> TDefinition>
using UserSettingsManager = SettingsManager<TDefinition, IUserSettingsManager>;

using DefaultUserSettingsManager = UserSettingsManager<UserSettingsDefinition>;

}  // namespace KestrowLib

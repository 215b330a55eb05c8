#pragma once

#include <map>
#include <string>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/base/core/behaviour/update_handlers.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_game_controller.h"
#include "client/servers/settings/environment.h"
#include "client/shell/boot/app_services.h"

namespace KestrowLib {

/// The one long-lived controller of the app: calls whoever takes part in every frame, and passes on logins, pauses and
/// what the servers say. Travels are told by SceneTravel, the scene that is on by CurrentScene.
///   GameController::RegisterUpdateCallback(*this);  // see UpdateHandlers
/// The objects that the entry scene keeps bring it along: before that there is none.
class GameController : public PersistentSingleton<GameController, ShowInHierarchyNoSpawn>,
                       public UpdateHandlers,
                       public IGameController {
public:
    static void Describe(engine::ClassBuilder<GameController>& type);

    /// No travel has ended since the start of the program.
    bool IsInitialConnection() const { return initialLoginFlag_; }
    void ConsumeInitialConnection() { initialLoginFlag_ = false; }

    /// The login that the device remembers doesn't hold any more.
    void GoToLogin();

    // Logins, pauses.

    Kestrow::SDK::React::Event<> OnLoginCompleted, OnLogoutCompleted;
    Kestrow::SDK::React::Event<bool> OnPauseEvent;

    /// How many presents wait for the player: the game server counts them with each sign of life, once a minute.
    Kestrow::SDK::React::Event<int> OnGiftsCounted;

    // The global properties of the server.

    /// Each time they arrive.
    void OnReceivedGlobalProperties();
    /// The services that need them have been started.
    bool AreGlobalServicesStarted() const { return areGlobalServicesStarted_; }
    /// Where the server says that this host is now, in whatever case; the host itself if it says nothing.
    static std::string GetRoutedHost(const std::string& host);

    // Gains that the player is told about: muted and unmuted once, however often it is asked for, by news that a popup
    // will tell of. Whoever needs the silence for a time of its own holds a MutedNotifications.

    Kestrow::SDK::React::Event<> OnNotificationsMuted, OnNotificationsUnMuted;
    bool AreNotificationsMuted() const { return areNotificationsMuted_; }
    void MuteNotifications() override;
    void UnMuteNotifications(bool force, bool animate, bool particles);
    /// Tells what has come, and stays as it is.
    void AllowOneTimeNotification(bool force, bool animate, bool particles);

    bool AreNotificationsHeld() const override { return muteHolders_ > 0; }

    /// An advert is on: the older screens take no input.
    bool BlockInputForAd = false;
    BackOfficeEnvironment Env{};
    std::string GameHost;

    engine::Tracked* GetCurrentScene() const override;
    void OnReceivedLobbyPong(int games, int players, int gifts) override;
    void HintConnectionLost() override { connection_->CheckMaintenance(); }
    /// A report on the game and the device for the people who help players.
    std::string GetDeviceInfo() const override;
    static void AppExit();

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnPause(bool paused) override;

private:
    void StartGlobalServices();
    void OnLogin();
    void OnLogout() { OnLogoutCompleted.InvokeSafe(); }
    void RequestClientReady();

    IOC::ServiceBridge<IConnectionStateService> connection_;
    IOC::ServiceBridge<Kestrow::SDK::Services::App::IAppEventService> appEvents_;
    std::map<std::string, std::string> hostRoutingTable_;  ///< by hosts in lower case
    bool initialLoginFlag_ = true;
    bool areGlobalServicesStarted_ = false;
    friend class MutedNotifications;
    bool areNotificationsMuted_ = false;
    int muteHolders_ = 0;
};

/// As long as one of them lives the player isn't told of gains, whoever unmutes them meanwhile: for what shows its own,
/// such as a wheel that still turns. It gives back what it took on every way out.
class MutedNotifications {
public:
    MutedNotifications();
    ~MutedNotifications();
    MutedNotifications(const MutedNotifications&) = delete;
    MutedNotifications& operator=(const MutedNotifications&) = delete;

private:
    engine::Ref<GameController> controller_;
};

}  // namespace KestrowLib

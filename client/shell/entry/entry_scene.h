#pragma once

#include <optional>
#include <string>

#include "client/core/jobs/conditional_gate.h"
#include "client/core/neighbours/i_connection_data_provider.h"
#include "client/core/neighbours/i_connection_issue_notifier.h"
#include "client/core/neighbours/i_connection_state_service.h"
#include "client/settings/server/server_settings_manager.h"
#include "client/shell/boot/app_services.h"
#include "client/shell/neighbours/i_device_services.h"
#include "client/shell/neighbours/i_start_content.h"
#include "client/shell/scenes/scene.h"

namespace TandrelRudivirod::Application::ScenesLogic {

/// The scene behind the splash: begins the way to the game server, brings the objects that outlive all scenes, and
/// gathers what the game needs. When all of that is there its gate opens and the game client hears of it. The scene
/// itself is left as soon as the server puts the player somewhere, or the player has to log in.
class EntryScene : public KestrowLib::Core::ScenesLogic::Scene {
public:
    static void Describe(engine::ClassBuilder<EntryScene>& type);

    SceneType GetSceneType() const override { return SceneType::Entry; }
    void FinishTravelToScene(const std::string& sceneName, const std::string& loadingMessageKey,
                             const engine::ValueList& messageArgs) override;

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnDie() override;
    void RegisterServerCommands() override;
    void OnRoomJoin() override;
    void OnLobbyJoin() override;

private:
    using DeployMode = KestrowLib::IStartContent::DeployMode;

    void KeepInitialObjects();
    void InitializeTravelGate();
    void InitConnection();
    bool IsConnectionDataValid() const;
    void OnInitialConnectionDataReady();
    void OnDeviceIdDataReady(const std::string& deviceId);
    void OnSettingsSyncComplete(const KestrowLib::SyncCompleteEvent& event);
    void OnStoreInitialized(const KestrowLib::StoreInitializedEvent&);
    void UseGlobalProperties();
    void SetupAddressables();
    void DownloadInitialBundle();
    void OnInitialBundle(const std::string& error, bool isCancelled);
    void ReadyToTravel(bool isOpen);
    /// Tells the player, and then tries again what failed.
    void GotErrorInRequiredActions();
    void StartRequiredActions();
    void GoToLogin();

    SceneGroup gameSceneGroupAsset_, lobbySceneGroupAsset_;
    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::Services::App::IAppService> app_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::Settings::IServerSettingsManager> serverSettings_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IConnectionStateService> connection_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IConnectionDataProvider> connectionData_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IConnectionIssueNotifier> issues_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IInAppsService> store_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::ITermsOfService> terms_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IStartContent> content_;

    KestrowLib::ConditionalGate travelGate_;
    DeployMode deploymentMode_ = DeployMode::Pro;
    std::string masterBundle_;  ///< the initial one, once it is there
    bool isAskingPlayer_ = false;
};

}  // namespace TandrelRudivirod::Application::ScenesLogic

#pragma once

#include <string>

#include "client/base/core/events/global_listeners.h"
#include "client/base/core/jobs/conditional_gate.h"
#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/base/core/neighbours/i_connection_issue_notifier.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/servers/connection/device_identification.h"
#include "client/servers/connection/social/social_logins.h"
#include "client/servers/connection/waiting_notice.h"
#include "client/servers/settings/server/server_settings_manager.h"
#include "client/shell/boot/app_services.h"
#include "client/shell/neighbours/i_device_services.h"
#include "client/shell/neighbours/i_purchases.h"
#include "client/shell/neighbours/i_start_content.h"

namespace KestrowLib {

/// What the entry scenes of both families do alike: begins the way to the game server, brings the objects that outlive
/// all scenes, and gathers what the game needs. When all of that is there the gate opens, and the game client hears of
/// it. Whatever fails is told to the player and tried again. Belongs to its scene and ends with it.
class EntrySteps : public virtual engine::Tracked, protected Events::GlobalListeners {
public:
    static void Describe(engine::ClassBuilder<EntrySteps>& type);
    static std::shared_ptr<EntrySteps> Create();
    ~EntrySteps() override;

    // In this order. The scene wakes between the first two.

    void StartConnection();
    void Prepare();
    void Start();

    /// Once, when the settings are there. Scenes that do it as they are left switch `setsUpAddressables` off.
    void SetupAddressables();
    bool setsUpAddressables = true;

    static void TravelToScene(const std::string& sceneName);
    void GoToLogin();

private:
    void KeepInitialObjects();
    void InitConnection();
    bool IsConnectionDataValid() const;
    void OnInitialConnectionDataReady();
    void OnDeviceIdDataReady(const std::string& deviceId);
    void OnSettingsSyncComplete(const SyncCompleteEvent& event);
    void OnStoreInitialized(const Services::InApps::StoreInitializedEvent&);
    void UseGlobalProperties();
    void DownloadInitialBundle();
    void OnInitialBundle(const std::string& error, bool isCancelled);
    void ReadyToTravel(bool isOpen);
    /// Tells the player, and then tries again what failed.
    void GotErrorInRequiredActions(engine::Ref<ISettingsManager> failed);
    void StartRequiredActions();
    void FetchGlobalProperties();

    IOC::ServiceBridge<Kestrow::SDK::Services::App::IAppService> app_;
    IOC::ServiceBridge<Settings::IServerSettingsManager> serverSettings_;
    IOC::ServiceBridge<IConnectionStateService> connection_;
    IOC::ServiceBridge<IConnectionDataProvider> connectionData_;
    IOC::ServiceBridge<IDeviceIdentification> device_;
    IOC::ServiceBridge<IConnectionIssueNotifier> issues_;
    IOC::ServiceBridge<ITermsOfService> terms_;
    IOC::ServiceBridge<IFacebookSigningService> network_;  ///< counts who opens the game, and knows who is logged in
    IOC::ServiceBridge<IStartContent> content_;

    ConditionalGate travelGate_;
    std::string masterBundle_;               ///< the initial one, once it is there
    std::unique_ptr<WaitingNotice> notice_;  ///< of the global properties
    bool hasGlobalProperties_ = false;
    bool isAskingPlayer_ = false;
    IStartContent::DeployMode deployMode_ = IStartContent::DeployMode::Pro;
    bool hasAddressables_ = false;  ///< or has asked for them
};

}  // namespace KestrowLib

#include "client/base/core/ioc/bucket.h"
#include "client/servers/connection/connection_issue_notifier.h"
#include "client/servers/connection/connection_logger.h"
#include "client/servers/connection/connection_state_service.h"
#include "client/servers/connection/social/social_logins.h"
#include "client/servers/connection/social/social_stand_ins.h"
#include "client/servers/settings/i_facebook_settings_service.h"
#include "client/subsystems.h"

namespace {

/// As whom the social network knows the game.
class FacebookSettings : public KestrowLib::IFacebookSettingsService {
public:
    static void Describe(engine::ClassBuilder<FacebookSettings>& type) { type.Implements<IFacebookSettingsService>(); }

    // Asks Current() at each call and keeps no copy, so the answer follows the settings that are
    // current at that moment.
    std::string AppId() const override { return KestrowLib::FacebookRuntimeSettings::Current()->AppId; }
    std::string AppIdDemo() const override { return KestrowLib::FacebookRuntimeSettings::Current()->AppIdDemo; }
    std::string AppIdDev() const override { return KestrowLib::FacebookRuntimeSettings::Current()->AppIdDev; }
};

void AddTypes(engine::TypeRegistry& types) {
    types.Add<KestrowLib::FacebookRuntimeSettings, KestrowLib::GooglePlayRuntimeSettings>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace KestrowLib;
    // ILoginPlatformService is bound three times, once for each way to log in, so a new way needs
    // a line of its own here. Facebook and Google Play are bound as ISocialPlatformService too;
    // the guest is not.
    services.Add<IConnectionStateService, ConnectionStateService>(false)
        .Add<IConnectionDataProvider, ConnectionDataProvider>(false)
        .Add<IConnectionData, ConnectionDataProvider>()
        .Add<IDeviceIdentification, DeviceIdentification>()
        .Add<IConnectionIssueNotifier, ConnectionIssueNotifier>(false)
        .Add<ILoginPlatformService, GuestLoginPlatformService>()
        .Add<ILoginPlatformService, FacebookPlatformService>()
        .Add<ISocialPlatformService, FacebookPlatformService>()
        .Add<ILoginPlatformService, GooglePlayLoginPlatformService>()
        .Add<ISocialPlatformService, GooglePlayLoginPlatformService>()
        .Add<IFacebookSettingsService, FacebookSettings>(false)
        .Add<IFacebookSigningService, FacebookSigningService>()
        .Add<IFacebookPermissionService, FacebookPermissionService>()
        .Add<IFacebookPluginService, FacebookStandIn>()
        .Add<IGooglePlaySigningService, GooglePlaySigningService>()
        .Add<IGooglePlayPluginService, GooglePlayStandIn>()
        .Add<ILoginPlatformProviderService, BaseLoginPlatformProviderService>();
}

void StartServices() {
    KestrowLib::ConnectionLogger::Instance();  // administrators see it before it has anything to say
}

}  // namespace

// The three functions have internal linkage, so other files reach them through this record.
const Subsystem Subsystems::Connection{
    .addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};

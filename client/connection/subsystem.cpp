/*
 * Registers what the game needs to identify the device, log in and follow the state of its
 * connection. Several classes serve more than one interface, and ILoginPlatformService has several
 * implementations: guest, Facebook and Google Play.
 */
#include "client/connection/connection_issue_notifier.h"
#include "client/connection/connection_state_service.h"
#include "client/connection/social/social_logins.h"
#include "client/connection/social/social_stand_ins.h"
#include "client/core/ioc/bucket.h"
#include "client/subsystems.h"

namespace {

void AddTypes(engine::TypeRegistry& types) { types.Add<KestrowLib::FacebookRuntimeSettings>(); }

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace KestrowLib;
    // ConnectionDataProvider appears under two interfaces, one for the provider and one for the
    // data. Facebook and Google Play are each bound both as login and as social platform, whereas
    // the guest login is no social platform. A further platform needs a line for each role it
    // plays.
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
        .Add<IFacebookSigningService, FacebookSigningService>()
        .Add<IFacebookPermissionService, FacebookPermissionService>()
        .Add<IFacebookPluginService, FacebookStandIn>()
        .Add<IGooglePlaySigningService, GooglePlayStandIn>()
        .Add<ILoginPlatformProviderService, BaseLoginPlatformProviderService>();
}

}  // namespace

const Subsystem Subsystems::Connection{.addTypes = AddTypes, .addServices = AddServices};

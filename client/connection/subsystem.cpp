#include "client/connection/connection_issue_notifier.h"
#include "client/connection/connection_state_service.h"
#include "client/core/ioc/bucket.h"
#include "client/subsystems.h"

namespace {

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace KestrowLib;
    services.Add<IConnectionStateService, ConnectionStateService>(false)
        .Add<IConnectionDataProvider, ConnectionDataProvider>(false)
        .Add<IConnectionData, ConnectionDataProvider>()
        .Add<IDeviceIdentification, DeviceIdentification>()
        .Add<IConnectionIssueNotifier, ConnectionIssueNotifier>(false)
        .Add<ILoginPlatformService, GuestLoginPlatformService>()
        .Add<ILoginPlatformProviderService, BaseLoginPlatformProviderService>();
}

}  // namespace

const Subsystem Subsystems::Connection{.addServices = AddServices};

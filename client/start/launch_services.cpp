/*
 * Builds the bucket of launch services in layers and starts the texts. MobileLaunchService takes
 * the base's bucket and hands it to the virtual InjectInAppsService(), where the Android class
 * adds its IAppService.
 */
#include "client/start/launch_services.h"

#include "client/screens/content/texts/locales.h"
#include "client/shell/boot/app_services.h"

namespace KestrowLib::Services::Launch {

using namespace Kestrow::SDK::Services::App;

void BaseLaunchService::Launch(engine::Delegate<void()> onFinished) {
    onFinished();  // the project settings are there now, and say which texts there are
    Locales::Instance().InitLocales();
}

IOC::BucketBuilder BaseLaunchService::BuildBucket() {
    IOC::BucketBuilder services;
    services.Add<IAppEventService, AppEventService>();
    return services;
}

IOC::BucketBuilder MobileLaunchService::BuildBucket() {
    IOC::BucketBuilder services = BaseLaunchService::BuildBucket();
    // Virtual, and called last, so that a platform's additions come after the services of the
    // base.
    InjectInAppsService(services);
    return services;
}

void Android::AndroidLaunchService::InjectInAppsService(IOC::BucketBuilder& services) {
    MobileLaunchService::InjectInAppsService(services);
    services.Add<IAppService, Kestrow::SDK::Services::App::Android::AndroidAppService>();
}

}  // namespace KestrowLib::Services::Launch

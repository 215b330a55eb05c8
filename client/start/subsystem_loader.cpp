/*
 * Fills the bucket of the program's services: first those of all subsystems, then the launch
 * service. BindLauncher() is virtual, so a game changes that one binding and keeps the rest.
 */
#include "client/start/subsystem_loader.h"

#include "client/base/core/ioc/active_container.h"
#include "client/start/launch_services.h"
#include "client/subsystems.h"

namespace KestrowLib::IOC {

BucketBuilder SubsystemLoader::BuildBucket() {
    BucketBuilder services;
    AddAllServices(services);
    BindLauncher(services);
    return services;
}

void SubsystemLoader::BindLauncher(BucketBuilder& services) {
    services.Add<ILaunchService, Services::Launch::Android::AndroidLaunchService>();
}

// The subsystems' start functions may ask for services, so they come after the loader's own step.
void SubsystemLoader::ResolveNonLazyServices() {
    Loader::ResolveNonLazyServices();
    StartAllServices();
}

}  // namespace KestrowLib::IOC

namespace TandrelRudivirod::Application {

// Doesn't call the base version, which would bind ILaunchService a second time.
void TandrelRudivirodSubsystemLoader::BindLauncher(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<KestrowLib::IOC::ILaunchService, TandrelRudivirod::Application::Loader::ZuruvevAndroidLaunchService>();
}

}  // namespace TandrelRudivirod::Application

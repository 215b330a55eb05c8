#include "client/shell/game_loader.h"

#include "client/subsystems.h"

namespace TandrelRudivirod::Application {

KestrowLib::IOC::Bucket GameLoader::CreateBucket() {
    KestrowLib::IOC::BucketBuilder services;
    AddAllServices(services);
    return services.Create();
}

}  // namespace TandrelRudivirod::Application

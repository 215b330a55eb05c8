#include "client/base/core/ioc/bucket.h"
#include "client/features/pets/data/pets_rx_data_base.h"
#include "client/subsystems.h"

namespace {

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<TandrelRudivirod::Domain::Pets::IPetsRxDataBase, TandrelRudivirod::Application::PetsRxDataBase>();
}

}  // namespace

const Subsystem Subsystems::Pets{.addServices = AddServices};

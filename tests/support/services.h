#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "client/base/core/ioc/active_container.h"
#include "client/subsystems.h"

namespace test_support {

using AddServices = std::function<void(KestrowLib::IOC::BucketBuilder&)>;

/// Brings up these subsystems as the program has them, and what the test adds. Stand-ins come afterwards, with
/// ActiveContainer::Inject: they are asked first. The test ends all with ActiveContainer::RemoveAll.
inline void StartServices(const std::vector<const Subsystem*>& subsystems, const AddServices& more = {}) {
    using namespace KestrowLib::IOC;
    BucketBuilder services;
    for (const Subsystem* subsystem : subsystems) {
        if (subsystem->addTypes) subsystem->addTypes(engine::TypeRegistry::Instance());
        if (subsystem->addServices) subsystem->addServices(services);
    }
    if (more) more(services);
    ActiveContainer::Push(std::make_shared<DependencyContainer>(services.Create()));
    ActiveContainer::Push(std::make_shared<DependencyContainer>(Bucket()));
}

template <class Service>
Service& Get() {
    return KestrowLib::IOC::ActiveContainer::Resolve<Service>().Service();
}

}  // namespace test_support

#pragma once

#include <memory>

#include "client/base/core/ioc/injector.h"

namespace KestrowLib::IOC {

/// An injector that takes part in ActiveContainer.
class DependencyContainer : public Injector {
public:
    explicit DependencyContainer(const Bucket& bucket, ServiceCallback onServiceInstantiated = {})
        : Injector(bucket, {.isolated = false, .onServiceInstantiated = std::move(onServiceInstantiated)}) {}
};

/// The application's facade of the services that are needed everywhere.
class IServiceContainer : public IService {};

/// The container that the loader pushes first and that stays for the whole run.
class RootDependencyContainer : public DependencyContainer {
public:
    using DependencyContainer::DependencyContainer;

    ServiceBridge<IServiceContainer> Services;
};

}  // namespace KestrowLib::IOC

/*
 * Creates the container's injector from the bucket, not isolated, and moves the instantiation
 * callback into its options.
 */
#include "client/core/ioc/dependency_container.h"

namespace KestrowLib::IOC {

DependencyContainer::DependencyContainer(const Bucket& bucket, Injector::ServiceCallback onServiceInstantiated)
    : injector_(
          Injector::Create(bucket, {.isolated = false, .onServiceInstantiated = std::move(onServiceInstantiated)})) {}

}  // namespace KestrowLib::IOC

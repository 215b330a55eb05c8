#pragma once

#include <memory>
#include <vector>

#include "client/core/ioc/injector.h"

namespace KestrowLib::IOC {

/// A set of registrations with the services made for them. It answers the rest of the program once it is pushed on
/// ActiveContainer.
class DependencyContainer : public virtual engine::Tracked {
public:
    explicit DependencyContainer(const Bucket& bucket, Injector::ServiceCallback onServiceInstantiated = {});

    IOC::Injector& Injector() const { return *injector_; }

private:
    friend class ActiveContainer;

    std::shared_ptr<IOC::Injector> injector_;
};

}  // namespace KestrowLib::IOC

#pragma once

#include "client/core/ioc/loader.h"

namespace TandrelRudivirod::Application {

/// What old screens reach everything through. It gets its services with the screens that ask for them.
class DefaultServiceContainer : public KestrowLib::IOC::IServiceContainer {};

/// Opens the first scene once the services are there.
class LaunchService : public KestrowLib::IOC::ILaunchService {
public:
    void Launch(engine::Delegate<void()> onFinished) override;
    KestrowLib::IOC::BucketBuilder BuildBucket() override { return {}; }
};

}  // namespace TandrelRudivirod::Application

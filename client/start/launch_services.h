#pragma once

#include "client/base/core/ioc/loader.h"

// What the program does once its services are there, and which of them the platform decides. A platform's service
// builds on the one before it: it calls that one's step, and then replaces or adds.

namespace KestrowLib::Services::Launch {

class BaseLaunchService : public IOC::ILaunchService {
public:
    void Launch(engine::Delegate<void()> onFinished) override;
    IOC::BucketBuilder BuildBucket() override;
};

/// Phones: what is sold comes from the platform's store.
class MobileLaunchService : public BaseLaunchService {
public:
    IOC::BucketBuilder BuildBucket() override;

protected:
    virtual void InjectInAppsService(IOC::BucketBuilder&) {}
};

namespace Android {

class AndroidLaunchService : public MobileLaunchService {
protected:
    void InjectInAppsService(IOC::BucketBuilder& services) override;
};

}  // namespace Android
}  // namespace KestrowLib::Services::Launch

namespace TandrelRudivirod::Application::Loader {

/// This game on such phones.
class ZuruvevAndroidLaunchService : public KestrowLib::Services::Launch::Android::AndroidLaunchService {};

}  // namespace TandrelRudivirod::Application::Loader

#pragma once

#include "client/base/core/ioc/bucket.h"
#include "engine/base/delegate.h"

namespace KestrowLib::IOC {

/// What the program does once its services are there, and the services that only this takes.
class ILaunchService : public IService {
public:
    virtual void Launch(engine::Delegate<void()> onFinished) = 0;
    virtual BucketBuilder BuildBucket() = 0;
};

/// Brings the program's services up. The application derives its own and calls Load once; the root container then stays
/// until ActiveContainer::RemoveAll. Errors leave Load as they come: a program without its services can't start.
class Loader : public virtual engine::Tracked {
public:
    void Load();

protected:
    /// All registrations of the application, among them its ILaunchService.
    virtual Bucket CreateBucket() = 0;
    /// For services that must exist from the start.
    virtual void ResolveNonLazyServices() {}
};

}  // namespace KestrowLib::IOC

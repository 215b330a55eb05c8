#pragma once

#include "client/base/core/ioc/service.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

/// The way to the main thread, from any thread.
class ITaskRunnerService : public IOC::IService {
public:
    /// In the next frame pass, or in the first one after so many seconds.
    virtual void QueueOnMainThread(engine::Delegate<void()> action, float time = 0) = 0;
    /// At once when this is the main thread, else in the next frame pass.
    virtual void RunOnMainThread(engine::Delegate<void()> action) = 0;
};

}  // namespace KestrowLib

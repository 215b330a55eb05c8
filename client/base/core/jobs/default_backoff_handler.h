#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/jobs/i_task_runner_service.h"

namespace KestrowLib {

/// Says whether and when to try again.
class IBackoff {
public:
    virtual ~IBackoff() = default;
    virtual bool IsActive() = 0;
    /// Milliseconds until the next try.
    virtual std::int32_t Delay() = 0;
};

/// Tries registered actions again, each after the delay that its policy asks for. Needs an active container.
class DefaultBackoffHandler {
public:
    DefaultBackoffHandler();

    void Register(std::int32_t id, engine::Delegate<void()> action, std::shared_ptr<IBackoff> backoff);
    /// False when the action is not known or its policy has given up, which also forgets it.
    bool Retry(std::int32_t id);

private:
    struct BackoffData {
        engine::Delegate<void()> action;
        std::shared_ptr<IBackoff> backoff;
    };

    IOC::ServiceBridge<ITaskRunnerService> taskRunner_;
    std::map<std::int32_t, BackoffData> backoffData_;
};

}  // namespace KestrowLib

#include "client/base/core/jobs/default_backoff_handler.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/ioc/active_container.h"

namespace KestrowLib {

DefaultBackoffHandler::DefaultBackoffHandler() : taskRunner_(IOC::ActiveContainer::Resolve<ITaskRunnerService>()) {}

void DefaultBackoffHandler::Register(std::int32_t id, engine::Delegate<void()> action,
                                     std::shared_ptr<IBackoff> backoff) {
    backoffData_[id] = {std::move(action), std::move(backoff)};
}

bool DefaultBackoffHandler::Retry(std::int32_t id) {
    Kestrow::SDK::Diagnostics::CoreLogger::Backoff().Debug()("Retrying action with id: {0}", id);
    const auto found = backoffData_.find(id);
    if (found == backoffData_.end()) return false;
    const auto& [action, backoff] = found->second;
    if (!backoff->IsActive()) {
        backoffData_.erase(found);
        return false;
    }
    taskRunner_->QueueOnMainThread(action, float(backoff->Delay()) * 0.001f);
    return true;
}

}  // namespace KestrowLib

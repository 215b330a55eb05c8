/*
 * Starts the online system: it checks the cloud library, initializes the analytics and messaging
 * features with the outcome, and reports that outcome to the caller. The check has limited time,
 * so a library that never answers can't hold up the start.
 */
#include "client/online/cloud/online_system_service.h"

#include "client/core/extensions/callback_extensions.h"
#include "client/online/analytics/kestrow_analytics.h"
#include "client/online/cloud/online_system_feature.h"
#include "client/online/online_system_logger.h"
#include "engine/tasks/scheduler.h"

namespace Kestrow::SDK::Services::OnlineSystem {

using engine::Task;

void OnlineSystemService::Describe(engine::ClassBuilder<OnlineSystemService>& type) {
    type.Inject(&OnlineSystemService::library_)
        .Inject(&OnlineSystemService::analytics_)
        .Inject(&OnlineSystemService::messaging_);
}

Task<> OnlineSystemService::Start(engine::Delegate<void(bool success)> onReady) {
    Analytics::KestrowAnalytics::Instance();
    const bool isThere = co_await IsLibraryThere();
    OnlineSystemLogger::Service().Info()("Initialize Features");
    for (auto* feature : {dynamic_cast<OnlineSystemFeature*>(&analytics_.Service()),
                          dynamic_cast<OnlineSystemFeature*>(&messaging_.Service())}) {
        // A service behind either bridge need not be an OnlineSystemFeature; the cast then gives
        // null and there is nothing to initialize.
        if (!feature) continue;
        // Called without the library too, because only Initialize ends the waiting state and
        // empties the queue.
        feature->Initialize(isThere);
        OnlineSystemLogger::Service().Info()("Feature is initialized: {0}", feature->IsReady());
    }
    OnlineSystemLogger::Service().Info()("Post Initialize Features");
    // Success speaks of the library alone. It is true even when a feature failed to initialize,
    // which IsReady tells.
    Extensions::SafeInvoke(onReady, isThere);
}

Task<bool> OnlineSystemService::IsLibraryThere() {
    const Task<bool> check = library_->CheckDependencies();
    const std::function<bool()> isOver = [check] { return check.IsDone(); };
    co_await engine::UntilOrAfter(MaxStartSeconds, isOver);
    // The status comes first, as only a task that succeeded has a result to read.
    if (check.Status() == engine::TaskStatus::Succeeded && check.Result()) co_return true;
    OnlineSystemLogger::Service().Error()("The cloud library will not be available: {0}",
                                          check.IsDone() ? "its dependencies are not resolved" : "it doesn't answer");
    co_return false;
}

}  // namespace Kestrow::SDK::Services::OnlineSystem

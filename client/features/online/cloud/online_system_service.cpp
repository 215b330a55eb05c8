/*
 * Asks for the outside library, passes the outcome to the features and then to the caller, and
 * works off queued actions on late frames. Start subscribes to the frames before it waits, so the
 * queue doesn't depend on the library's answer. IsLibraryThere turns failure and silence alike
 * into false, on which the features give up instead of initializing.
 */
#include "client/features/online/cloud/online_system_service.h"

#include "client/base/core/extensions/callback_extensions.h"
#include "client/features/online/analytics/kestrow_analytics.h"
#include "client/features/online/online_system_logger.h"
#include "engine/tasks/scheduler.h"

namespace Kestrow::SDK::Services::OnlineSystem {

using engine::Task;

void OnlineSystemService::Describe(engine::ClassBuilder<OnlineSystemService>& type) {
    type.Inject(&OnlineSystemService::library_)
        .Inject(&OnlineSystemService::update_)
        .Inject(&OnlineSystemService::scenes_)
        .Inject(&OnlineSystemService::analytics_)
        .Inject(&OnlineSystemService::messaging_);
}

Task<> OnlineSystemService::Start(engine::Delegate<void(bool success)> onReady) {
    Analytics::KestrowAnalytics::Instance();
    update_->AddLateListener<&OnlineSystemService::OnLateFrame>(this);
    const bool isThere = co_await IsLibraryThere();
    if (isThere) OnlineSystemLogger::Service().Info()("Initialize Features");
    // A service that isn't an OnlineSystemFeature comes out of the cast as null and is skipped.
    for (OnlineSystemFeature* feature :
         {dynamic_cast<OnlineSystemFeature*>(&analytics_.Service()),
          dynamic_cast<OnlineSystemFeature*>(&messaging_.Service()), static_cast<OnlineSystemFeature*>(&crashReports_)})
        if (feature) isThere ? feature->Initialize(*this) : feature->GiveUp();
    OnlineSystemLogger::Service().Info()("Post Initialize Features");
    Extensions::SafeInvoke(onReady, isThere);
}

Task<bool> OnlineSystemService::IsLibraryThere() {
    const Task<bool> check = library_->CheckDependencies();
    const std::function<bool()> isOver = [check] { return check.IsDone(); };
    // A check that takes 6 seconds counts as no library, even if it succeeds afterwards.
    co_await engine::UntilOrAfter(MaxStartSeconds, isOver);
    // The status is asked first, because after a timeout the check may still be running and has no
    // result to read.
    if (check.Status() == engine::TaskStatus::Succeeded && check.Result()) co_return true;
    OnlineSystemLogger::Service().Error()("The cloud library will not be available: {0}",
                                          check.IsDone() ? "its dependencies are not resolved" : "it doesn't answer");
    co_return false;
}

/// Each is taken out before it is handled: one that fails keeps up nobody, and one may queue another.
void OnlineSystemService::OnLateFrame(float) {
    if (actions_.empty() || !scenes_->GetCurrentScene()) return;
    // The copy lets the body erase from actions_ and lets an action queue another without
    // disturbing the loop. It also keeps an erased action alive while it is processed. What is
    // queued meanwhile waits for a later frame.
    for (const auto& action : std::vector(actions_)) {
        try {
            // One that isn't ready stays queued and doesn't hold up those behind it.
            if (!action->IsReady()) continue;
            std::erase(actions_, action);
            action->CanProcess() ? action->Process() : action->Ignore();
        } catch (...) {
            // IsReady may throw before the erase above; without this line the action would be
            // tried again on the next frame.
            std::erase(actions_, action);
            OnlineSystemLogger::Service().Fatal(std::current_exception())("What came from outside can't be handled");
        }
    }
}

}  // namespace Kestrow::SDK::Services::OnlineSystem

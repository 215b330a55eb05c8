#include "client/base/core/behaviour/update_handlers.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "client/base/core/behaviour/actor_singleton.h"
#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/diagnostics/script_profiler.h"
#include "engine/console/console.h"

namespace KestrowLib {
namespace {

using Handlers = std::vector<engine::Ref<IUpdateHandler>>;
using Handle = void (IUpdateHandler::*)();

/// The handlers of one priority: as they are registered, and as the pass that runs now sees them.
struct HandlerList {
    Handlers registered;
    std::shared_ptr<const Handlers> running = std::make_shared<Handlers>();
    bool refresh = false;
    bool sort = false;

    void Add(IUpdateHandler& handler) {
        if (std::find(registered.begin(), registered.end(), &handler) != registered.end()) return;
        registered.push_back(&handler);
        refresh = true;
    }
    void Remove(const IUpdateHandler& handler) {
        if (std::erase(registered, &handler)) refresh = true;
    }
    void Rebuild() {
        if (!std::exchange(refresh, false)) return;
        std::erase_if(registered, [](const auto& handler) { return !handler; });
        Handlers handlers = registered;
        const auto comesFirst = [](const auto& a, const auto& b) { return a->GetUpdateOrder() > b->GetUpdateOrder(); };
        if (std::exchange(sort, false)) std::stable_sort(handlers.begin(), handlers.end(), comesFirst);
        running = std::make_shared<const Handlers>(std::move(handlers));
    }
};

void Run(const std::shared_ptr<const Handlers>& handlers, Handle handle) {
    for (const auto& handler : *handlers) {
        if (!handler) continue;
        try {
            if (handler->CanUpdate()) ((*handler).*handle)();
        } catch (...) {
            KWLog::W(CommonLogCategories::Core)("UpdateHandler broken: Error: {0}", std::current_exception());
            KWLog::W(CommonLogCategories::Core)("Checking if handler is alife {0}",
                                                handler ? engine::ShortTypeName(typeid(*handler.Get())) : "");
            if (!handler)
                KWLog::W(CommonLogCategories::Core)("Dead man tell no tales, removing handler. Reason: {0}",
                                                    "handler is null");
            engine::LogException(std::current_exception());
        }
    }
}

struct HandlerPass {
    HandlerList priority, normal;

    void RunAll(Handle handle) {
        normal.Rebuild();
        priority.Rebuild();
        Run(priority.running, handle);
        Run(normal.running, handle);
    }
};

}  // namespace

/// Carries the passes from the first registration on.
class UpdateHandlersCarrier : public Kestrow::SDK::Behaviour::ActorSingleton<UpdateHandlersCarrier> {
public:
    HandlerPass frame, late;

protected:
    void Frame() override {
        using namespace Kestrow::SDK::Profiling;
        const auto stat = ScriptProfiler::Scope<GameController::IUpdateHandlerStat>();
        frame.RunAll(&IUpdateHandler::HandleUpdate);
    }
    void LateFrame() override { late.RunAll(&IUpdateHandler::HandleLateUpdate); }
};

void UpdateHandlers::Register(IUpdateHandler& handler, bool late, bool priority, bool sort) {
    UpdateHandlersCarrier* carrier = UpdateHandlersCarrier::Instance();
    if (!carrier) return;
    HandlerPass& pass = late ? carrier->late : carrier->frame;
    HandlerList& chosen = priority ? pass.priority : pass.normal;
    HandlerList& other = priority ? pass.normal : pass.priority;
    chosen.Add(handler);
    other.Remove(handler);
    for (HandlerList* list : {&pass.priority, &pass.normal}) list->sort = sort && list->refresh;
}

void UpdateHandlers::UnregisterUpdateCallback(IUpdateHandler& handler, bool late) {
    UpdateHandlersCarrier* carrier = UpdateHandlersCarrier::Instance();
    if (!carrier) return;
    HandlerPass& pass = late ? carrier->late : carrier->frame;
    pass.priority.Remove(handler);
    pass.normal.Remove(handler);
}

}  // namespace KestrowLib

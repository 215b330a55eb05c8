/*
 * Calls registered handlers from the frame pass and the late pass of one singleton, which keeps a
 * separate list for each. A handler joins the end of its list, and a pass first drops the
 * references whose handler is gone, then calls the others in the order they registered.
 * GetUpdateOrder is not consulted here.
 */
#include "client/core/behaviour/update_handlers.h"

#include <algorithm>

#include "client/core/diagnostics/kw_log.h"

namespace KestrowLib {

void UpdateHandlers::RegisterUpdateCallback(IUpdateHandler& handler, bool late) {
    UpdateHandlers* carrier = Instance();
    if (!carrier) return;
    Handlers& handlers = late ? carrier->late_ : carrier->frame_;
    if (std::find(handlers.begin(), handlers.end(), &handler) == handlers.end()) handlers.push_back(&handler);
}

void UpdateHandlers::Run(Handlers& handlers, void (IUpdateHandler::*handle)()) {
    std::erase_if(handlers, [](const auto& handler) { return !handler; });
    // The count is fixed up front, so a handler that registers during the pass waits for the next
    // one; indexing stays valid even if that push_back reallocates the vector.
    for (std::size_t i = 0, count = handlers.size(); i < count; ++i) {
        try {
            // Looked up again although dead entries were just erased, because a handler called
            // earlier in this pass may have destroyed this one.
            IUpdateHandler* handler = handlers[i].Get();
            if (handler && handler->CanUpdate()) (handler->*handle)();
        } catch (...) {
            KWLog::W(CommonLogCategories::Core)("UpdateHandler broken: Error: {0}", std::current_exception());
        }
    }
}

}  // namespace KestrowLib

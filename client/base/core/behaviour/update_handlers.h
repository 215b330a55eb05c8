#pragma once

#include "engine/base/tracked.h"

namespace KestrowLib {

/// Takes part in every frame, see UpdateHandlers.
class IUpdateHandler : public virtual engine::Tracked {
public:
    virtual void HandleUpdate() = 0;
    virtual void HandleLateUpdate() = 0;
    /// Where handlers are sorted, the highest comes first.
    virtual int GetUpdateOrder() const = 0;
    /// Asked before each call.
    virtual bool CanUpdate() const = 0;
};

/// Calls handlers in the frame pass or in the late pass: those with priority first, each kind in the order of its
/// registrations. What one throws is logged. Changes show from the next pass on; a handler that dies is never called
/// again. Nothing happens while the game isn't playing.
class UpdateHandlers {
public:
    /// In the pass it has the priority that it got last. With `sort` the lists of the pass that are due to change are
    /// sorted by update order, unless somebody registers without it before they do.
    static void RegisterUpdateCallback(IUpdateHandler& handler, bool late = false, bool sort = false) {
        Register(handler, late, false, sort);
    }
    static void RegisterUpdateCallbackPriotity(IUpdateHandler& handler, bool late = false, bool sort = false) {
        Register(handler, late, true, sort);
    }
    static void UnregisterUpdateCallback(IUpdateHandler& handler, bool late);
    /// From both passes.
    static void UnregisterUpdateCallback(IUpdateHandler& handler) {
        UnregisterUpdateCallback(handler, true);
        UnregisterUpdateCallback(handler, false);
    }

private:
    static void Register(IUpdateHandler& handler, bool late, bool priority, bool sort);
};

}  // namespace KestrowLib

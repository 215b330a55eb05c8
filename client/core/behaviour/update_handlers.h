#pragma once

#include <vector>

#include "client/core/behaviour/actor_singleton.h"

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

/// Calls the handlers that registered for the frame pass or the late pass, in that order. What one throws is logged.
class UpdateHandlers : public Kestrow::SDK::Behaviour::ActorSingleton<UpdateHandlers> {
public:
    /// From the next pass on, until the handler dies. A second time changes nothing.
    static void RegisterUpdateCallback(IUpdateHandler& handler, bool late = false);

protected:
    void Frame() override { Run(frame_, &IUpdateHandler::HandleUpdate); }
    void LateFrame() override { Run(late_, &IUpdateHandler::HandleLateUpdate); }

private:
    using Handlers = std::vector<engine::Ref<IUpdateHandler>>;
    static void Run(Handlers& handlers, void (IUpdateHandler::*handle)());

    Handlers frame_, late_;
};

}  // namespace KestrowLib

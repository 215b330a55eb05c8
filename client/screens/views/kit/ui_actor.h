#pragma once

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/diagnostics/core_logger.h"

namespace Kestrow::SDK::UI {

/// Base of the kit's components: an actor whose faults stand under "UI" in the log.
class UIActor : public Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<UIActor>& type);

protected:
    Diagnostics::Category& LogCategory() const override { return Diagnostics::CoreLogger::UI(); }
};

}  // namespace Kestrow::SDK::UI

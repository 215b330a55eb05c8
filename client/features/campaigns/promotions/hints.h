#pragma once

#include "client/base/core/events/managed_event.h"

namespace KestrowLib {

/// A campaign has a hint for the player. Told by the command service; whoever knows the place that it is about may show
/// it there. Also comes as a toast.
struct HintMessageEvent : Events::IManagedEvent {
    explicit HintMessageEvent(std::string message) : Message(std::move(message)) {}
    const std::string Message;
};

}  // namespace KestrowLib

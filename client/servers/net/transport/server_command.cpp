/*
 * Stamps a command with the time of its construction and looks up the "params" in its event.
 */
#include "client/servers/net/transport/server_command.h"

#include "client/base/core/extensions/time_utils.h"

namespace KestrowLib {

ServerCommand::ServerCommand(std::string name, engine::MultiplayerEventPtr clientEvent)
    : name_(std::move(name)), clientEvent_(std::move(clientEvent)), receivedTime_(TimeUtils::CurrentTimeMillis()) {}

engine::GameServerObject ServerCommand::Params() const {
    const auto* params = clientEvent_ ? clientEvent_->parameters.Find<engine::GameServerObject>("params") : nullptr;
    // No event and no "params" look the same to the caller: an object made from nullptr.
    return params ? *params : nullptr;
}

}  // namespace KestrowLib

#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "client/base/core/neighbours/i_server_events.h"
#include "engine/net/multiplayer_event.h"

namespace KestrowLib {

/// Something that the game server sent, or that happened to the connection with it. Copies are cheap and may be kept.
class ServerCommand {
public:
    /// Received now.
    explicit ServerCommand(std::string name, engine::MultiplayerEventPtr clientEvent = nullptr);

    /// The name of the event, or for the response of an extension its "cmd".
    const std::string& Name() const { return name_; }
    /// None for a command that this client made up.
    const engine::MultiplayerEventPtr& ClientEvent() const { return clientEvent_; }
    /// Milliseconds since 1970, UTC.
    std::int64_t ReceivedTime() const { return receivedTime_; }

    engine::GameServerRoomPtr Room() const { return clientEvent_ ? clientEvent_->room : nullptr; }
    engine::GameServerUserPtr User() const { return clientEvent_ ? clientEvent_->user : nullptr; }
    /// The "params" of an extension's response, or none.
    engine::GameServerObject Params() const;

private:
    std::string name_;
    engine::MultiplayerEventPtr clientEvent_;
    std::int64_t receivedTime_;
};

/// How a request ended that waited for its answer.
struct AsyncExtensionRequestResult {
    static constexpr const char* TimeOut = "TimeOut";
    /// The same request was waiting already; this one was not sent.
    static constexpr const char* Repeated = "Repeated";

    /// What the server answered, be it good or bad; none when there is an error.
    std::optional<ServerCommand> Result = std::nullopt;
    std::string Error = {};

    bool Success() const { return Result.has_value(); }
};

using ExtensionRequestCallback = engine::Delegate<void(const AsyncExtensionRequestResult&)>;

}  // namespace KestrowLib

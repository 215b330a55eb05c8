#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "client/base/core/neighbours/i_server_events.h"
#include "client/base/core/react/event.h"
#include "client/servers/net/transport/server_command.h"
#include "engine/net/i_multiplayer_client.h"

namespace KestrowLib {

enum class CurrencyType : int;

/// A mode of the game client.
class IGameMode : public virtual engine::Tracked {};

/// Has listeners that are registered anew after each scene travel.
class IGameServerService : public virtual engine::Tracked {
public:
    virtual void RegisterServerCommands() = 0;
};

/// Owns the connection to the game server: everything that arrives becomes a ServerCommand for those who listen, and
/// every request leaves here. Most code talks to IGameServerClient instead.
class IGameServerTransport : public IServerEvents {
public:
    /// Another one after each lost connection, so ask every time.
    virtual engine::IMultiplayerClient& Client() = 0;
    bool IsConnected() { return Client().IsConnected(); }
    bool IsLoggedIn() { return Client().MySelf() != nullptr; }
    /// Goes on with a fresh client. Listeners, waiting requests and clocks stay.
    virtual void Reset() = 0;
    /// For the end of the program: nothing is received any more.
    virtual void Shutdown() = 0;

    /// Set by the game client while the app comes back from the background: requests without a connection then wait
    /// until the session goes on or the next login, and silence of the server means nothing. Those that still wait at
    /// its end are dropped.
    virtual bool IsPauseInProgress() const = 0;
    virtual void SetIsPauseInProgress(bool isInProgress) = 0;
    /// An answer to a ping took 300 ms or more.
    virtual Kestrow::SDK::React::Event<>& OnHighLag() = 0;

    // Requests. Without a connection they are held or refused, and the answer is false for a refused one.

    virtual bool SendExtensionRequest(const engine::MultiplayerRequest& request) = 0;
    virtual bool SendExtensionRequest(const std::string& cmd, const engine::GameServerObject& parameters) = 0;
    /// Bound to the room joined last.
    virtual bool SendRoomExtensionRequest(const std::string& cmd, const engine::GameServerObject& parameters) = 0;
    /// Waits for the answer to a request of this name, see ServerCommandQueue::AddRequest. When it answers false the
    /// request must not be sent.
    virtual bool AddHandler(const std::string& cmd, ExtensionRequestCallback callback) = 0;
    /// For a request that is bound to the room.
    virtual bool AddHandler(const std::string& cmd, std::int32_t roomId, ExtensionRequestCallback callback) = 0;

    virtual void RequestRoomJoin(const std::string& roomName, const std::string& password) = 0;
    virtual void RequestRoomJoinAsSpectator(const std::string& roomName, const std::string& password) = 0;

    virtual void RegisterServerCommands() = 0;
    virtual void RegisterService(IGameServerService& service) = 0;

    // Clocks, in milliseconds

    /// To be called when a login is sent: half of the time to its answer is the latency.
    virtual void OnLoginRequest() = 0;
    /// This device's clock less the server's, as "lobby.timeserver" told it.
    virtual std::int64_t TimeOffset() const = 0;
    virtual float TimeOffsetSeconds() const = 0;
    /// A time stamp of the server on this device's clock, after the login's exchange.
    virtual std::int64_t ConvertToLocalTimeInMiliSeconds(std::int64_t date) const = 0;

    // Players

    virtual std::int64_t GetPlayerKestrowId() const = 0;
    virtual std::string GetPlayerNickName() const = 0;
    virtual std::string GetPlayerName() = 0;
    /// The backend's id of a user in the room joined last.
    virtual std::int64_t GetKestrowId(std::int32_t playerId) = 0;
    virtual std::int64_t GetKestrowId(const engine::GameServerUserPtr& user) const = 0;
    virtual bool HasEnoughCurrency(CurrencyType currency, std::int64_t amount) const = 0;
    virtual std::int64_t CurrencyAmount(CurrencyType currency) const = 0;
    virtual std::shared_ptr<IGameMode> GetGameMode(std::int32_t id) const = 0;
};

}  // namespace KestrowLib

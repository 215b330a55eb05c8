#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/net/multiplayer_event.h"
#include "engine/net/multiplayer_request.h"

namespace engine {

/// The player's connection to a game server: login, rooms, variables, and requests to the game's code on the server.
///
/// Listeners run nowhere but inside ProcessEvents(). What a user or room holds is already up to date when a listener
/// hears of it. A listener may let go of the client that is calling it: the client then falls silent and goes once
/// ProcessEvents() returns.
class IMultiplayerClient {
public:
    using Listener = Delegate<void(const MultiplayerEventPtr&)>;
    enum class LogLevel { Debug, Info, Warning, Error };

    virtual ~IMultiplayerClient() = default;

    virtual std::string Version() const = 0;

    /// Starts to connect; "connection" tells how it went. Throws an EngineException when it can't even start.
    virtual void Connect(const std::string& host, int port) = 0;
    virtual bool IsConnected() const = 0;
    /// "connectionLost" follows at the next ProcessEvents().
    virtual void Disconnect() = 0;
    /// Ends the connection without a further event.
    virtual void DestroySocket() = 0;

    virtual std::string CurrentIp() const = 0;
    virtual int Port() const = 0;
    /// The zone of the last login.
    virtual std::string Zone() const = 0;

    /// For the types in multiplayer_events. Listeners of one type run in the order in which they were added.
    virtual void AddListener(std::string_view type, Listener listener) = 0;
    /// The log's listeners, too.
    virtual void RemoveAllListeners() = 0;
    /// The client's own lines of this level and above, each an event of the type "log" with a text "message". They
    /// never hold what is sent at login or with a command.
    virtual void AddLogListener(LogLevel level, Listener listener) = 0;

    /// Takes in what has arrived and tells the listeners.
    virtual void ProcessEvents() = 0;

    /// Does nothing but write a log line while there is no connection.
    virtual void Send(const MultiplayerRequest& request) = 0;

    /// None until logged in.
    virtual GameServerUserPtr MySelf() const = 0;
    /// None when the player has left it.
    virtual GameServerRoomPtr LastJoinedRoom() const = 0;
    virtual bool HasRoomGroup(std::string_view groupId) const = 0;
    virtual std::vector<GameServerRoomPtr> RoomsOfGroup(std::string_view groupId) const = 0;

    /// Asks the server for a sign of life every so many seconds; each answer is a "pingPong". Ends with the connection.
    virtual void EnableLagMonitor(double seconds) = 0;
    virtual bool IsLagMonitorRunning() const = 0;
};

/// Makes the clients. After "connectionLost" one may connect again or take a new one.
class IMultiplayerClientFactory {
public:
    virtual ~IMultiplayerClientFactory() = default;
    virtual std::shared_ptr<IMultiplayerClient> Create() = 0;
};

}  // namespace engine

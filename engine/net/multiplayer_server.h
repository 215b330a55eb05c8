#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/net/frame_channel.h"
#include "engine/net/i_server_extension.h"
#include "engine/net/steady_clock.h"

namespace engine {

class SocketChannel;
class SocketListener;

struct MultiplayerServerSettings {
    /// Listen for TCP connections on the loopback interface. Without it only MemoryConnector() leads here.
    bool listens = true;
    /// 0 takes any free port, see MultiplayerServer::Port().
    int port = 0;
    SteadyClock clock = SystemSteadyTime;

    std::size_t maxConnections = 1000;
    std::size_t maxRequestBytes = 64 * 1024;
    /// For a connection that doesn't log in, and for one from which nothing comes any more.
    std::chrono::milliseconds loginTimeout{30'000};
    std::chrono::milliseconds silenceTimeout{30'000};
    /// How long a user stays whose line broke, so that its client can go on over a new one as if nothing had happened.
    /// With 0 the user is gone at once.
    std::chrono::seconds resumeTime{0};

    /// Gets a line when the game's code throws; it names the command, but nothing that came with it.
    std::function<void(const std::string& line)> log = {};
};

/// What a test can make the server do wrong.
struct MultiplayerServerFaults {
    /// New connections are closed at once.
    bool refusesConnections = false;
    /// Connections stay open, but nothing is read or answered.
    bool isStalled = false;
    bool ignoresPings = false;
    /// Nobody hears of their own variables, or of the rooms that they join.
    bool hidesVariables = false, hidesRooms = false;
    /// Asked for each extension response: how late it goes out, nothing to lose it.
    std::function<std::optional<std::chrono::milliseconds>(const GameServerUser& user, const std::string& command)>
        delay;
};

/// The server for the clients of MultiplayerClientFactory: connections, logins, users, rooms and their variables. The
/// game itself is an IServerExtension.
///
/// Has no thread of its own: all happens inside Pump(), so a test can run server and clients in turn. A program that
/// does nothing else calls WaitForActivity() between two pumps.
///
/// Users and rooms are read through the shared records and changed only through the server, which tells the clients.
class MultiplayerServer {
public:
    /// Throws an EngineException when the port can't be had.
    explicit MultiplayerServer(IServerExtension& extension, MultiplayerServerSettings settings = {});
    ~MultiplayerServer();

    int Port() const;
    /// Leads clients of this very thread here, with the same frames but without sockets. Ends with the server.
    OpenChannel MemoryConnector();

    void Pump();
    /// Returns when something arrives, at the latest after this time.
    void WaitForActivity(std::chrono::milliseconds atMost);

    // Users

    GameServerUserPtr FindUser(std::string_view name) const;
    /// A user without a connection, played by the server. Everybody sees it like the others.
    GameServerUserPtr AddBot(const std::string& name);
    /// Ends the connection of the user, if it has one, after telling the extension.
    void RemoveUser(const GameServerUser& user);

    /// Who gets to know the variables of a user: everybody in its rooms, or the user alone.
    enum class Audience { Rooms, Owner };
    void SetUserVariables(const GameServerUser& user, const GameServerObject& changes,
                          Audience audience = Audience::Rooms);

    // Rooms

    /// For a game room `maxUsers` is the number of seats.
    GameServerRoomPtr CreateRoom(const std::string& name, const std::string& groupId, bool isGame,
                                 std::int32_t maxUsers, GameServerObject variables = {});
    GameServerRoomPtr FindRoom(std::string_view name) const;
    /// Clients can follow this group also while it has no rooms.
    void AddGroup(const std::string& groupId) { groups_.insert(groupId); }
    /// Those who follow the old group no longer see the room, and those of the new one do.
    void MoveRoom(const GameServerRoom& room, const std::string& groupId);
    /// The mark that outsiders see. Whom it lets in is the game's matter.
    void SetRoomLocked(const GameServerRoom& room, bool isLocked);
    /// Its users leave it first.
    void RemoveRoom(const GameServerRoom& room);

    /// False, and a "roomJoinError" for the user, when the room is full. A user can be in several rooms: let it leave
    /// the old one first. Spectators don't take a seat.
    bool JoinRoom(const GameServerUser& user, const GameServerRoom& room, bool asSpectator = false);
    void LeaveRoom(const GameServerUser& user, const GameServerRoom& room);

    /// One update for all of them, in this order.
    void SetRoomVariables(const GameServerRoom& room, const GameServerObject& changes);

    // Messages

    /// An extension response: the answer to a request of the same name, or an event of the game. Clients take the
    /// answer to a request bound to a room only when it names the room; params of none are left out.
    void Send(const GameServerUser& user, const std::string& command, const GameServerObject& params,
              const GameServerRoomPtr& room = nullptr);
    void SendToRoom(const GameServerRoomPtr& room, const std::string& command, const GameServerObject& params);
    void SendRoomJoinError(const GameServerUser& user, std::int16_t errorCode, const std::string& message);
    void SendAdminMessage(const GameServerUser& user, const std::string& message);

    // Faults

    MultiplayerServerFaults faults;
    /// Cuts the line without a word. The extension hears of it at the next pump.
    void Cut(const GameServerUser& user);
    /// A frame with any content, sound or not, however long.
    void SendFrame(const GameServerUser& user, Frame content);

private:
    using Milliseconds = std::chrono::milliseconds;
    using Channels = std::vector<std::unique_ptr<IFrameChannel>>;
    struct Connection;
    using ConnectionPtr = std::shared_ptr<Connection>;
    struct Member {
        GameServerUserPtr user;
        ConnectionPtr connection;  // none for a bot, and for a user on its way out
    };

    void Accept();
    void Admit(std::unique_ptr<IFrameChannel> channel, SocketChannel* socket);
    void Serve(const ConnectionPtr& connection);
    void Close(Connection& connection);
    ConnectionPtr FindConnection(const GameServerUser& user) const;

    bool Handle(const ConnectionPtr& connection, const Frame& frame);
    void OnLogin(const ConnectionPtr& connection, const GameServerObject& content);
    void OnLogout(const ConnectionPtr& connection, const GameServerObject& content);
    void OnRequest(const ConnectionPtr& connection, const GameServerObject& content);
    void OnPing(const ConnectionPtr& connection, const GameServerObject& content);
    void OnResume(const ConnectionPtr& connection, const GameServerObject& content);
    void OnSubscribeGroup(const ConnectionPtr& connection, const GameServerObject& content);
    void OnUnsubscribeGroup(const ConnectionPtr& connection, const GameServerObject& content);
    void RefuseGroup(Connection& connection, const std::string& group, bool subscribes, const std::string& message);
    void Ask(const std::string& what, const std::function<void()>& call);

    GameServerUserPtr AddUser(const std::string& name, ConnectionPtr connection);
    void Forget(const GameServerUser& leaving);

    void SendResponse(const GameServerUser& user, const std::string& command, Frame frame);
    void SendDelayed();
    void SendToUsers(const GameServerRoom& room, const Frame& frame);
    /// To those who follow its group without being in it.
    void SendToFollowers(const GameServerRoom& room, const Frame& frame);
    bool IsFollowedBy(const Connection& connection, const GameServerRoom& room) const;
    void TellFollowers(const GameServerRoom& room);

    IServerExtension& extension_;
    MultiplayerServerSettings settings_;
    std::unique_ptr<SocketListener> listener_;
    std::shared_ptr<Channels> memoryArrivals_;
    std::vector<ConnectionPtr> connections_;
    std::map<std::int32_t, Member> members_;
    std::map<std::int32_t, std::shared_ptr<GameServerRoom>> rooms_;
    std::set<std::string, std::less<>> groups_;
    std::multimap<Milliseconds, std::pair<std::int32_t, Frame>> delayed_;
    std::int32_t lastId_ = 0;
};

}  // namespace engine

#include "engine/net/multiplayer_server.h"

#include <openssl/rand.h>
#include <poll.h>

#include <algorithm>
#include <set>

#include "engine/base/errors.h"
#include "engine/net/frame_history.h"
#include "engine/net/memory_channel.h"
#include "engine/net/server_message.h"
#include "engine/net/socket_listener.h"

namespace engine {

namespace {

Frame RandomBytes() {
    Frame bytes(32);
    if (RAND_bytes(bytes.data(), int(bytes.size())) != 1) throw EngineException("No random bytes for a login");
    return bytes;
}

bool IsSameSecret(const Frame& a, const Frame& b) {
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

GameServerObject Describe(const GameServerUser& user, std::int32_t roomId) {
    const auto playerId = user.playerIds.find(roomId);
    return {{"id", user.id},
            {"name", user.name},
            {"admin", user.isAdmin},
            {"player", playerId == user.playerIds.end() ? 0 : playerId->second},
            {"vars", user.variables}};
}

/// Outsiders don't get to know who is in it.
GameServerObject Describe(const GameServerRoom& room, bool withUsers) {
    GameServerArray users;
    if (withUsers) {
        for (const auto& [id, user] : room.users) users.Add(Describe(*user, room.id));
    }
    return {{"id", room.id},
            {"name", room.name},
            {"group", room.groupId},
            {"game", room.isGame},
            {"max", room.maxUsers},
            {"count", std::int32_t(room.users.size())},
            {"locked", room.hasPassword},
            {"users", users},
            {"vars", room.variables}};
}

Frame Encode(ServerAction action, GameServerObject content = {}) {
    return ServerMessage{action, std::move(content)}.Encode();
}

Frame EncodeResponse(const std::string& command, const GameServerObject& params, const GameServerRoomPtr& room) {
    GameServerObject content{{"cmd", command}};
    if (params) content.Put("params", params);
    if (room) content.Put("room", room->id);
    return Encode(ServerAction::Response, std::move(content));
}

Frame EncodeError(ServerAction action, std::int16_t code, const std::string& message) {
    return Encode(action, {{"code", code}, {"message", message}});
}

/// The lowest free number; -1 for a spectator, 0 where there are no players, nothing when all seats are taken.
std::optional<std::int32_t> FindPlayerId(const GameServerRoom& room, bool asSpectator) {
    if (asSpectator) return -1;
    if (!room.isGame) return int(room.users.size()) < room.maxUsers ? std::optional(0) : std::nullopt;
    for (std::int32_t playerId = 1; playerId <= room.maxUsers; ++playerId) {
        const auto sitsHere = [&](const auto& entry) { return entry.second->playerIds.at(room.id) == playerId; };
        if (std::none_of(room.users.begin(), room.users.end(), sitsHere)) return playerId;
    }
    return std::nullopt;
}

void ApplyChanges(const GameServerObject& changes, GameServerObject& variables) {
    for (const auto& [name, value] : changes) variables.Put(name, value);
}

}  // namespace

bool LoginAttempt::KnowsPassword(std::string_view password) const {
    return IsSameSecret(proof, ProvePassword(password, nonce, user, zone));
}

struct MultiplayerServer::Connection {
    std::unique_ptr<IFrameChannel> channel;
    SocketChannel* socket = nullptr;  // the channel, when it is one to wait for
    Milliseconds deadline{};
    Frame nonce;
    GameServerUserPtr user;  // none until logged in
    std::set<std::string> groups;

    // Only with a time to resume
    Frame resumeKey;
    FrameHistory sent;
    std::int32_t received = 0;
    bool isSuspended = false;

    void Send(Frame frame) {
        if (!resumeKey.empty() && !frame.empty() && IsWithinSession(ServerAction(frame[0]))) sent.Add(frame);
        channel->Send(std::move(frame));
    }
    void Welcome() {
        nonce = RandomBytes();
        Send(Encode(ServerAction::Welcome, {{"nonce", nonce}}));
    }
    bool IsClosed() const { return channel->GetState() == IFrameChannel::State::Closed; }
};

MultiplayerServer::MultiplayerServer(IServerExtension& extension, MultiplayerServerSettings settings)
    : extension_(extension), settings_(std::move(settings)), memoryArrivals_(std::make_shared<Channels>()) {
    if (settings_.listens) listener_ = std::make_unique<SocketListener>(settings_.port);
}

MultiplayerServer::~MultiplayerServer() = default;

int MultiplayerServer::Port() const { return listener_ ? listener_->Port() : 0; }

OpenChannel MultiplayerServer::MemoryConnector() {
    return [server = std::weak_ptr(memoryArrivals_)](const std::string&, int) {
        auto [near, far] = MemoryChannel::Connect();
        if (const auto arrivals = server.lock()) arrivals->push_back(std::move(far));
        return std::move(near);  // with nobody at its far end it reads as closed
    };
}

void MultiplayerServer::Pump() {
    if (faults.isStalled) return;
    Accept();
    SendDelayed();
    for (std::size_t i = 0; i < connections_.size(); ++i) Serve(ConnectionPtr(connections_[i]));
    std::erase_if(connections_,
                  [](const ConnectionPtr& connection) { return !connection->user && connection->IsClosed(); });
}

void MultiplayerServer::WaitForActivity(Milliseconds atMost) {
    std::vector<pollfd> polled;
    if (listener_) polled.push_back({listener_->Handle(), POLLIN, 0});
    for (const auto& connection : connections_) {
        if (!connection->socket) continue;
        const int events = POLLIN | (connection->socket->WantsToWrite() ? POLLOUT : 0);
        polled.push_back({connection->socket->Handle(), short(events), 0});
    }
    ::poll(polled.data(), polled.size(), int(atMost.count()));
}

// Connections

void MultiplayerServer::Accept() {
    while (auto channel = listener_ ? listener_->Accept(settings_.maxRequestBytes) : nullptr) {
        auto* socket = channel.get();
        Admit(std::move(channel), socket);
    }
    for (auto& channel : std::exchange(*memoryArrivals_, {})) Admit(std::move(channel), nullptr);
}

void MultiplayerServer::Admit(std::unique_ptr<IFrameChannel> channel, SocketChannel* socket) {
    if (faults.refusesConnections || connections_.size() >= settings_.maxConnections) return;
    auto connection = std::make_shared<Connection>();
    connection->channel = std::move(channel);
    connection->socket = socket;
    connection->deadline = settings_.clock() + settings_.loginTimeout;
    connection->Welcome();
    connections_.push_back(std::move(connection));
}

void MultiplayerServer::Serve(const ConnectionPtr& connection) {
    const bool isClosed = connection->IsClosed();
    for (const Frame& frame : connection->channel->Receive()) {
        if (!Handle(connection, frame)) return Close(*connection);
        if (connection->user) connection->deadline = settings_.clock() + settings_.silenceTimeout;
    }
    if (isClosed && !connection->isSuspended) {
        if (!connection->user || connection->resumeKey.empty()) return Close(*connection);
        connection->isSuspended = true;
        connection->deadline = settings_.clock() + settings_.resumeTime;
    }
    if (settings_.clock() > connection->deadline) Close(*connection);
}

void MultiplayerServer::Close(Connection& connection) {
    connection.channel->Close();
    if (const auto user = connection.user) Forget(*user);
}

bool MultiplayerServer::Handle(const ConnectionPtr& connection, const Frame& frame) {
    using Server = MultiplayerServer;
    static const std::map<ServerAction, void (Server::*)(const ConnectionPtr&, const GameServerObject&)> handlers = {
        {ServerAction::Login, &Server::OnLogin},
        {ServerAction::Logout, &Server::OnLogout},
        {ServerAction::Request, &Server::OnRequest},
        {ServerAction::Ping, &Server::OnPing},
        {ServerAction::Resume, &Server::OnResume},
        {ServerAction::SubscribeGroup, &Server::OnSubscribeGroup},
        {ServerAction::UnsubscribeGroup, &Server::OnUnsubscribeGroup},
    };
    const auto message = ServerMessage::Decode(frame);
    const auto handler = message ? handlers.find(message->action) : handlers.end();
    if (handler == handlers.end()) return false;
    const bool needsUser = IsWithinSession(message->action) || message->action == ServerAction::Logout;
    if (connection->user ? message->action == ServerAction::Login : needsUser) return false;
    connection->received += IsWithinSession(message->action);
    try {
        (this->*handler->second)(connection, message->content);
        return true;
    } catch (const InvalidCastException&) {
        return false;  // a message without what it must have
    }
}

void MultiplayerServer::OnLogin(const ConnectionPtr& connection, const GameServerObject& content) {
    const LoginAttempt attempt{content.GetString("user"), content.GetString("zone"), content.GetObject("params"),
                               std::exchange(connection->nonce, {}), content.Get<Frame>("proof")};
    LoginAnswer answer{500, "Internal error"};
    Ask("login", [&] { answer = extension_.OnLogin(attempt); });
    connection->Welcome();
    if (answer.errorCode != 0) {
        return connection->Send(EncodeError(ServerAction::LoginRefused, answer.errorCode, answer.errorMessage));
    }
    const std::string& name = answer.name.empty() ? attempt.user : answer.name;
    if (const auto earlier = FindUser(name); earlier && FindConnection(*earlier)) RemoveUser(*earlier);
    const auto user = AddUser(name, connection);
    user->isAdmin = answer.isAdmin;
    connection->user = user;
    GameServerObject welcome{{"user", Describe(*user, 0)}, {"data", answer.data}};
    if (settings_.resumeTime.count() > 0) {
        connection->resumeKey = RandomBytes();
        connection->sent = {};
        connection->received = 0;
        welcome.Put("key", connection->resumeKey).Put("seconds", std::int32_t(settings_.resumeTime.count()));
    }
    connection->Send(Encode(ServerAction::LoggedIn, std::move(welcome)));
    Ask("login", [&] { extension_.OnUserLoggedIn(user); });
}

void MultiplayerServer::OnLogout(const ConnectionPtr& connection, const GameServerObject&) {
    Forget(*connection->user);
    connection->deadline = settings_.clock() + settings_.loginTimeout;
    connection->Welcome();
    connection->Send(Encode(ServerAction::LoggedOut));
}

void MultiplayerServer::OnRequest(const ConnectionPtr& connection, const GameServerObject& content) {
    const auto user = connection->user;
    const auto command = content.GetString("cmd");
    const auto params = content.GetObject("params");
    const auto* roomId = content.Find<std::int32_t>("room");
    const auto room = roomId ? rooms_.find(*roomId) : rooms_.end();
    const bool isInside = room != rooms_.end() && room->second->FindUser(user->id);
    Ask(command,
        [&] { extension_.OnRequest(user, command, params, isInside ? GameServerRoomPtr(room->second) : nullptr); });
}

void MultiplayerServer::OnPing(const ConnectionPtr& connection, const GameServerObject& content) {
    if (!faults.ignoresPings) connection->Send(Encode(ServerAction::Pong, {{"t", content.GetLong("t")}}));
}

/// The session of a line that broke takes over the new one.
void MultiplayerServer::OnResume(const ConnectionPtr& connection, const GameServerObject& content) {
    const auto& key = content.Get<Frame>("key");
    const auto found = std::find_if(connections_.begin(), connections_.end(), [&](const ConnectionPtr& other) {
        return other->user && !other->resumeKey.empty() && IsSameSecret(other->resumeKey, key);
    });
    const auto missed = found == connections_.end() ? std::nullopt : (*found)->sent.After(content.GetInt("received"));
    if (!missed) return connection->Send(Encode(ServerAction::ResumeRefused));
    Connection& session = **found;
    std::swap(session.channel, connection->channel);
    std::swap(session.socket, connection->socket);
    connection->channel->Close();
    session.isSuspended = false;
    session.deadline = settings_.clock() + settings_.silenceTimeout;
    session.Send(Encode(ServerAction::Resumed, {{"received", session.received}}));
    for (const Frame& frame : *missed) session.channel->Send(frame);
}

void MultiplayerServer::OnSubscribeGroup(const ConnectionPtr& connection, const GameServerObject& content) {
    const auto group = content.GetString("group");
    GameServerArray rooms;
    for (const auto& [id, room] : rooms_) {
        if (room->groupId == group) rooms.Add(Describe(*room, false));
    }
    if (rooms.IsEmpty() && !groups_.contains(group))
        return RefuseGroup(*connection, group, true, "There is no such group");
    connection->groups.insert(group);
    connection->Send(Encode(ServerAction::GroupSubscribed, {{"group", group}, {"rooms", rooms}}));
}

void MultiplayerServer::OnUnsubscribeGroup(const ConnectionPtr& connection, const GameServerObject& content) {
    const auto group = content.GetString("group");
    if (!connection->groups.erase(group)) return RefuseGroup(*connection, group, false, "Not subscribed");
    connection->Send(Encode(ServerAction::GroupUnsubscribed, {{"group", group}}));
}

void MultiplayerServer::RefuseGroup(Connection& connection, const std::string& group, bool subscribes,
                                    const std::string& message) {
    connection.Send(
        Encode(ServerAction::GroupRefused, {{"group", group}, {"subscribes", subscribes}, {"message", message}}));
}

/// The game's code may fail on what a client sent, but the server and the other users go on.
void MultiplayerServer::Ask(const std::string& what, const std::function<void()>& call) {
    try {
        call();
    } catch (const std::exception& e) {
        if (settings_.log) settings_.log("The game failed on '" + what + "': " + e.what());
    }
}

// Users

GameServerUserPtr MultiplayerServer::FindUser(std::string_view name) const {
    const auto isNamed = [&](const auto& entry) { return entry.second.user->name == name; };
    const auto found = std::find_if(members_.begin(), members_.end(), isNamed);
    return found == members_.end() ? nullptr : found->second.user;
}

GameServerUserPtr MultiplayerServer::AddUser(const std::string& name, ConnectionPtr connection) {
    auto user = std::make_shared<GameServerUser>();
    user->id = ++lastId_;
    user->name = name;
    members_[user->id] = {user, std::move(connection)};
    return user;
}

GameServerUserPtr MultiplayerServer::AddBot(const std::string& name) { return AddUser(name, nullptr); }

void MultiplayerServer::RemoveUser(const GameServerUser& user) {
    const auto connection = FindConnection(user);
    Forget(user);
    if (connection) connection->channel->Close();
}

/// The connection stays open, but hears nothing more of the user and its rooms.
void MultiplayerServer::Forget(const GameServerUser& leaving) {
    const auto member = members_.find(leaving.id);
    if (member == members_.end()) return;
    const auto user = member->second.user;
    if (const auto connection = std::exchange(member->second.connection, nullptr)) {
        connection->user = nullptr;
        Ask("leaving", [&] { extension_.OnUserGone(user); });
    }
    for (const auto& [id, room] : std::map(rooms_)) LeaveRoom(*user, *room);
    members_.erase(user->id);
}

void MultiplayerServer::SetUserVariables(const GameServerUser& user, const GameServerObject& changes,
                                         Audience audience) {
    const auto member = members_.find(user.id);
    if (member == members_.end()) return;
    const Frame frame = Encode(ServerAction::UserVariables, {{"user", user.id}, {"vars", changes}});
    if (!faults.hidesVariables) SendFrame(user, frame);
    if (audience == Audience::Owner) return;
    ApplyChanges(changes, member->second.user->variables);
    std::set<std::int32_t> others;
    for (const auto& [id, room] : rooms_) {
        if (!room->FindUser(user.id)) continue;
        for (const auto& [otherId, other] : room->users) {
            if (otherId != user.id && others.insert(otherId).second) SendFrame(*other, frame);
        }
    }
}

// Rooms

GameServerRoomPtr MultiplayerServer::CreateRoom(const std::string& name, const std::string& groupId, bool isGame,
                                                std::int32_t maxUsers, GameServerObject variables) {
    auto room = std::make_shared<GameServerRoom>();
    room->id = ++lastId_;
    room->name = name;
    room->groupId = groupId;
    room->isGame = isGame;
    room->maxUsers = maxUsers;
    room->variables = std::move(variables);
    rooms_[room->id] = room;
    TellFollowers(*room);
    return room;
}

void MultiplayerServer::MoveRoom(const GameServerRoom& moved, const std::string& groupId) {
    const auto found = rooms_.find(moved.id);
    if (found == rooms_.end() || moved.groupId == groupId) return;
    SendToFollowers(moved, Encode(ServerAction::GroupRoomGone, {{"room", moved.id}}));
    found->second->groupId = groupId;
    TellFollowers(moved);
}

void MultiplayerServer::SetRoomLocked(const GameServerRoom& room, bool isLocked) {
    const auto found = rooms_.find(room.id);
    if (found == rooms_.end() || std::exchange(found->second->hasPassword, isLocked) == isLocked) return;
    TellFollowers(room);
}

bool MultiplayerServer::IsFollowedBy(const Connection& connection, const GameServerRoom& room) const {
    return connection.user && connection.groups.contains(room.groupId) && !room.FindUser(connection.user->id);
}

void MultiplayerServer::TellFollowers(const GameServerRoom& room) {
    // Matches change all the time, and hardly anybody follows them.
    if (std::ranges::none_of(connections_, [&](const auto& each) { return IsFollowedBy(*each, room); })) return;
    SendToFollowers(room, Encode(ServerAction::GroupRoom, {{"room", Describe(room, false)}}));
}

void MultiplayerServer::SendToFollowers(const GameServerRoom& room, const Frame& frame) {
    for (const ConnectionPtr& connection : connections_)
        if (IsFollowedBy(*connection, room)) connection->Send(frame);
}

GameServerRoomPtr MultiplayerServer::FindRoom(std::string_view name) const {
    const auto isNamed = [&](const auto& entry) { return entry.second->name == name; };
    const auto found = std::find_if(rooms_.begin(), rooms_.end(), isNamed);
    return found == rooms_.end() ? nullptr : found->second;
}

void MultiplayerServer::RemoveRoom(const GameServerRoom& leaving) {
    const auto found = rooms_.find(leaving.id);
    if (found == rooms_.end()) return;
    const auto room = found->second;
    for (const auto& [id, user] : std::map(room->users)) LeaveRoom(*user, *room);
    rooms_.erase(room->id);
    SendToFollowers(*room, Encode(ServerAction::GroupRoomGone, {{"room", room->id}}));
}

bool MultiplayerServer::JoinRoom(const GameServerUser& joining, const GameServerRoom& target, bool asSpectator) {
    const auto member = members_.find(joining.id);
    const auto found = rooms_.find(target.id);
    if (member == members_.end() || found == rooms_.end()) return false;
    const auto& [user, connection] = member->second;
    auto& room = *found->second;
    if (room.FindUser(user->id)) return true;
    const auto playerId = FindPlayerId(room, asSpectator);
    if (!playerId) {
        SendRoomJoinError(*user, 409, "The room is full");
        return false;
    }
    user->playerIds[room.id] = *playerId;
    SendToUsers(room, Encode(ServerAction::UserEntered, {{"room", room.id}, {"user", Describe(*user, room.id)}}));
    room.users[user->id] = user;
    if (!faults.hidesRooms) SendFrame(*user, Encode(ServerAction::RoomJoined, {{"room", Describe(room, true)}}));
    TellFollowers(room);
    return true;
}

void MultiplayerServer::LeaveRoom(const GameServerUser& user, const GameServerRoom& room) {
    const auto found = rooms_.find(room.id);
    if (found == rooms_.end() || !room.FindUser(user.id)) return;
    SendToUsers(room, Encode(ServerAction::UserLeft, {{"room", room.id}, {"user", user.id}}));
    const auto leaving = found->second->FindUser(user.id);
    found->second->users.erase(leaving->id);
    leaving->playerIds.erase(room.id);
    TellFollowers(room);
}

void MultiplayerServer::SetRoomVariables(const GameServerRoom& room, const GameServerObject& changes) {
    const auto found = rooms_.find(room.id);
    if (found == rooms_.end()) return;
    ApplyChanges(changes, found->second->variables);
    SendToUsers(room, Encode(ServerAction::RoomVariables, {{"room", room.id}, {"vars", changes}}));
    TellFollowers(room);
}

// Messages

void MultiplayerServer::Send(const GameServerUser& user, const std::string& command, const GameServerObject& params,
                             const GameServerRoomPtr& room) {
    SendResponse(user, command, EncodeResponse(command, params, room));
}

void MultiplayerServer::SendToRoom(const GameServerRoomPtr& room, const std::string& command,
                                   const GameServerObject& params) {
    const Frame frame = EncodeResponse(command, params, room);
    for (const auto& [id, user] : room->users) SendResponse(*user, command, frame);
}

void MultiplayerServer::SendRoomJoinError(const GameServerUser& user, std::int16_t errorCode,
                                          const std::string& message) {
    SendFrame(user, EncodeError(ServerAction::RoomRefused, errorCode, message));
}

void MultiplayerServer::SendAdminMessage(const GameServerUser& user, const std::string& message) {
    SendFrame(user, Encode(ServerAction::AdminMessage, {{"message", message}}));
}

void MultiplayerServer::SendResponse(const GameServerUser& user, const std::string& command, Frame frame) {
    const auto delay = faults.delay ? faults.delay(user, command) : Milliseconds(0);
    if (!delay) return;
    if (*delay <= Milliseconds(0)) return SendFrame(user, std::move(frame));
    delayed_.emplace(settings_.clock() + *delay, std::pair(user.id, std::move(frame)));
}

void MultiplayerServer::SendDelayed() {
    const auto due = delayed_.upper_bound(settings_.clock());
    for (auto it = delayed_.begin(); it != due; ++it) {
        const auto member = members_.find(it->second.first);
        if (member != members_.end()) SendFrame(*member->second.user, std::move(it->second.second));
    }
    delayed_.erase(delayed_.begin(), due);
}

void MultiplayerServer::SendToUsers(const GameServerRoom& room, const Frame& frame) {
    for (const auto& [id, user] : room.users) SendFrame(*user, frame);
}

void MultiplayerServer::SendFrame(const GameServerUser& user, Frame content) {
    if (const auto connection = FindConnection(user)) connection->Send(std::move(content));
}

void MultiplayerServer::Cut(const GameServerUser& user) {
    if (const auto connection = FindConnection(user)) connection->channel->Close();
}

MultiplayerServer::ConnectionPtr MultiplayerServer::FindConnection(const GameServerUser& user) const {
    const auto member = members_.find(user.id);
    return member == members_.end() ? nullptr : member->second.connection;
}

}  // namespace engine

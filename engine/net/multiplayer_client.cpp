#include "engine/net/multiplayer_client.h"

#include <algorithm>
#include <limits>
#include <map>
#include <utility>

#include "engine/base/errors.h"
#include "engine/culture/plausible_time.h"
#include "engine/net/frame_history.h"
#include "engine/net/known_rooms.h"
#include "engine/net/server_message.h"
#include "engine/net/tcp_client_channel.h"

namespace engine {

namespace {

namespace events = multiplayer_events;
using std::chrono::milliseconds;

/// For a server that takes the connection but says nothing.
constexpr milliseconds WelcomeTimeout{10'000};
/// Between two tries to resume a session.
constexpr milliseconds RetryPause{500};
const std::string LogEvent = "log";
constexpr std::size_t MaxWaitingLogLines = 1'000;

class MultiplayerClient : public IMultiplayerClient, public std::enable_shared_from_this<MultiplayerClient> {
public:
    explicit MultiplayerClient(const MultiplayerClientSettings& settings) : settings_(settings) {}

    std::string Version() const override { return "1.0.0"; }

    void Connect(const std::string& host, int port) override {
        if (isLeaving_) DestroySocket();
        if (stage_ != Stage::Offline) throw EngineException("The client has a connection already");
        if (host.empty() || port <= 0 || port > 0xFFFF) throw EngineException("This is no server address: " + host);
        Log(LogLevel::Info, "Connecting to " + host + ":" + std::to_string(port));
        host_ = host;
        port_ = port;
        channel_ = settings_.open(host, port);
        stage_ = Stage::Connecting;
        deadline_ = settings_.clock() + WelcomeTimeout;
    }
    bool IsConnected() const override { return stage_ == Stage::Online && !isLeaving_; }
    void Disconnect() override {
        // Else the server would wait for us to come back over another line.
        if (IsConnected() && !resumeKey_.empty()) SendAction(ServerAction::Logout);
        if (channel_) channel_->Close();
        isLeaving_ = stage_ != Stage::Offline;
    }
    void DestroySocket() override {
        channel_ = nullptr;
        stage_ = Stage::Offline;
        isLeaving_ = false;
        pingInterval_ = {};
        LeaveSession();
    }

    std::string CurrentIp() const override { return channel_ ? channel_->PeerAddress() : std::string(); }
    int Port() const override { return port_; }
    std::string Zone() const override { return zone_; }

    void AddListener(std::string_view type, Listener listener) override {
        listeners_[std::string(type)].push_back(std::move(listener));
    }
    void AddLogListener(LogLevel level, Listener listener) override {
        logListeners_.emplace_back(level, std::move(listener));
    }
    void RemoveAllListeners() override {
        listeners_.clear();
        logListeners_.clear();
        ++removals_;
    }

    void ProcessEvents() override {
        if (isProcessing_) return;
        const auto self = shared_from_this();  // a listener may drop the last other owner
        isProcessing_ = true;
        ReceiveMessages();
        SendPing();
        TellLog();
        isProcessing_ = false;
    }

    void Send(const MultiplayerRequest& request) override {
        if (!IsConnected()) return Log(LogLevel::Warning, "Not sent without a connection: " + NameOf(request));
        const bool isAboutLogin =
            std::holds_alternative<LoginRequest>(request) || std::holds_alternative<LogoutRequest>(request);
        // A server ends the connection with those who ask for something and aren't logged in.
        if (!isAboutLogin && !isInSession_)
            return Log(LogLevel::Warning, "Not sent without a login: " + NameOf(request));
        Log(LogLevel::Debug, "Sending " + NameOf(request));
        std::visit([this](const auto& sort) { SendRequest(sort); }, request);
    }

    GameServerUserPtr MySelf() const override { return rooms_.MySelf(); }
    GameServerRoomPtr LastJoinedRoom() const override { return rooms_.LastJoined(); }
    bool HasRoomGroup(std::string_view groupId) const override { return rooms_.HasGroup(groupId); }
    std::vector<GameServerRoomPtr> RoomsOfGroup(std::string_view groupId) const override {
        return rooms_.OfGroup(groupId);
    }

    void EnableLagMonitor(double seconds) override {
        pingInterval_ = milliseconds(std::int64_t(seconds * 1000));
        nextPing_ = settings_.clock();
    }
    bool IsLagMonitorRunning() const override { return pingInterval_.count() > 0; }

private:
    using Content = const GameServerObject&;

    // Sending

    void SendAction(ServerAction action, GameServerObject content = {}) {
        Frame frame = ServerMessage{action, std::move(content)}.Encode();
        if (!resumeKey_.empty() && IsWithinSession(action)) sent_.Add(frame);
        channel_->Send(std::move(frame));
    }
    void SendRequest(const ExtensionRequest& request) {
        GameServerObject content{{"cmd", request.command},
                                 {"params", request.params ? request.params : GameServerObject()}};
        if (request.room) content.Put("room", request.room->id);
        SendAction(ServerAction::Request, std::move(content));
    }
    void SendRequest(const LoginRequest& request) {
        zone_ = request.zone;
        SendAction(ServerAction::Login, {{"user", request.user},
                                         {"zone", request.zone},
                                         {"proof", ProvePassword(request.password, nonce_, request.user, request.zone)},
                                         {"params", request.params ? request.params : GameServerObject()}});
    }
    void SendRequest(const LogoutRequest&) {
        SendAction(ServerAction::Logout);
        isInSession_ = false;
        resumeKey_.clear();  // nobody wants it back when the line breaks now
    }
    void SendRequest(const SubscribeRoomGroupRequest& request) {
        SendAction(ServerAction::SubscribeGroup, {{"group", request.groupId}});
    }
    void SendRequest(const UnsubscribeRoomGroupRequest& request) {
        SendAction(ServerAction::UnsubscribeGroup, {{"group", request.groupId}});
    }
    void SendPing() {
        if (!IsConnected() || !IsLagMonitorRunning()) return;
        const auto now = settings_.clock();
        if (now < nextPing_) return;
        nextPing_ = now + pingInterval_;
        SendAction(ServerAction::Ping, {{"t", std::int64_t(now.count())}});
    }

    // Receiving

    void ReceiveMessages() {
        if (const auto channel = channel_) {
            const bool isClosed = channel->GetState() == IFrameChannel::State::Closed;
            for (const Frame& frame : channel->Receive()) {
                if (!Handle(frame)) return Lose("The server sent a broken message");
                if (channel_ != channel || IsAbandoned()) return;
            }
            if (isClosed) return BreakOff(channel->Error());
        }
        if (stage_ == Stage::Retrying && isLeaving_) return Lose({});
        if (stage_ == Stage::Offline || stage_ == Stage::Online) return;
        const auto now = settings_.clock();
        if (now > deadline_) return Lose("The server does not answer");
        if (!channel_ && now >= nextTry_) channel_ = settings_.open(host_, port_);
    }

    bool Handle(const Frame& frame) {
        using Client = MultiplayerClient;
        static const std::map<ServerAction, void (Client::*)(Content)> handlers = {
            {ServerAction::Welcome, &Client::OnWelcome},
            {ServerAction::LoggedIn, &Client::OnLoggedIn},
            {ServerAction::LoginRefused, &Client::OnLoginRefused},
            {ServerAction::LoggedOut, &Client::OnLoggedOut},
            {ServerAction::Response, &Client::OnResponse},
            {ServerAction::Pong, &Client::OnPong},
            {ServerAction::Resumed, &Client::OnResumed},
            {ServerAction::ResumeRefused, &Client::OnResumeRefused},
            {ServerAction::RoomJoined, &Client::OnRoomJoined},
            {ServerAction::RoomRefused, &Client::OnRoomRefused},
            {ServerAction::UserEntered, &Client::OnUserEntered},
            {ServerAction::UserLeft, &Client::OnUserLeft},
            {ServerAction::UserVariables, &Client::OnUserVariables},
            {ServerAction::RoomVariables, &Client::OnRoomVariables},
            {ServerAction::GroupSubscribed, &Client::OnGroupSubscribed},
            {ServerAction::GroupUnsubscribed, &Client::OnGroupUnsubscribed},
            {ServerAction::GroupRefused, &Client::OnGroupRefused},
            {ServerAction::AdminMessage, &Client::OnAdminMessage},
            {ServerAction::ModeratorMessage, &Client::OnModeratorMessage},
            {ServerAction::GroupRoom, &Client::OnGroupRoom},
            {ServerAction::GroupRoomGone, &Client::OnGroupRoomGone},
        };
        const auto message = ServerMessage::Decode(frame);
        const auto handler = message ? handlers.find(message->action) : handlers.end();
        if (handler == handlers.end()) return false;
        received_ += IsWithinSession(message->action);
        try {
            (this->*handler->second)(message->content);
            return true;
        } catch (const InvalidCastException&) {
            return false;  // a message without what it must have
        }
    }

    void OnWelcome(Content content) {
        nonce_ = content.Get<Frame>("nonce");
        if (stage_ == Stage::Retrying) {
            SendAction(ServerAction::Resume, {{"key", resumeKey_}, {"received", received_}});
        } else if (std::exchange(stage_, Stage::Online) != Stage::Online) {
            Tell(events::Connection, {{"success", true}});
        }
    }
    void OnLoggedIn(Content content) {
        LeaveSession();
        isInSession_ = true;
        rooms_.SetMySelf(content.GetObject("user"));
        if (const auto* key = content.Find<Frame>("key")) {
            resumeKey_ = *key;
            resumeTime_ = std::chrono::seconds(content.GetInt("seconds"));
        }
        Tell(events::Login, {{"data", content.GetObject("data")}});
    }
    void OnLoginRefused(Content content) { TellError(events::LoginError, content); }
    void OnLoggedOut(Content) {
        LeaveSession();
        pingInterval_ = {};
        Tell(events::Logout);
    }
    void OnResponse(Content content) {
        GameServerObject parameters{{"cmd", content.GetString("cmd")}};
        if (const auto* params = content.Find<GameServerObject>("params")) parameters.Put("params", *params);
        const auto* room = content.Find<std::int32_t>("room");
        Tell(events::ExtensionResponse, std::move(parameters), room ? rooms_.Find(*room) : nullptr);
    }
    void OnPong(Content content) {
        const auto lag = settings_.clock().count() - PlausibleTime(content.GetLong("t"));
        const auto most = std::int64_t(std::numeric_limits<std::int32_t>::max());
        Tell(events::PingPong, {{"lagValue", std::int32_t(std::clamp<std::int64_t>(lag, 0, most))}});
    }
    void OnResumed(Content content) {
        const auto missed = sent_.After(content.GetInt("received"));
        if (!missed) return Lose("The session can't go on");
        for (const Frame& frame : *missed) channel_->Send(frame);
        stage_ = Stage::Online;
        Tell(events::ConnectionResume);
    }
    void OnResumeRefused(Content) { Lose("The server has ended the session"); }
    void OnRoomJoined(Content content) { Tell(events::RoomJoin, {}, rooms_.Join(content.GetObject("room"))); }
    void OnRoomRefused(Content content) { TellError(events::RoomJoinError, content); }
    void OnUserEntered(Content content) {
        const auto room = rooms_.Find(content.GetInt("room"));
        Tell(events::UserEnterRoom, {}, room, rooms_.Enter(room->id, content.GetObject("user")));
    }
    void OnUserLeft(Content content) {
        const auto room = rooms_.Find(content.GetInt("room"));
        if (const auto user = rooms_.Leave(room->id, content.GetInt("user"))) {
            Tell(events::UserExitRoom, {}, room, user);
        }
    }
    void OnUserVariables(Content content) {
        const auto user = rooms_.FindUser(content.GetInt("user"));
        if (!user) return;
        const auto names = rooms_.ChangeUser(user->id, content.GetObject("vars"));
        Tell(events::UserVariablesUpdate, {{"changedVars", names}}, nullptr, user, content.GetObject("vars"));
    }
    void OnRoomVariables(Content content) {
        const auto room = rooms_.Find(content.GetInt("room"));
        const auto names = rooms_.ChangeRoom(room->id, content.GetObject("vars"));
        Tell(events::RoomVariablesUpdate, {{"changedVars", names}}, room, nullptr, content.GetObject("vars"));
    }
    void OnGroupSubscribed(Content content) {
        rooms_.Follow(content.GetString("group"), content.GetArray("rooms"));
        Tell(events::RoomGroupSubscribe, {{"groupId", content.GetString("group")}});
    }
    void OnGroupUnsubscribed(Content content) {
        rooms_.Unfollow(content.GetString("group"));
        Tell(events::RoomGroupUnsubscribe, {{"groupId", content.GetString("group")}});
    }
    void OnGroupRoom(Content content) { rooms_.RefreshFollowed(content.GetObject("room")); }
    void OnGroupRoomGone(Content content) { rooms_.DropFollowed(content.GetInt("room")); }
    void OnGroupRefused(Content content) {
        const bool subscribes = content.GetBool("subscribes");
        Tell(subscribes ? events::RoomGroupSubscribeError : events::RoomGroupUnsubscribeError,
             {{"groupId", content.GetString("group")}, {"errorMessage", content.GetString("message")}});
    }
    void OnAdminMessage(Content content) { Tell(events::AdminMessage, {{"message", content.GetString("message")}}); }
    void OnModeratorMessage(Content content) {
        Tell(events::ModeratorMessage, {{"message", content.GetString("message")}});
    }

    // The end of a line, of a session and of the connection

    void BreakOff(const std::string& error) {
        if (stage_ == Stage::Connecting || isLeaving_ || resumeKey_.empty()) return Lose(error);
        const auto now = settings_.clock();
        channel_ = nullptr;
        nextTry_ = now + RetryPause;
        if (std::exchange(stage_, Stage::Retrying) == Stage::Retrying) return;
        deadline_ = now + resumeTime_;
        Log(LogLevel::Info, "The line broke, trying again: " + error);
        Tell(events::ConnectionRetry);
    }

    void LeaveSession() {
        isInSession_ = false;
        rooms_ = {};
        resumeKey_.clear();
        sent_ = {};
        received_ = 0;
    }

    void Lose(const std::string& error) {
        const bool wasConnecting = stage_ == Stage::Connecting;
        DestroySocket();
        if (!error.empty()) {
            Log(LogLevel::Warning, "Connection closed: " + error);
            Tell(events::SocketError);
        }
        if (wasConnecting) {
            Tell(events::Connection, {{"success", false}, {"errorMessage", error}});
        } else {
            Tell(events::ConnectionLost);
        }
    }

    // Telling the listeners

    /// True once only the running ProcessEvents() still holds this client.
    bool IsAbandoned() const { return weak_from_this().use_count() == 1; }

    void Tell(std::string_view type, GameServerObject parameters = {}, GameServerRoomPtr room = nullptr,
              GameServerUserPtr user = nullptr, GameServerObject changes = nullptr) {
        const auto found = listeners_.find(type);
        if (found == listeners_.end()) return;
        const auto listeners = found->second;  // a listener may add or remove some
        const auto removals = removals_;
        const auto event = std::make_shared<const MultiplayerEvent>(
            std::string(type), std::move(parameters), std::move(room), std::move(user), std::move(changes));
        for (const Listener& listener : listeners) {
            if (removals_ != removals || IsAbandoned()) return;
            Call(listener, event);
        }
    }
    void Call(const Listener& listener, const MultiplayerEventPtr& event) {
        try {
            listener(event);
        } catch (const std::exception& e) {
            if (event->type != LogEvent) Log(LogLevel::Error, "A listener of " + event->type + " failed: " + e.what());
        }
    }
    void TellError(std::string_view type, Content content) {
        Tell(type, {{"errorCode", content.GetShort("code")}, {"errorMessage", content.GetString("message")}});
    }

    void Log(LogLevel level, std::string text) {
        if (logLines_.size() < MaxWaitingLogLines) logLines_.emplace_back(level, std::move(text));
    }
    void TellLog() {
        if (logLines_.empty()) return;
        const auto lines = std::exchange(logLines_, {});
        const auto listeners = logListeners_;
        const auto removals = removals_;
        for (const auto& [level, text] : lines) {
            const auto event = std::make_shared<const MultiplayerEvent>(LogEvent, GameServerObject{{"message", text}});
            for (const auto& [least, listener] : listeners) {
                if (removals_ != removals || IsAbandoned()) return;
                if (level >= least) Call(listener, event);
            }
        }
    }

    MultiplayerClientSettings settings_;
    std::map<std::string, std::vector<Listener>, std::less<>> listeners_;
    std::vector<std::pair<LogLevel, Listener>> logListeners_;
    std::vector<std::pair<LogLevel, std::string>> logLines_;
    int removals_ = 0;
    bool isProcessing_ = false;

    enum class Stage { Offline, Connecting, Online, Retrying };

    Stage stage_ = Stage::Offline;
    bool isLeaving_ = false;
    std::shared_ptr<IFrameChannel> channel_;
    std::string host_;
    int port_ = 0;
    milliseconds deadline_{};  // to connect or to resume
    milliseconds nextTry_{};
    milliseconds pingInterval_{};
    milliseconds nextPing_{};

    Frame nonce_;
    std::string zone_;
    KnownRooms rooms_;
    bool isInSession_ = false;  ///< until the client asks for its end

    // To go on with the session over another line; the key is empty when the server doesn't let us.
    Frame resumeKey_;
    milliseconds resumeTime_{};
    FrameHistory sent_;
    std::int32_t received_ = 0;
};

}  // namespace

MultiplayerClientFactory::MultiplayerClientFactory(MultiplayerClientSettings settings)
    : settings_(std::move(settings)) {
    if (!settings_.open) {
        settings_.open = [](const std::string& host, int port) {
            return std::make_unique<TcpClientChannel>(host, port);
        };
    }
}

std::shared_ptr<IMultiplayerClient> MultiplayerClientFactory::Create() {
    return std::make_shared<MultiplayerClient>(settings_);
}

}  // namespace engine

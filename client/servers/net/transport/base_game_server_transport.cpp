#include "client/servers/net/transport/base_game_server_transport.h"

#include <map>
#include <string_view>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_game_controller.h"
#include "client/base/core/neighbours/i_game_options.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/net/transport/game_server_log_helper.h"
#include "client/servers/net/users/player_avatars.h"
#include "client/servers/net/users/user_variables.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

using engine::GameServerObject;
using engine::MultiplayerEvent;
using Kestrow::SDK::Diagnostics::Category;
using Kestrow::SDK::Diagnostics::CoreLogger;
namespace events = engine::multiplayer_events;

constexpr double PingInterval = 2;
/// How long the server may be silent, in seconds at a time scale of 1.
constexpr double LongestSilence = 6;
constexpr std::int32_t HighLag = 300;

const engine::FrameClock& GameClock() { return engine::Application::Current().Clock(); }
Category& Log() { return CoreLogger::GameServer(); }

}  // namespace

void BaseGameServerTransport::Describe(engine::ClassBuilder<BaseGameServerTransport>& type) {
    type.Implements<IGameServerTransport, IServerEvents>()
        .Inject(&BaseGameServerTransport::updates_)
        .Inject(&BaseGameServerTransport::clients_);
}

void BaseGameServerTransport::PostInjection() {
    updates_->AddListener<&BaseGameServerTransport::OnUpdate>(this);
    updates_->AddFixedListener<&BaseGameServerTransport::OnFixedUpdate>(this);
    CreateClient();
}

// The client

void BaseGameServerTransport::CreateClient() {
    client_ = clients_->Create();
    const auto listener = engine::IMultiplayerClient::Listener::Of<&BaseGameServerTransport::OnClientEvent>(this);
    for (const std::string_view type : events::All) client_->AddListener(type, listener);
    GameServerLogHelper::ConnectToClientLog(*client_);
    Log().Debug()("Instance created v{0}", client_->Version());
}

void BaseGameServerTransport::Reset() {
    isLineMending_ = false;
    client_->RemoveAllListeners();
    CreateClient();
}

void BaseGameServerTransport::Shutdown() {
    client_->RemoveAllListeners();
    client_->Disconnect();
    client_->DestroySocket();
}

void BaseGameServerTransport::OnFixedUpdate(float) {
    client_->ProcessEvents();
    hasProcessedEvents_ = true;
    if (isPauseInProgress_) {
        lastPingPongTime_ = GameClock().PreciseTime();
    } else {
        WatchLag();
    }
}

void BaseGameServerTransport::WatchLag() {
    if (!IGameClient::Current().IsTheoreticallyConnected() || !client_->IsLagMonitorRunning()) return;
    const double now = GameClock().PreciseTime();
    if (now - lastPingPongTime_ <= LongestSilence * GameClock().TimeScale()) return;
    lastPingPongTime_ = now;
    if (IGameOptions::Current().EnableLagDisconnect()) IGameController::Current().HintConnectionLost();
}

/// A short frame may have no fixed step. What has come waits for none.
void BaseGameServerTransport::OnUpdate(float delta) {
    clock_.Advance(delta);
    if (!std::exchange(hasProcessedEvents_, false)) client_->ProcessEvents();
    const auto room = client_->LastJoinedRoom();
    commands_.Dispatch(room ? room->id : ServerCommandQueue::NoRoom);
}

// Its events

void BaseGameServerTransport::OnClientEvent(const engine::MultiplayerEventPtr& event) {
    using Transport = BaseGameServerTransport;
    static const std::map<std::string_view, void (Transport::*)(const MultiplayerEvent&)> handlers = {
        {events::Connection, &Transport::OnConnection},
        {events::ConnectionLost, &Transport::OnConnectionLost},
        {events::ConnectionRetry, &Transport::OnConnectionRetry},
        {events::ConnectionResume, &Transport::OnConnectionResume},
        {events::Login, &Transport::OnLogin},
        {events::LoginError, &Transport::OnLoginError},
        {events::PingPong, &Transport::OnPingPong},
        {events::UserVariablesUpdate, &Transport::OnUserVariablesUpdate},
    };
    GameServerLogHelper::LogEvent(*event);
    const auto handler = handlers.find(event->type);
    if (handler != handlers.end()) (this->*handler->second)(*event);
    if (event->type == events::ExtensionResponse) {
        commands_.Add(ServerCommand(ServerObjectUtils::GetString(event->parameters, "cmd", ""), event));
    }
    commands_.Add(ServerCommand(event->type, event));
}

void BaseGameServerTransport::OnConnection(const MultiplayerEvent& event) {
    if (ServerObjectUtils::GetBool(event.parameters, "success", false)) {
        Log().Info()("Connection OK");
        lastPingPongTime_ = GameClock().PreciseTime();
    } else {
        Log().Warning()("Connection FAIL:\n{0}", event.parameters.ToJson());
    }
}

void BaseGameServerTransport::OnConnectionLost(const MultiplayerEvent&) {
    Log().Info()("Connection lost");
    Reset();
    if (!isPauseInProgress_) ForgetPausedRequests();
}

void BaseGameServerTransport::OnConnectionRetry(const MultiplayerEvent&) {
    Log().Info()("Connection retry");
    isLineMending_ = true;
}

void BaseGameServerTransport::OnConnectionResume(const MultiplayerEvent&) {
    Log().Info()("Connection resume");
    isLineMending_ = false;
    lastPingPongTime_ = GameClock().PreciseTime();
    ProcessPendingPausedRequests();  // the session goes on without a login
}

void BaseGameServerTransport::OnLogin(const MultiplayerEvent& event) {
    const auto data = ServerObjectUtils::GetObject(event.parameters, "data", nullptr);
    if (data.ContainsKey("t")) clock_.OnLoggedIn(ServerObjectUtils::GetLong(data, "t", -1));
    if (isPauseInProgress_) ProcessPendingPausedRequests();
    const std::string& name = client_->MySelf()->name;
    if (std::exchange(userName_, name) != name) commands_.ForgetUnheard();
    client_->EnableLagMonitor(PingInterval);
    lastPingPongTime_ = GameClock().PreciseTime();  // nobody was asked for one since the connection
}

void BaseGameServerTransport::OnLoginError(const MultiplayerEvent& event) {
    Log().Error()("Login ERROR {0}: {1}", ServerObjectUtils::GetShort(event.parameters, "errorCode", 0),
                  ServerObjectUtils::GetString(event.parameters, "errorMessage", ""));
}

void BaseGameServerTransport::OnPingPong(const MultiplayerEvent& event) {
    lastPingPongTime_ = GameClock().PreciseTime();
    if (onHighLag_.Count() == 0) return;
    lagValue_ = ServerObjectUtils::GetInt(event.parameters, "lagValue", 0);
    if (lagValue_ < HighLag) return;
    Log().Warning()("Lag {0} is high, it may cause interruptions", lagValue_);
    onHighLag_.InvokeSafe();
}

void BaseGameServerTransport::OnUserVariablesUpdate(const MultiplayerEvent&) {
    if (!std::exchange(userVariablesInitialized_, true)) commands_.Add(ServerCommand("UserVariablesInitialized"));
}

// Listeners

void BaseGameServerTransport::RegisterServerListener(const engine::Tracked& listener, const std::string& eventName,
                                                     ServerCommandHandler handler) {
    commands_.AddListener(listener, eventName, std::move(handler));
}

void BaseGameServerTransport::SubscribeToServerExtension(const engine::Tracked& listener, const std::string& name,
                                                         ServerExtensionHandler handler) {
    const auto handleParams = [handler = std::move(handler)](const ServerCommand& command) {
        handler(command.Params());
    };
    commands_.AddListener(listener, name, {listener, handleParams});
}

void BaseGameServerTransport::UnregisterServerListener(const engine::Tracked& listener) {
    commands_.RemoveListener(listener);
}

void BaseGameServerTransport::UnregisterServerListener(const engine::Tracked& listener, const std::string& eventName) {
    commands_.RemoveListener(listener, eventName);
}

// Requests

engine::ExtensionRequest BaseGameServerTransport::CreateExtensionRequest(const std::string& cmd,
                                                                         const GameServerObject& parameters,
                                                                         engine::GameServerRoomPtr room, bool useUdp) {
    const std::string place = room ? "\n Room: " + room->name : "";
    Log().Info()("[->] [{0}]\nSelect log line to see detailed information{1}\n Params: {2}", cmd, place,
                 [&] { return parameters.ToJson(); });
    return {cmd, parameters, std::move(room), useUdp};
}

bool BaseGameServerTransport::SendExtensionRequest(const engine::MultiplayerRequest& request) {
    if (!IGameController::HasCurrent()) return false;  // the app is closing
    if (IsConnected()) {
        client_->Send(request);
        return true;
    }
    if (IsPauseInProgress()) {
        Log().Warning()("Queueing request to be send after the pause/unpause cycle: {0}", NameOf(request));
        pendingPausedRequests_.push_back({request, FindHandler(request)});
        return true;
    }
    Log().Warning()("Request {0} not sent, the client is not connected", NameOf(request));
    IGameController::Current().HintConnectionLost();
    return false;
}

bool BaseGameServerTransport::SendExtensionRequest(const std::string& cmd, const GameServerObject& parameters) {
    return SendExtensionRequest(CreateExtensionRequest(cmd, parameters));
}

bool BaseGameServerTransport::SendRoomExtensionRequest(const std::string& cmd, const GameServerObject& parameters) {
    return SendExtensionRequest(CreateExtensionRequest(cmd, parameters, client_->LastJoinedRoom()));
}

bool BaseGameServerTransport::AddHandler(const std::string& cmd, ExtensionRequestCallback callback) {
    return AddHandler(cmd, ServerCommandQueue::NoRoom, std::move(callback));
}

bool BaseGameServerTransport::AddHandler(const std::string& cmd, std::int32_t roomId,
                                         ExtensionRequestCallback callback) {
    return commands_.AddRequest(cmd, roomId, std::move(callback)) != 0;
}

std::uint64_t BaseGameServerTransport::FindHandler(const engine::MultiplayerRequest& request) const {
    const auto* extension = std::get_if<engine::ExtensionRequest>(&request);
    if (!extension) return 0;
    return commands_.FindRequest(extension->command,
                                 extension->room ? extension->room->id : ServerCommandQueue::NoRoom);
}

void BaseGameServerTransport::ProcessPendingPausedRequests() {
    for (const HeldRequest& held : std::exchange(pendingPausedRequests_, {})) {
        // Whoever has been told that it failed may have done it again.
        if (held.handler && held.handler != FindHandler(held.request)) continue;
        Log().Info()("Processing pending paused requests {0}", NameOf(held.request));
        SendExtensionRequest(held.request);
    }
}

void BaseGameServerTransport::SetIsPauseInProgress(bool isInProgress) {
    isPauseInProgress_ = isInProgress;
    if (!IsPauseInProgress()) ForgetPausedRequests();
}

/// What is still held was given up with the connection: it must not leave after a later pause, maybe another player's.
void BaseGameServerTransport::ForgetPausedRequests() {
    for (const HeldRequest& held : std::exchange(pendingPausedRequests_, {}))
        Log().Warning()("Request {0} not sent, nobody logged in after the pause", NameOf(held.request));
}

void BaseGameServerTransport::RequestRoomJoin(const std::string& roomName, const std::string& password) {
    SendRoomRequest("room.join", roomName, password);
}

void BaseGameServerTransport::RequestRoomJoinAsSpectator(const std::string& roomName, const std::string& password) {
    SendRoomRequest("room.guest", roomName, password);
}

void BaseGameServerTransport::SendRoomRequest(const std::string& cmd, const std::string& roomName,
                                              const std::string& password) {
    GameServerObject parameters{{"nameRoom", roomName}};
    if (!password.empty()) parameters.Put("password", password);
    SendExtensionRequest(cmd, parameters);
}

// The lobby

void BaseGameServerTransport::RegisterServerCommands() {
    using Transport = BaseGameServerTransport;
    UnregisterServerListener(*this);
    RegisterServerListener(*this, "lobby.pong", ServerCommandHandler::Of<&Transport::OnReceivedLobbyPong>(this));
    RegisterServerListener(*this, "lobby.timeserver", ServerCommandHandler::Of<&Transport::OnReceivedTimeServer>(this));
    SubscribeToServerExtension(*this, "lobby.benefits",
                               ServerExtensionHandler::Of<&Transport::OnReceivedLobbyBenefits>(this));
    std::erase_if(services_, [](const auto& service) { return !service; });
    for (const auto& service : std::vector(services_)) {
        if (service) service->RegisterServerCommands();
    }
}

void BaseGameServerTransport::OnReceivedLobbyPong(const ServerCommand& command) {
    clock_.OnAnswer(IGameClient::Current().LastPingSendedTime());
    const auto counts = command.Params();
    IGameController::Current().OnReceivedLobbyPong(ServerObjectUtils::GetInt(counts, "r", 0),
                                                   ServerObjectUtils::GetInt(counts, "u", 0),
                                                   ServerObjectUtils::GetInt(counts, "cg", 0));
}

void BaseGameServerTransport::OnReceivedTimeServer(const ServerCommand& command) {
    const GameServerObject answer = command.Params();
    if (!answer.ContainsKey("t")) return;
    clock_.OnServerTime(ServerObjectUtils::GetLong(answer, "t", 0), IGameClient::Current().LastPingSendedTime(),
                        command.ReceivedTime());
    Log().Debug()("{0}", [&] { return clock_.Dump(); });
}

void BaseGameServerTransport::OnReceivedLobbyBenefits(const GameServerObject& parameters) {
    SearchAndRefreshAvatars(GetPlayerKestrowId());
    if (UserVariables* player = IGameClient::Current().PlayerVariables()) {
        player->UpdateBenefits(ServerObjectUtils::GetArray(parameters, "ben", {}));
    }
}

// Players

std::int64_t BaseGameServerTransport::GetPlayerKestrowId() const { return IGameClient::Current().GetPlayerKestrowId(); }

std::string BaseGameServerTransport::GetPlayerNickName() const {
    const UserVariables* player = IGameClient::Current().PlayerVariables();
    return player ? player->NickName() : "";
}

std::string BaseGameServerTransport::GetPlayerName() {
    if (const std::string name = IGameClient::Current().GetPlayerName(); !name.empty()) return name;
    const auto user = client_->MySelf();
    return user && !user->name.empty() ? user->name : ILocales::Current().Get("Generic.Player");
}

std::int64_t BaseGameServerTransport::GetKestrowId(const engine::GameServerUserPtr& user) const {
    constexpr std::size_t IdIndex = 3;
    if (!user) return 0;
    return ServerObjectUtils::GetLong(ServerObjectUtils::GetArray(user->variables, "uc", nullptr), IdIndex, 0);
}

std::int64_t BaseGameServerTransport::GetKestrowId(std::int32_t playerId) {
    const auto room = client_->LastJoinedRoom();
    const std::int64_t id = room ? GetKestrowId(room->FindUser(playerId)) : 0;
    return id > 0 ? id : IGameClient::Current().GetCachedKestrowId(playerId);
}

bool BaseGameServerTransport::HasEnoughCurrency(CurrencyType currency, std::int64_t amount) const {
    return CurrencyAmount(currency) >= amount;
}

std::int64_t BaseGameServerTransport::CurrencyAmount(CurrencyType currency) const {
    const UserVariables* player = IGameClient::Current().PlayerVariables();
    return player ? player->GetCurrencyAmount(currency) : 0;
}

std::shared_ptr<IGameMode> BaseGameServerTransport::GetGameMode(std::int32_t id) const {
    return IGameClient::Current().GetGameMode(id);
}

}  // namespace KestrowLib

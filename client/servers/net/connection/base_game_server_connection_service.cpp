/*
 * Takes the player through connect, login, logout and disconnect at the game server. A request
 * that was sent leaves its callback in a member, and the matching server event, subscribed in
 * PostInjection, takes it out and calls it; one that can't be sent answers at once. The state
 * isn't stored but asked of the client each time. Besides, it tells the server of a deep link at
 * login, until one login with it has succeeded, and counts ping-pongs to keep the backend session
 * going.
 */
#include "client/servers/net/connection/base_game_server_connection_service.h"

#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/neighbours/i_deep_linking_service.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/servers/net/connection/game_server_records.h"
#include "client/servers/net/objects/server_object_utils.h"

namespace KestrowLib {
namespace {

using State = GameServerConnectionState;
using Kestrow::SDK::Extensions::SafeInvoke;

constexpr const char* DevelopmentLabel = "DEV";
/// Every sixth sign of life keeps the session with the backend going.
constexpr int PongsForSession = 6;

// An optional, because that is what the callbacks take: an empty one means success.
std::optional<RequestError> ConnectError(std::string message) {
    return RequestError{std::move(message), RequestErrorCode::GameServerConnectError};
}

}  // namespace

void BaseGameServerConnectionService::Describe(engine::ClassBuilder<BaseGameServerConnectionService>& type) {
    using Service = BaseGameServerConnectionService;
    type.Implements<IGameServerConnection>()
        .Inject(&Service::gameServerConnection_)
        .Inject(&Service::gameServerClient_)
        .Inject(&Service::connectionDataProvider_);
}

// Needs gameServerClient_, so it can't run before injection. Both user variable events share a
// handler, since either of them completes a login.
void BaseGameServerConnectionService::PostInjection() {
    using Service = BaseGameServerConnectionService;
    const std::pair<const char*, ServerCommandHandler> handlers[] = {
        {"lobby.pong", ServerCommandHandler::Of<&Service::OnLobbyPong>(this)},
        {"UserVariablesInitialized", ServerCommandHandler::Of<&Service::OnUserVariables>(this)},
        {"userVariablesUpdate", ServerCommandHandler::Of<&Service::OnUserVariables>(this)},
        {"connection", ServerCommandHandler::Of<&Service::OnConnection>(this)},
        {"connectionLost", ServerCommandHandler::Of<&Service::OnConnectionLost>(this)},
        {"connectionRetry", ServerCommandHandler::Of<&Service::OnConnectionRetry>(this)},
        {"connectionResume", ServerCommandHandler::Of<&Service::OnConnectionResume>(this)},
        {"logout", ServerCommandHandler::Of<&Service::OnLogout>(this)},
        {"loginError", ServerCommandHandler::Of<&Service::OnLoginError>(this)},
        {"pingPong", ServerCommandHandler::Of<&Service::OnPingPong>(this)},
    };
    for (const auto& [name, handler] : handlers) gameServerClient_->SubscribeToServerEvent(*this, name, handler);
}

GameServerConnectionState BaseGameServerConnectionService::GetConnectionState() {
    // The line is checked first, so a login that the client still reports without a line counts as
    // DISCONNECTED.
    if (!gameServerConnection_->IsConnected()) return State::DISCONNECTED;
    return gameServerConnection_->IsLogged() ? State::LOGGED : State::CONNECTED;
}

// Connect and disconnect

void BaseGameServerConnectionService::Connect(OnCompleted onCompleted) {
    if (GetConnectionState() != State::DISCONNECTED) {
        return SafeInvoke(onCompleted, ConnectError("You are not DISCONNECTED"));
    }
    const auto server = connectionDataProvider_->GetCachedGameServerConfiguration();
    const bool isDevelopment = IProjectSettings::Current().GetBackofficeEnvironmentLabel() == DevelopmentLabel;
    // The development environment is reached by Ip, any other by Host. Without a cached
    // configuration no attempt is made.
    if (!server || !gameServerConnection_->Connect(isDevelopment ? server->Ip : server->Host, server->Port)) {
        return SafeInvoke(onCompleted, ConnectError("The connect call of the game-server client failed"));
    }
    // Kept only once the attempt has begun, so a failed call leaves no callback behind for a later
    // event.
    onConnectionComplete_ = std::move(onCompleted);
}

void BaseGameServerConnectionService::OnConnection(const ServerCommand& command) {
    std::optional<RequestError> error;
    // An answer without "success" counts as a failure.
    if (!ServerObjectUtils::GetBool(command.ClientEvent()->parameters, "success", false)) {
        error = ConnectError("Error on connection event response");
    }
    SafeInvoke(engine::Take(onConnectionComplete_), error);
    OnConnectionEvent.InvokeSafe(error);
}

void BaseGameServerConnectionService::Disconnect(OnCompleted onCompleted) {
    onDisconnectionComplete_ = std::move(onCompleted);
    // Asked before the call below, which may change the answer. With a line, "connectionLost"
    // brings the end; without one no such event is to be expected, so the end is made here.
    const bool isOffline = GetConnectionState() == State::DISCONNECTED;
    gameServerConnection_->Disconnect();  // without a line it may be trying to get one, or the former one back
    if (isOffline) FinishDisconnect();
}

void BaseGameServerConnectionService::OnConnectionLost(const ServerCommand&) { FinishDisconnect(); }

// Also runs when the line drops by itself. A login still under way then has its deep link set free
// for the next one.
void BaseGameServerConnectionService::FinishDisconnect() {
    TellLinkAgain();
    OnConnectionLostEvent.InvokeSafe();
    SafeInvoke(engine::Take(onDisconnectionComplete_), std::nullopt);
}

// Login and logout

void BaseGameServerConnectionService::Login(OnCompleted onCompleted) {
    const State state = GetConnectionState();
    // Already logged in is a success, and nothing is sent.
    if (state == State::LOGGED) return SafeInvoke(onCompleted, std::nullopt);
    if (state == State::DISCONNECTED) return SafeInvoke(onCompleted, ConnectError("You are already DISCONNECTED"));
    if (!SendLogin()) return SafeInvoke(onCompleted, ConnectError("Error sending login request"));
    onLoginComplete_ = std::move(onCompleted);
}

bool BaseGameServerConnectionService::SendLogin() {
    const auto credentials = connectionDataProvider_->GetCachedGameServerCredentials();
    const auto server = connectionDataProvider_->GetCachedGameServerConfiguration();
    // LoginParameters must run before the link is marked below: it leaves out a link that is
    // already marked as sent.
    const bool isSent =
        credentials && server &&
        gameServerConnection_->SendLogin(credentials->Username, credentials->Password, server->Zone, LoginParameters());
    auto& links = IDeepLinkingService::Current();
    // True while this login is the one that carries the mark. The first login sets both flags; if
    // it fails, TellLinkAgain clears both and the next login takes the link along again.
    tellsLink_ = isSent && !links.SentToGameServer();
    if (tellsLink_) links.SetSentToGameServer(true);
    return isSent;
}

// The version always goes along. Affiliate and match are each added only if the link has them.
engine::GameServerObject BaseGameServerConnectionService::LoginParameters() const {
    engine::GameServerObject parameters{{"deviceGameVersion", gameVersion_}};
    const auto& links = IDeepLinkingService::Current();
    const auto link = links.CurrentDeepLink();
    if (!link || links.SentToGameServer()) return parameters;
    if (link->Affiliate) parameters.Put("kwAffiliate", *link->Affiliate);
    if (link->Match) parameters.Put("kwMatch", *link->Match);
    return parameters;
}

/// The login that was to tell it has failed.
void BaseGameServerConnectionService::TellLinkAgain() {
    // The exchange makes a second call harmless, as when a login error is followed by a lost line.
    // After a successful login the flag is already false, and the link stays marked as told.
    if (std::exchange(tellsLink_, false)) IDeepLinkingService::Current().SetSentToGameServer(false);
}

// The arrival of the variables is the sign that the login succeeded. Later updates come through
// here too, when the callback has already been taken.
void BaseGameServerConnectionService::OnUserVariables(const ServerCommand&) {
    tellsLink_ = false;
    SafeInvoke(engine::Take(onLoginComplete_), std::nullopt);
}

void BaseGameServerConnectionService::OnLoginError(const ServerCommand& command) {
    // Before the callback, so that one which logs in again at once sends the link again.
    TellLinkAgain();
    const auto& answer = command.ClientEvent()->parameters;
    SafeInvoke(engine::Take(onLoginComplete_),
               RequestError::FromStatus(ServerObjectUtils::GetShort(answer, "errorCode", 0),
                                        ServerObjectUtils::GetString(answer, "errorMessage", "")));
}

void BaseGameServerConnectionService::Logout(OnCompleted onCompleted) {
    if (GetConnectionState() == State::LOGGED && !gameServerConnection_->SendLogout()) {
        return SafeInvoke(onCompleted, ConnectError("Error sending logout request"));
    }
    // Must be in place before FinishLogout, which takes it. Without a login no request is sent and
    // no event awaited, so the logout ends right here.
    onLogoutComplete_ = std::move(onCompleted);
    if (GetConnectionState() != State::LOGGED) FinishLogout();
}

void BaseGameServerConnectionService::OnLogout(const ServerCommand&) { FinishLogout(); }

// Listeners hear of it before the caller's callback, the other way round than in OnConnection.
void BaseGameServerConnectionService::FinishLogout() {
    OnLogoutEvent.InvokeSafe();
    SafeInvoke(engine::Take(onLogoutComplete_), std::nullopt);
}

// The session with the backend

void BaseGameServerConnectionService::OnPingPong(const ServerCommand&) {
    RefreshSession();
    OnPingPongEvent.InvokeSafe();
}

void BaseGameServerConnectionService::RefreshSession() {
    // Counted from 0, pongs one to five end here; the sixth sets the count back to 0 and
    // refreshes, and the next refresh comes with the twelfth.
    if (++pongsAccToRefreshSessionExpiration_ < PongsForSession) return;
    pongsAccToRefreshSessionExpiration_ = 0;
    connectionDataProvider_->RefreshLastSessionTimeCheck();
}

}  // namespace KestrowLib

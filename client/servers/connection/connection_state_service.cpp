#include "client/servers/connection/connection_state_service.h"

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_accounts.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/servers/connection/connection_logger.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

using engine::Task;

void ConnectionStateService::Describe(engine::ClassBuilder<ConnectionStateService>& type) {
    type.Implements<IConnectionStateService>()
        .Inject(&ConnectionStateService::server_)
        .Inject(&ConnectionStateService::signals_);
}

void ConnectionStateService::PostInjection() {
    context_ = IOC::ActiveContainer::CreateInstance<ConnectionContext>();
    context_->onUnmanagedError = OnFailed::Of<&ConnectionStateService::HandleError>(this);
    reconnection_ = std::make_unique<ReConnectionHelper>(*context_, machine_);
    notice_ = std::make_unique<WaitingNotice>(
        context_->issues, [this] { return MissingServer(); },
        engine::Delegate<void()>::Of<&ConnectionStateService::BeginAnew>(this));
    registration_ = std::make_shared<RegistrationConnectionState>(*context_);
    merge_ = std::make_shared<MergeConnectionState>(*context_);
    const auto request = std::make_shared<GameServerRequestConnectionState>(*context_);
    request->onLoginComplete = engine::Delegate<void()>::Of<&ConnectionStateService::OnLoginComplete>(this);

    machine_.OnStateEnterEvent.AddListener<&ConnectionStateService::OnStateEntered>(this);
    machine_.OnStateExitEvent.AddListener({*this, [](const std::string& id) {
                                               ConnectionLogger::Service().Debug()("Exiting connection state {0}", id);
                                           }});
    machine_.AddState(DataInitConnectionState::Name, std::make_shared<DataInitConnectionState>(*context_));
    machine_.AddState(AppInitConnectionState::Name, std::make_shared<AppInitConnectionState>(*context_));
    machine_.AddState(RegistrationConnectionState::Name, registration_);
    machine_.AddState(MergeConnectionState::Name, merge_);
    machine_.AddState(GameServerRequestConnectionState::Name, request);
    machine_.AddState(GameConnectedState::Name, std::make_shared<GameConnectedState>(*context_));
    machine_.AddState(GameConnectionErrorState::Name, std::make_shared<GameConnectionErrorState>(*context_));
}

std::string ConnectionStateService::CurrentState() const {
    return machine_.GetCurrentState() ? machine_.GetCurrentState()->Id() : std::string();
}

void ConnectionStateService::OnStateEntered(const std::string& id) {
    ConnectionLogger::Service().Debug()("Entering connection state {0}", id);
    const bool isOnTheWay = id == AppInitConnectionState::Name || id == GameServerRequestConnectionState::Name;
    if (isOnTheWay)
        TellWhenLate();
    else if (id != GameConnectedState::Name)
        notice_->End();
    if (id == RegistrationConnectionState::Name) ConnectionEvents::OnInvalidKWToken.InvokeSafe();
}

// The way in

void ConnectionStateService::Initialize() {
    if (machine_.GetCurrentState())
        return ConnectionLogger::Service().Error()("Trying to initialize ConnectionStateService when already running");
    signals_->Subscribe<&ConnectionStateService::OnKillConnection>(this);
    auto& gameServer = context_->gameServer.Service();
    gameServer.OnConnectionLostEvent.AddListener<&ConnectionStateService::OnLineLost>(this);
    gameServer.OnConnectionRetryEvent.AddListener<&ConnectionStateService::OnLineMending>(this);
    gameServer.OnConnectionResumeEvent.AddListener<&ConnectionStateService::OnResumed>(this);
    gameServer.OnPingPongEvent.AddListener<&ConnectionStateService::OnPingPong>(this);
    server_->SubscribeToServerEvent(*this, "roomJoin",
                                    ServerCommandHandler::Of<&ConnectionStateService::OnRoomJoin>(this));
    gameServer.OnLogoutEvent.AddListener({*this, [] { ConnectionEvents::OnLogoutComplete.InvokeSafe(); }});
    SceneTravel::OnTravelComplete.AddListener<&ConnectionStateService::OnTravelComplete>(this);
    machine_.GoTo(DataInitConnectionState::Name);
}

void ConnectionStateService::OnReceivedGlobalProperties() {
    context_->data->GPsReady = true;
    if (CurrentState() == DataInitConnectionState::Name) machine_.GoTo(AppInitConnectionState::Name);
}

void ConnectionStateService::OnLoginComplete() {
    if (!std::exchange(hasLoggedOnce_, true)) reconnection_->OnPlayerCame();
    wasRefused_ = false;
    server_->SetIsPauseInProgress(false);
    notice_->End();
    reconnection_->OnRestored();
    if (!server_->GetLastJoinedRoom()) notice_->Begin();  // it is the first room that the player waits for
    IAccounts::Current().SetGuestIsPlaying(context_->data->GetLoginPlatform() == LoginPlatform::Guest);
    const auto waiting = std::exchange(waiting_, std::nullopt);
    ConnectionEvents::OnLoginComplete.InvokeSafe();
    if (waiting) waiting->onLogin();
    isRenewalTried_ = false;
    RenewLogin();
}

/// While the old one still holds. Where the device's clock is wrong each login is old at once: one try has to do.
void ConnectionStateService::RenewLogin() {
    if (isRenewalTried_ || !context_->data->IsFreshKwTokenDue()) return;
    isRenewalTried_ = true;
    if (auto* const service = context_->platforms->GetPlatformService(context_->data->GetLoginPlatform()))
        service->Renew();
}

/// A reconnection tells what it does.
void ConnectionStateService::TellWhenLate() {
    if (!reconnection_->IsAtWork()) notice_->Begin();
}

/// The key of what the player waits for.
const char* ConnectionStateService::MissingServer() const {
    const std::string state = CurrentState();
    return state == AppInitConnectionState::Name             ? "connection.waiting.login"
           : state == GameServerRequestConnectionState::Name ? "connection.waiting.server"
                                                             : "connection.waiting.lobby";
}

/// From the first step that could be wrong: the addresses of the servers may be as well.
void ConnectionStateService::BeginAnew() {
    const std::string state = CurrentState();
    if (state == DataInitConnectionState::Name || state == AppInitConnectionState::Name)
        return static_cast<void>(RepeatStep());
    context_->isPlayerIn = false;
    reconnection_->TryAgain();
}

Task<> ConnectionStateService::RepeatStep() {
    auto* const state = dynamic_cast<ConnectionState*>(machine_.GetCurrentState());
    state->Stop();
    TellWhenLate();
    co_await context_->RefreshServers();
    if (machine_.GetCurrentState() == state) state->Start();
}

// Logins and merges

bool ConnectionStateService::IsSupported(LoginPlatform platform) const {
    return context_->platforms->GetPlatformService(platform) != nullptr;
}

void ConnectionStateService::WaitForLogin(engine::Delegate<void()> onLogin, OnFailed onFailed) {
    if (!onFailed) onFailed = OnFailed::Of<&ConnectionStateService::NotifyError>(this);
    waiting_ = {std::move(onLogin), std::move(onFailed)};
}

bool ConnectionStateService::IsLoggingIn() const {
    const std::string state = CurrentState();
    return waiting_ || state == GameServerRequestConnectionState::Name || state == GameConnectedState::Name;
}

void ConnectionStateService::Login(LoginPlatform platform, engine::Delegate<void()> onLogin, OnFailed onFailed) {
    if (CurrentState() != RegistrationConnectionState::Name || registration_->IsAtWork()) {
        ConnectionLogger::Service().Error()("Not in Registration State. Will not login.");
        return onFailed({.ErrorCode = RequestErrorCode::LoginError});
    }
    WaitForLogin(std::move(onLogin), std::move(onFailed));
    registration_->Serve(platform, {});
}

void ConnectionStateService::Merge(LoginPlatform platform, engine::Delegate<void()> onMerged, OnFailed onFailed) {
    if (CurrentState() != GameConnectedState::Name || context_->IsLeaving() || !IsConnectedAndLoggedInToGameServer())
        return onFailed({.ErrorCode = RequestErrorCode::MergeError});
    WaitForLogin(std::move(onMerged), std::move(onFailed));
    machine_.GoTo(MergeConnectionState::Name);
    merge_->Serve(platform, {});
}

/// Whoever asks while the player is on the way in again gets the same login.
void ConnectionStateService::ReloginToGameServer() {
    if (IsConnectedAndLoggedInToGameServer() && context_->isPlayerIn && !context_->IsLeaving()) Relogin();
}

Task<> ConnectionStateService::Relogin() {
    auto& gameServer = context_->gameServer.Service();
    context_->isPlayerIn = false;
    // The player leaves meanwhile, or has come in on another way.
    const auto isOvertaken = [this] {
        return CurrentState() != GameConnectedState::Name || context_->IsLeaving() || context_->isPlayerIn;
    };
    RequestError problem;
    try {
        co_await AwaitStep(gameServer, &IGameServerConnection::Logout);
        co_await context_->EnsureCredentials();
        if (isOvertaken()) co_return;
        co_await AwaitStep(gameServer, &IGameServerConnection::Login);
        if (isOvertaken()) co_return;
        context_->isPlayerIn = true;
        co_return ConnectionEvents::OnReloginComplete.InvokeSafe();
    } catch (const ConnectionException& error) {
        problem = error.Error;
    }
    if (isOvertaken()) co_return;
    // Credentials may be old, and are asked for anew on the usual way.
    if (IsLoginRefused(problem.ErrorCode) && context_->gameServer->IsConnected())
        machine_.GoTo(GameServerRequestConnectionState::Name);
    else
        HandleError(problem);
}

// When something goes wrong

void ConnectionStateService::HandleError(const RequestError& error) {
    const std::string state = CurrentState();
    ConnectionLogger::Service().Warning()("Request Error. State: {0} Code: {1} Message: {2}", state,
                                          int(error.ErrorCode), error.ErrorMessage);
    context_->LogError(error);
    notice_->End();
    const auto waiting = std::exchange(waiting_, std::nullopt);
    const bool isSessionOver = reconnection_->IsAtWork() && !context_->data->IsValidSession();  // not the login
    if (IsLoginRefused(error.ErrorCode) && !isSessionOver) return static_cast<void>(EndLogin(error, waiting));
    if (waiting) waiting->onFailed(error);

    if (error.ErrorCode == RequestErrorCode::Maintenance) {
        if (state == MergeConnectionState::Name) machine_.GoTo(GameConnectionErrorState::Name);  // it has failed
        HintAfterMaintenance(true);
    } else if (state == RegistrationConnectionState::Name) {
        return;  // the player chooses again
    } else if (state == DataInitConnectionState::Name || state == AppInitConnectionState::Name) {
        const auto again = [this, state, question = ++question_] {
            if (question == question_ && state == CurrentState()) RepeatStep();
        };
        context_->issues->NotifyError(error, {*this, again});
    } else if (context_->data->IsValidKwToken()) {
        if (state != GameConnectedState::Name) machine_.GoTo(GameConnectionErrorState::Name);
        reconnection_->OnAttemptFailed();
    } else {
        EndLogin({.ErrorCode = RequestErrorCode::Unauthorized}, {});
    }
}

void ConnectionStateService::NotifyError(const RequestError& error) {
    const bool isNews = error.ErrorCode != RequestErrorCode::None && !error.IsPlayersChoice;
    if (isNews) context_->issues->NotifyError(error, {}, {});
}

/// The servers don't know this login any more, whatever the game is doing. The player logs in anew.
Task<> ConnectionStateService::EndLogin(RequestError reason, std::optional<Waiting> waiting) {
    const bool isToBeTold = hasLoggedOnce_ && !waiting;
    if (CurrentState() == RegistrationConnectionState::Name)
        context_->data->UpdateLoginData({}, LoginPlatform::None);
    else
        co_await Disconnect();
    if (waiting) waiting->onFailed(reason);
    if (isToBeTold) NotifyError(reason);
}

/// The player is told until the maintenance is over; then the connection goes on where it stood. So they are when the
/// servers refuse everybody again and again and say that it isn't for maintenance.
Task<> ConnectionStateService::HintAfterMaintenance(bool isRefused) {
    if (std::exchange(isCheckingMaintenance_, true)) co_return;
    const bool isInMaintenance = co_await context_->data->FetchMaintenanceStatus();
    const bool isTold = isInMaintenance || (isRefused && std::exchange(wasRefused_, true));
    if (isTold) {
        engine::CompletionSource<> closed;
        const auto close = [closed]() mutable { closed.Complete(); };
        const auto onClosed = engine::Delegate<void()>::Free(close);
        const auto code = isInMaintenance ? RequestErrorCode::Maintenance : RequestErrorCode::ConnectionLost;
        context_->issues->NotifyError({.ErrorCode = code}, onClosed, {});
        co_await closed.Task();
    }
    isCheckingMaintenance_ = false;
    if (isInMaintenance) co_return static_cast<void>(HintAfterMaintenance(isRefused));
    const std::string state = CurrentState();
    const bool isOnTheWay = state == DataInitConnectionState::Name || state == AppInitConnectionState::Name ||
                            state == GameServerRequestConnectionState::Name;
    auto* const step = dynamic_cast<ConnectionState*>(machine_.GetCurrentState());
    if (isOnTheWay && step->IsAtWork()) co_return;  // it hears of everything that matters to it
    if (isOnTheWay)
        RepeatStep();
    else if (isTold)
        reconnection_->TryAgain();  // its own dialog had to make way
    else
        reconnection_->CheckAndRestoreConnection();
}

void ConnectionStateService::OnLineLost() {
    // While the game server is being asked for, that step itself hears of it.
    if (context_->IsLeaving() || CurrentState() != GameConnectedState::Name) return;
    ConnectionLogger::Service().Debug()("[ConnectionStateService] OnGameServerConnectionLost");
    reconnection_->CheckAndRestoreConnection();
}

/// The multiplayer client tries to go on with the same session, and tells when it can't.
void ConnectionStateService::OnLineMending() {
    if (context_->IsLeaving() || CurrentState() != GameConnectedState::Name) return;
    context_->issues->ShowLoading(true);
    ConnectionEvents::OnLostConnection.InvokeSafe();
}

/// A request had no answer. When the next one has none either, the line is dead, whatever it looks like.
Task<> ConnectionStateService::ProbeLine() {
    if (std::exchange(isProbing_, true)) co_return;
    const auto session = server_->GetPlayerClientUser();  // another one after each login
    const engine::GameServerObject nothing;
    const auto answer = co_await server_->Ask("lobby.timeserver", nothing);
    isProbing_ = false;
    if (answer.Success() || session != server_->GetPlayerClientUser()) co_return;
    if (IsConnectedAndLoggedInToGameServer()) server_->GetClientInstance().Disconnect();
}

void ConnectionStateService::CheckMaintenance() {
    if (IsConnectedAndLoggedInToGameServer())
        ProbeLine();
    else
        HintAfterMaintenance(false);
}

void ConnectionStateService::OnResumed() {
    server_->SetIsPauseInProgress(false);
    if (context_->IsLeaving() || CurrentState() != GameConnectedState::Name) return;
    ConnectionEvents::OnRecoveredConnection.InvokeSafe();
    reconnection_->OnRestored();
}

/// Nobody answers for a while, and that is no lost connection. When it was lost meanwhile, what the game asks of the
/// server waits until it is back.
void ConnectionStateService::OnPause(bool paused) {
    if (!hasLoggedOnce_) return;  // there is no connection to lose
    if (paused)
        pausedSince_ = TimeUtils::CurrentTimeMillis();
    else
        EndStaleConnection();
    if (paused || IsConnectedAndLoggedInToGameServer()) server_->SetIsPauseInProgress(paused);
    if (paused) return;
    reconnection_->OnPlayerCame();
    reconnection_->CheckAndRestoreConnection();
}

/// After a long pause the server has given the player up, though the line may still look whole from here.
void ConnectionStateService::EndStaleConnection() {
    const auto since = std::exchange(pausedSince_, std::nullopt);
    const std::int64_t longest = Settings::DefaultGameServerSettings::Current().ReconnectAfterPauseMs;
    if (!since || TimeUtils::CurrentTimeMillis() - *since <= longest) return;
    if (CurrentState() != GameConnectedState::Name || context_->IsLeaving()) return;
    if (!IsConnectedAndLoggedInToGameServer()) return;
    ConnectionLogger::Service().Info()("Returned from pause after long time, reconnecting");
    server_->GetClientInstance().Disconnect();
}

// Away from the game server

void ConnectionStateService::FullDisconnect(bool notify) {
    ConnectionLogger::Service().Warning()("Something went wrong. Full disconnect");
    if (!notify) return static_cast<void>(Disconnect());
    const engine::Delegate<void()> disconnect(*this, [this] { Disconnect(); });
    context_->issues->NotifyIssue(RequestIssueCode::DisconnectingToLoginScene, disconnect, disconnect);
}

Task<> ConnectionStateService::Disconnect() {
    machine_.GoTo(GameConnectionErrorState::Name);
    reconnection_->OnRestored();
    if (const auto waiting = std::exchange(waiting_, std::nullopt)) waiting->onFailed({});
    server_->SetIsPauseInProgress(false);
    hasLoggedOnce_ = false;
    co_await context_->LeaveGameServer();
    context_->data->PurgeCachedData();
    IAccounts::Current().SetGuestIsPlaying(false);
    machine_.GoTo(context_->data->IsValidSession() ? RegistrationConnectionState::Name : DataInitConnectionState::Name);
}

}  // namespace KestrowLib

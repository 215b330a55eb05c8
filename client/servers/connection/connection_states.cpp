#include "client/servers/connection/connection_states.h"

#include <cmath>

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/servers/connection/answer_in_time.h"
#include "client/servers/connection/connection_logger.h"
#include "client/servers/net/rest/rest_exceptions.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

using engine::Task;
using Kestrow::SDK::Http::Exceptions::PlayerGoneException;
using StepAnswer = std::optional<RequestError>;

namespace {

/// Nobody waits for long for a server that they leave.
constexpr float LongestGoodbye = 3;
constexpr float NextTry = 0.5f;

Task<> TellAfter(float seconds, engine::CompletionSource<StepAnswer> answer) {
    co_await engine::Delay(seconds);
    answer.Complete(RequestError{"No answer in time", RequestErrorCode::GameServerConnectError});
}

}  // namespace

bool IsLoginRefused(RequestErrorCode code) {
    return code == RequestErrorCode::Forbidden || code == RequestErrorCode::Unauthorized ||
           code == RequestErrorCode::BadRequest;
}

Task<> AwaitStep(IGameServerConnection& connection,
                 void (IGameServerConnection::*step)(IGameServerConnection::OnCompleted), float seconds) {
    engine::CompletionSource<StepAnswer> answer;
    const auto completed = [answer](const StepAnswer& error) mutable { answer.Complete(error); };
    TellAfter(seconds, answer);
    (connection.*step)(IGameServerConnection::OnCompleted::Free(completed));
    const StepAnswer error = co_await answer.Task();
    if (error) throw ConnectionException(*error);
}

Task<> ConnectionContext::Leave() {
    isPlayerIn = false;
    for (const auto step : {&IGameServerConnection::Logout, &IGameServerConnection::Disconnect}) {
        ConnectionLogger::Service().Info()(step == &IGameServerConnection::Logout ? "Logging out from game server"
                                                                                  : "Disconnecting from game server");
        try {
            co_await AwaitStep(gameServer.Service(), step, LongestGoodbye);
        } catch (const ConnectionException& error) {
            ConnectionLogger::Service().Warning()("Error during disconnection {0}", error.what());
        }
    }
    ConnectionLogger::Service().Info()("Disconnection completed");
    isLeaving_ = false;
    left_.Complete();
}

Task<> ConnectionContext::LeaveGameServer() {
    if (!std::exchange(isLeaving_, true)) {
        left_ = {};
        Leave();
    }
    return left_.Task();
}

void ConnectionContext::Describe(engine::ClassBuilder<ConnectionContext>& type) {
    type.Inject(&ConnectionContext::data)
        .Inject(&ConnectionContext::device)
        .Inject(&ConnectionContext::platforms)
        .Inject(&ConnectionContext::issues)
        .Inject(&ConnectionContext::gameServer)
        .Inject(&ConnectionContext::analytics)
        .Inject(&ConnectionContext::runtime)
        .Inject(&ConnectionContext::settings);
}

Task<> ConnectionContext::EnsureCredentials() {
    if (!data->GetCachedGameServerCredentials()) co_await data->FetchCredentials(true);
}

Task<> ConnectionContext::RefreshServers() {
    engine::CompletionSource<> answer;
    settings->InitializeSettingsFromServer(engine::Delegate<void()>::Free([answer]() mutable { answer.Complete(); }));
    const auto isAnswered = [answer] { return answer.IsDone(); };
    co_await engine::UntilOrAfter(LongestAnswer, isAnswered);
}

void ConnectionContext::LogError(const RequestError& error) {
    static constexpr std::pair<RequestErrorCode, const char*> Events[] = {
        {RequestErrorCode::InitializationError, "initialization_error"},
        {RequestErrorCode::LoginError, "login_error"},
        {RequestErrorCode::MergeError, "merge_error"}};
    for (const auto& [code, event] : Events)
        if (code == error.ErrorCode)
            analytics->LogEvent(event, {analytics->CreateDeviceIdParameter(), analytics->CreateSessionIdParameter()});
}

Task<> ConnectionState::Run(int visit) {
    working_ = visit;
    std::optional<RequestError> problem;
    try {
        co_await Work(visit);
    } catch (const ConnectionException& error) {
        problem = error.Error;
    } catch (const engine::OperationCanceledException&) {
        throw;  // the program ends
    } catch (const std::exception& error) {
        problem = {error.what(), RequestErrorCode::Native};
    }
    if (IsOver(visit)) co_return;
    working_ = -1;
    if (problem) Report(*problem);
}

void ConnectionState::LogPlatformEvent(LoginPlatform platform, const std::string& word) {
    using Kestrow::SDK::Extensions::EnumExtensions::ToString;
    context_.analytics->LogEvent(word + "_" + ToString(platform), {context_.analytics->CreateSessionIdParameter()});
}

// From the start of the program

bool DataInitConnectionState::CanTransition(const BaseState& newState) const {
    const auto& data = context_.data.Service();
    return ConnectionState::CanTransition(newState) && data.GPsReady && !data.CountryCode().empty() &&
           !data.SessionId().empty();
}

Task<> DataInitConnectionState::Work(int visit) {
    context_.data->FetchSessionId();
    co_await context_.data->FetchCountryCode();
    // Also when the global properties have come in the meantime, and have gone on with the country that was there.
    ConnectionEvents::OnInitialConnectionDataReady.InvokeSafe();
    if (!IsOver(visit)) GoTo(AppInitConnectionState::Name);  // refused until the global properties are there
}

Task<> AppInitConnectionState::Work(int visit) {
    context_.data->FetchKwToken();
    const std::string deviceId = co_await context_.device->KestrowDeviceId();
    if (IsOver(visit)) co_return;
    if (deviceId.empty()) throw ConnectionException({.ErrorCode = RequestErrorCode::InitializationError});
    ConnectionEvents::OnDeviceIdDataReady.InvokeSafe(deviceId);
    if (IsOver(visit)) co_return;
    if (context_.data->IsValidKwToken())
        co_await AskForSession(visit);
    else if (EnvironmentUtils::IsFacebook(context_.runtime->Environment()))
        co_await LogInWithPage(visit);
    else
        GoTo(RegistrationConnectionState::Name);
}

/// The page of the social network that the game runs in vouches for the player.
Task<> AppInitConnectionState::LogInWithPage(int visit) {
    ILoginPlatformService* const service = context_.platforms->GetPlatformService(LoginPlatform::Facebook);
    if (!service) co_return GoTo(RegistrationConnectionState::Name);
    const engine::Table usual;
    co_await service->Login(usual);
    co_await context_.data->FetchCredentials(true);
    if (!IsOver(visit)) GoTo(GameServerRequestConnectionState::Name);
}

/// The game server is asked for at the same time: a session isn't needed for that.
Task<> AppInitConnectionState::AskForSession(int visit) {
    const Task<> server = context_.data->FetchGameServerConfiguration();
    server.Error();  // matters only to a player who has a session
    try {
        co_await context_.data->FetchCredentials(context_.data->DidCreateNewSession());
    } catch (const ConnectionException& error) {
        if (IsOver(visit) || !IsLoginRefused(error.Error.ErrorCode)) throw;
        context_.data->UpdateLoginData({}, LoginPlatform::None);
        co_return GoTo(RegistrationConnectionState::Name);
    }
    if (IsOver(visit)) co_return;
    context_.expectedServer = server;
    GoTo(GameServerRequestConnectionState::Name);
}

// Logins and merges

void PlatformConnectionState::Serve(LoginPlatform platform, engine::Table parameters) {
    platform_ = platform;
    parameters_ = std::move(parameters);
    isAskedFor_ = true;
    Start();
}

Task<> PlatformConnectionState::Work(int visit) {
    if (!std::exchange(isAskedFor_, false)) co_return;
    const std::string word = EventWord();
    RequestError problem{"Nobody vouches for players of this platform", FailureCode()};
    bool isVouchedFor = false;
    try {
        ILoginPlatformService* const service = context_.platforms->GetPlatformService(platform_);
        if (!service) throw ConnectionException(problem);
        LogPlatformEvent(platform_, word + "_platform");
        co_await LogIn(*service, parameters_);
        if (IsOver(visit)) co_return;
        isVouchedFor = true;
        LogPlatformEvent(platform_, word + "_ok");
        co_await BeginSession(visit);
        if (IsOver(visit)) co_return;
        co_return GoTo(GameServerRequestConnectionState::Name);
    } catch (const ConnectionException& error) {
        problem = error.Error;
    }
    if (IsOver(visit)) co_return;
    if (!isVouchedFor) LogPlatformEvent(platform_, word + "_ko");
    throw ConnectionException(problem);
}

Task<> PlatformConnectionState::BeginSession(int) { return InTime(context_.data->FetchCredentials(true)); }

Task<> MergeConnectionState::BeginSession(int visit) {
    co_await context_.LeaveGameServer();
    if (!IsOver(visit)) co_await PlatformConnectionState::BeginSession(visit);
}

// The game server

Task<> GameServerRequestConnectionState::Work(int visit) {
    co_await context_.EnsureCredentials();
    if (!IsOver(visit)) co_await FindServer(visit);
    if (IsOver(visit)) co_return;
    IGameServerConnection& server = context_.gameServer.Service();
    ConnectionLogger::Service().Debug()("[GameServerRequestConnectionState] Connecting to game server");
    if (!server.IsConnected() && !server.IsConnectedAndLoggedIn()) {
        try {
            co_await AwaitStep(server, &IGameServerConnection::Connect);
        } catch (const ConnectionException& error) {
            ConnectionLogger::Service().Warning()("[GameServerRequestConnectionState] Connection response error {0}",
                                                  error.what());
            throw;
        }
    }
    if (!IsOver(visit)) co_await LogIn(visit);
    if (IsOver(visit)) co_return;
    ConnectionLogger::Service().Debug()("[GameServerRequestConnectionState] Login successful");
    context_.isPlayerIn = true;
    GoTo(GameConnectedState::Name);
    onLoginComplete();
}

/// Credentials that the game server refuses, in codes of HTTP or of its own, may be old. New ones are asked for, once.
Task<> GameServerRequestConnectionState::LogIn(int visit) {
    IGameServerConnection& server = context_.gameServer.Service();
    ConnectionLogger::Service().Debug()("[GameServerRequestConnectionState] Trying to login into game server");
    try {
        co_return co_await AwaitStep(server, &IGameServerConnection::Login);
    } catch (const ConnectionException& error) {
        ConnectionLogger::Service().Warning()("[GameServerRequestConnectionState] Login error {0}", error.what());
        const RequestErrorCode code = error.Error.ErrorCode;
        if (IsOver(visit) || (code != RequestErrorCode::Native && !IsLoginRefused(code))) throw;
    }
    ConnectionLogger::Service().Warning()("The game server doesn't know these credentials. Asking for new ones");
    co_await context_.data->FetchCredentials(true);
    if (!IsOver(visit)) co_await AwaitStep(server, &IGameServerConnection::Login);
}

/// As long as it takes, since the backend may be gone for a moment. Who waits for it is told elsewhere, and may begin
/// anew.
Task<> GameServerRequestConnectionState::FindServer(int visit) {
    std::optional<Task<>> expected = std::exchange(context_.expectedServer, std::nullopt);
    while (!IsOver(visit)) {
        try {
            const Task<> answer = expected ? *expected : context_.data->FetchGameServerConfiguration();
            expected.reset();
            co_return co_await InTime(answer);
        } catch (const PlayerGoneException&) {  // the session is another player's than the one before: asked again
        } catch (const ConnectionException& error) {
            const RequestErrorCode code = error.Error.ErrorCode;
            const bool isLoginRefused = IsLoginRefused(code) && code != RequestErrorCode::BadRequest;
            if (code == RequestErrorCode::Maintenance || isLoginRefused) throw;
        }
        ConnectionLogger::Service().Warning()(
            "{0} failed. Probably caused by a disconnection during the request. Trying again in {1} ms",
            "TryFetchGameServerConfiguration", std::lround(NextTry * 1000));
        co_await engine::Delay(NextTry);
    }
}

}  // namespace KestrowLib

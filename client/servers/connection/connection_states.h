#pragma once

#include "client/base/core/neighbours/i_connection_issue_notifier.h"
#include "client/base/core/neighbours/i_online_system_analytics.h"
#include "client/base/core/statemachine/by_id/base_state.h"
#include "client/servers/connection/connection_data_provider.h"
#include "client/servers/connection/login_platforms.h"
#include "client/servers/net/connection/i_game_server_connection.h"
#include "client/servers/settings/runtime_settings.h"
#include "client/servers/settings/server/server_settings_manager.h"

namespace KestrowLib {

/// What the states of the connection share, and where they report what they can't do.
struct ConnectionContext : virtual engine::Tracked {
    static void Describe(engine::ClassBuilder<ConnectionContext>& type);

    IOC::ServiceBridge<IConnectionData> data;
    IOC::ServiceBridge<IDeviceIdentification> device;
    IOC::ServiceBridge<ILoginPlatformProviderService> platforms;
    IOC::ServiceBridge<IConnectionIssueNotifier> issues;
    IOC::ServiceBridge<IGameServerConnection> gameServer;
    IOC::ServiceBridge<IOnlineSystemAnalytics> analytics;
    IOC::ServiceBridge<IRuntimeSettingsProvider> runtime;
    IOC::ServiceBridge<Settings::IServerSettingsManager> settings;
    engine::Delegate<void(const RequestError&)> onUnmanagedError;

    /// Out of the session with the game server and off the line, whatever it answers. Ends before anybody connects
    /// anew: whoever asks meanwhile waits for the same end.
    engine::Task<> LeaveGameServer();
    bool IsLeaving() const { return isLeaving_; }
    /// The game server lets the player play. The line alone says so too early, before it has told who the player is.
    bool isPlayerIn = false;
    /// The credentials of the present login, for the game server.
    engine::Task<> EnsureCredentials();
    /// The answer to which game server it is, for whoever connects next: it was asked for beside the session.
    std::optional<engine::Task<>> expectedServer;
    /// Where the servers are may have changed, or was told wrongly. Ends soon, whether there was news or not.
    engine::Task<> RefreshServers();
    /// Analytics hear of logins that fail.
    void LogError(const RequestError& error);

private:
    engine::Task<> Leave();

    bool isLeaving_ = false;
    engine::CompletionSource<> left_;
};

/// A step on the way from the start of the program to a player who is logged in. Its work belongs to one visit: an
/// answer that comes when the machine has gone on is dropped.
class ConnectionState : public States::BaseState {
public:
    explicit ConnectionState(ConnectionContext& context) : context_(context) {}

    /// Begins the visit's work anew.
    void Start() { Run(++visit_); }
    /// What is under way counts no more.
    void Stop() { ++visit_; }
    /// It hasn't come to an end yet, good or bad.
    bool IsAtWork() const { return working_ == visit_; }

protected:
    void OnEnter() override { Start(); }
    void OnExit() override { Stop(); }

    /// The work. What it throws is reported, if the visit isn't over by then.
    virtual engine::Task<> Work(int /*visit*/) { return engine::Task<>::Done(); }
    bool IsOver(int visit) const { return visit != visit_; }
    void Report(const RequestError& error) { context_.onUnmanagedError(error); }
    void LogPlatformEvent(LoginPlatform platform, const std::string& word);

    ConnectionContext& context_;

private:
    engine::Task<> Run(int visit);
    int visit_ = 0;
    int working_ = -1;  ///< the visit whose work is under way
};

/// Country and session. Left once the global properties are there as well.
class DataInitConnectionState : public ConnectionState {
public:
    static constexpr const char* Name = "DataInitConnectionState";
    using ConnectionState::ConnectionState;
    bool CanTransition(const BaseState& newState) const override;

protected:
    engine::Task<> Work(int visit) override;
};

/// The device's name at the backend, and a session for the login that the device remembers.
class AppInitConnectionState : public ConnectionState {
public:
    static constexpr const char* Name = "AppInitConnectionState";
    using ConnectionState::ConnectionState;

protected:
    engine::Task<> Work(int visit) override;

private:
    engine::Task<> AskForSession(int visit);
    engine::Task<> LogInWithPage(int visit);
};

/// Serves a login or a merge that the player asks for, one at a time; then the game server is asked.
class PlatformConnectionState : public ConnectionState {
public:
    using ConnectionState::ConnectionState;
    /// What goes wrong is reported.
    void Serve(LoginPlatform platform, engine::Table parameters);

protected:
    engine::Task<> Work(int visit) override;
    virtual engine::Task<KestrowToken> LogIn(ILoginPlatformService& service, engine::Table parameters) = 0;
    /// With the backend, for the login that is new now.
    virtual engine::Task<> BeginSession(int visit);
    virtual RequestErrorCode FailureCode() const = 0;
    virtual const char* EventWord() const = 0;

private:
    LoginPlatform platform_ = LoginPlatform::None;
    engine::Table parameters_;
    bool isAskedFor_ = false;
};

class RegistrationConnectionState : public PlatformConnectionState {
public:
    static constexpr const char* Name = "RegistrationConnectionState";
    using PlatformConnectionState::PlatformConnectionState;

protected:
    engine::Task<KestrowToken> LogIn(ILoginPlatformService& service, engine::Table parameters) override {
        return service.Login(std::move(parameters));
    }
    RequestErrorCode FailureCode() const override { return RequestErrorCode::LoginError; }
    const char* EventWord() const override { return "login"; }
};

class MergeConnectionState : public PlatformConnectionState {
public:
    static constexpr const char* Name = "MergeConnectionState";
    using PlatformConnectionState::PlatformConnectionState;

protected:
    engine::Task<KestrowToken> LogIn(ILoginPlatformService& service, engine::Table) override { return service.Merge(); }
    engine::Task<> BeginSession(int visit) override;
    RequestErrorCode FailureCode() const override { return RequestErrorCode::MergeError; }
    const char* EventWord() const override { return "merge"; }
};

/// Which game server, the line to it, and the player's login there.
class GameServerRequestConnectionState : public ConnectionState {
public:
    static constexpr const char* Name = "GameServerRequestConnectionState";
    using ConnectionState::ConnectionState;
    /// Once the player is logged in.
    engine::Delegate<void()> onLoginComplete;

protected:
    engine::Task<> Work(int visit) override;

private:
    engine::Task<> FindServer(int visit);
    engine::Task<> LogIn(int visit);
};

/// The player is in.
class GameConnectedState : public ConnectionState {
public:
    static constexpr const char* Name = "GameConnectedState";
    using ConnectionState::ConnectionState;
};

/// Something went wrong, and whoever takes care of it decides where to go.
class GameConnectionErrorState : public ConnectionState {
public:
    static constexpr const char* Name = "GameConnectionErrorState";
    using ConnectionState::ConnectionState;
};

/// The servers don't know the login that they were given, and won't know it later.
bool IsLoginRefused(RequestErrorCode code);

/// Seconds after which a game server that says nothing counts as one that doesn't answer.
constexpr float LongestStep = 15;
/// Awaits a step of the game server; fails with a ConnectionException, also when no answer comes in time.
engine::Task<> AwaitStep(IGameServerConnection& connection,
                         void (IGameServerConnection::*step)(IGameServerConnection::OnCompleted),
                         float seconds = LongestStep);

}  // namespace KestrowLib

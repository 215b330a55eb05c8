#include "client/shell/guest_session.h"

#include "client/core/ioc/active_container.h"
#include "client/core/neighbours/connection_events.h"
#include "client/core/neighbours/scene_travel.h"
#include "engine/app/application.h"
#include "engine/console/console.h"

namespace TandrelRudivirod::Application {
namespace {

constexpr float RetrySeconds = 2;

using KestrowLib::ConnectionEvents;
using KestrowLib::RequestErrorCode;
using Completed = KestrowLib::IGameServerConnection::OnCompleted;

}  // namespace

void GuestSession::Describe(engine::ClassBuilder<GuestSession>& type) {
    type.Implements<IConnectionStateService>()
        .Inject(&GuestSession::signals_)
        .Inject(&GuestSession::issues_)
        .Inject(&GuestSession::account_)
        .Inject(&GuestSession::connection_)
        .Inject(&GuestSession::server_);
}

void GuestSession::Initialize() {
    if (std::exchange(isStarted_, true)) return;
    player_ = KestrowLib::IOC::ActiveContainer::CreateInstance<KestrowLib::LocalPlayer>();
    player_->Start();
    signals_->Subscribe<&GuestSession::OnKillConnection>(this);
    connection_->OnConnectionLostEvent.AddListener<&GuestSession::OnLost>(this);
    connection_->OnConnectionRetryEvent.AddListener<&GuestSession::OnRetry>(this);
    connection_->OnConnectionResumeEvent.AddListener<&GuestSession::OnResumed>(this);
    connection_->OnPingPongEvent.AddListener<&GuestSession::OnPingPong>(this);
    KestrowLib::SceneTravel::OnTravelComplete.AddListener<&GuestSession::OnTravelComplete>(this);
    AnnounceStart();
}

/// Guests need neither a session nor a country before the settings. Whoever waits for them listens from its first
/// frame.
engine::Task<> GuestSession::AnnounceStart() {
    co_await engine::NextFrame();
    ConnectionEvents::OnInitialConnectionDataReady.InvokeSafe();
}

void GuestSession::OnReceivedGlobalProperties() {
    ConnectionEvents::OnDeviceIdDataReady.InvokeSafe(account_->KestrowDeviceId());
    if (account_->IsKnown())
        TryNow();
    else
        ConnectionEvents::OnInvalidKWToken.InvokeSafe();
}

void GuestSession::Login(KestrowLib::LoginPlatform platform) {
    if (IsSupported(platform))
        TryNow();
    else
        issues_->NotifyError({.ErrorCode = RequestErrorCode::LoginError}, {});
}

void GuestSession::TryNow() {
    if (!isConnecting_ && !connection_->IsConnectedAndLoggedIn()) Connect();
}

engine::Task<> GuestSession::Connect() {
    isConnecting_ = true;
    if (!hasAccount_) hasAccount_ = co_await account_->SignIn();
    if (!hasAccount_) co_return OnFailed(RequestErrorCode::ConnectionLost);
    if (connection_->IsConnected()) co_return OnConnected({});  // it was only the login that failed
    connection_->Connect(Completed::Of<&GuestSession::OnConnected>(this));
}

void GuestSession::OnConnected(const Error& error) {
    if (error) return OnFailed(RequestErrorCode::GameServerConnectError);
    connection_->Login(Completed::Of<&GuestSession::OnLoggedIn>(this));
}

void GuestSession::OnLoggedIn(const Error& error) {
    if (error) {
        engine::LogWarning("The login was refused: " + error->ErrorMessage);
        hasAccount_ = false;
        return OnFailed(RequestErrorCode::LoginError);
    }
    server_->SetIsPauseInProgress(false);
    isPingAwaited_ = isConnecting_ = false;
    wasLoggedIn_ = true;
    ConnectionEvents::OnLoginComplete.InvokeSafe();
}

void GuestSession::OnFailed(RequestErrorCode code) {
    server_->SetIsPauseInProgress(false);
    isConnecting_ = false;
    if (wasLoggedIn_) return TryLater();
    issues_->NotifyError({.ErrorCode = code}, engine::Delegate<void()>::Of<&GuestSession::TryNow>(this));
}

void GuestSession::TryLater() {
    engine::TaskScheduler::Current().Call(RetrySeconds, [self = engine::Ref<GuestSession>(this)] {
        if (self) self->TryNow();
    });
}

void GuestSession::CheckMaintenance() {
    // Ends in OnLost. Without a connection the next attempt is on its way already.
    if (connection_->IsConnectedAndLoggedIn()) ForceDisconnect();
}

void GuestSession::OnLost() {
    OnRetry();
    TryLater();
}

/// The multiplayer client itself tries to go on, and tells when it can't.
void GuestSession::OnRetry() { ConnectionEvents::OnLostConnection.InvokeSafe(); }

void GuestSession::OnResumed() {
    server_->SetIsPauseInProgress(false);
    ConnectionEvents::OnRecoveredConnection.InvokeSafe();
}

/// The first sign of life after a pause. What a match shows may be old.
void GuestSession::OnPingPong() {
    if (std::exchange(isPingAwaited_, false)) ConnectionEvents::OnPingPongReady.InvokeSafe();
}

/// Nobody answers for a while, and that is no lost connection. When it was lost meanwhile, what the game asks of the
/// server waits until it is back.
void GuestSession::OnPause(bool paused) {
    const bool isLoggedIn = connection_->IsConnectedAndLoggedIn();
    if (paused || isLoggedIn) server_->SetIsPauseInProgress(paused);
    isPingAwaited_ = !paused && isLoggedIn;
}

}  // namespace TandrelRudivirod::Application

#include "client/shell/guest_session.h"

#include "client/core/events/global_event_manager.h"
#include "client/core/ioc/active_container.h"
#include "client/core/neighbours/connection_events.h"
#include "client/core/neighbours/i_project_settings.h"
#include "client/core/neighbours/scene_travel.h"
#include "engine/app/application.h"
#include "engine/console/console.h"

namespace TandrelRudivirod::Application {
namespace {

constexpr float RetrySeconds = 2;

using KestrowLib::ConnectionEvents;
using KestrowLib::Events::GlobalEventManager;
using Completed = KestrowLib::IGameServerConnection::OnCompleted;

}  // namespace

void GuestSession::Describe(engine::ClassBuilder<GuestSession>& type) {
    type.Implements<IGuestSession>()
        .Inject(&GuestSession::signals_)
        .Inject(&GuestSession::settings_)
        .Inject(&GuestSession::account_)
        .Inject(&GuestSession::connection_)
        .Inject(&GuestSession::server_)
        .Inject(&GuestSession::play_);
}

void GuestSession::Start() {
    if (std::exchange(isStarted_, true)) return Announce();
    IGameController::SetCurrent(this);
    player_ = KestrowLib::IOC::ActiveContainer::CreateInstance<KestrowLib::LocalPlayer>();
    player_->Start();
    signals_->Subscribe<&GuestSession::OnTableChosen>(this);
    signals_->Subscribe<&GuestSession::OnKillConnection>(this);
    connection_->Init(KestrowLib::IProjectSettings::Current().GetGameVersion());
    connection_->OnConnectionLostEvent.AddListener<&GuestSession::OnLost>(this);
    connection_->OnConnectionRetryEvent.AddListener<&GuestSession::OnRetry>(this);
    connection_->OnConnectionResumeEvent.AddListener<&GuestSession::OnResumed>(this);
    connection_->OnPingPongEvent.AddListener<&GuestSession::OnPingPong>(this);
    GlobalEventManager::AddListener<&GuestSession::OnPause>(this);
    KestrowLib::SceneTravel::OnTravelComplete.AddListener<&GuestSession::OnTravelComplete>(this);
    Begin();
}

void GuestSession::Begin() {
    // The settings name the servers. When none come, the ones that the device has kept hold.
    settings_->InitializeSettingsFromServer({*this, [this] { Connect(); }});
}

void GuestSession::Tell(float progress, const std::string& problem) {
    state_.progress = progress;
    state_.problem = problem;
    Announce();
}

void GuestSession::TryLater() {
    engine::TaskScheduler::Current().Call(RetrySeconds, [self = engine::Ref<GuestSession>(this)] {
        if (!self || self->connection_->IsConnectedAndLoggedIn()) return;
        if (self->hasAccount_)
            self->Connect();
        else
            self->Begin();
    });
}

engine::Task<> GuestSession::Connect() {
    if (!hasAccount_) {
        Tell(0.1f);
        const bool isKnown = co_await account_->SignIn();
        if (!isKnown) {
            Tell(0.1f, "The servers can't be reached. Trying again…");
            co_return TryLater();
        }
        hasAccount_ = !account_->GetCachedAuthTokenString().empty();
    }
    if (connection_->IsConnected()) co_return OnConnected({});  // it was only the login that failed
    Tell(0.3f);
    connection_->Connect(Completed::Of<&GuestSession::OnConnected>(this));
}

void GuestSession::OnConnected(const std::optional<KestrowLib::RequestError>& error) {
    if (error) {
        server_->SetIsPauseInProgress(false);
        Tell(0.3f, "The game server can't be reached. Trying again…");
        return TryLater();
    }
    Tell(0.7f);
    connection_->Login(Completed::Of<&GuestSession::OnLoggedIn>(this));
}

void GuestSession::OnLoggedIn(const std::optional<KestrowLib::RequestError>& error) {
    server_->SetIsPauseInProgress(false);
    if (error) {
        engine::LogWarning("The login was refused: " + error->ErrorMessage);
        hasAccount_ = false;
        Tell(0.7f, "The game server doesn't let you in. Trying again…");
        return TryLater();
    }
    if (hasAccount_ && !std::exchange(isAnnounced_, true))
        GlobalEventManager::TriggerEvent(KestrowLib::Events::AppLoginEvent());
    isPingAwaited_ = false;
    ConnectionEvents::OnLoginComplete.InvokeSafe();
    server_->SendRequest("lobby.clientready", {});
    Tell(1);
}

void GuestSession::HintConnectionLost() {
    // Ends in OnLost. Without a connection the next attempt is on its way already.
    if (connection_->IsConnectedAndLoggedIn()) server_->GetClientInstance().Disconnect();
}

void GuestSession::OnLost() {
    OnRetry();
    TryLater();
}

/// The multiplayer client itself tries to go on, and tells when it can't.
void GuestSession::OnRetry() {
    ConnectionEvents::OnLostConnection.InvokeSafe();
    Tell(0.3f, "The connection is lost. Trying again…");
}

void GuestSession::OnResumed() {
    server_->SetIsPauseInProgress(false);
    ConnectionEvents::OnRecoveredConnection.InvokeSafe();
    Tell(1);
}

/// The first sign of life after a pause. What a match shows may be old.
void GuestSession::OnPingPong() {
    if (std::exchange(isPingAwaited_, false)) ConnectionEvents::OnPingPongReady.InvokeSafe();
}

/// Nobody answers for a while, and that is no lost connection. When it was lost meanwhile, what the game asks of the
/// server waits until it is back.
void GuestSession::OnPause(const KestrowLib::Events::AppLifeCyclePauseEvent& event) {
    const bool isLoggedIn = connection_->IsConnectedAndLoggedIn();
    if (event.PauseState || isLoggedIn) server_->SetIsPauseInProgress(event.PauseState);
    isPingAwaited_ = !event.PauseState && isLoggedIn;
}

void GuestSession::OnTableChosen(const Presentation::TableChosenSignal& signal) { Play(signal.mode, signal.table); }

engine::Task<> GuestSession::Play(std::string mode, std::string table) {
    const Domain::Requests::PlayGameRequestData wish{
        table, Domain::GameFramework::GameModeHelper::GetGameModeFromString(mode)};
    const bool accepted = co_await play_->SendAsync(wish);
    if (!accepted) engine::LogWarning("The game server has no table for " + mode);
}

}  // namespace TandrelRudivirod::Application

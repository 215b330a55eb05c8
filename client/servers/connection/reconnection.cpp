#include "client/servers/connection/reconnection.h"

#include "client/base/core/neighbours/connection_events.h"
#include "client/servers/connection/connection_logger.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

/// In seconds; and so often in a row, after which the line isn't what is wrong: another device of the same player may
/// want in as well, and the two would put each other out without end.
constexpr double ShortVisit = 10;
constexpr int MostShortVisits = 3;

/// Whoever doesn't want to try again now is told that it goes on all the same.
constexpr float LaterSeconds = 5;

/// There is no session yet that could be lost.
bool IsBeforeSession(const std::string& state) {
    return state.empty() || state == DataInitConnectionState::Name || state == AppInitConnectionState::Name ||
           state == RegistrationConnectionState::Name || state == MergeConnectionState::Name;
}

}  // namespace

void ReConnectionHelper::CheckAndRestoreConnection() {
    const std::string state = machine_.GetCurrentState() ? machine_.GetCurrentState()->Id() : std::string();
    if (IsBeforeSession(state))
        return ConnectionLogger::Service().Warning()("Connection lost hinted. But we are in state: {0}", state);
    if (context_.gameServer->IsConnectedAndLoggedIn() && context_.isPlayerIn && !context_.IsLeaving()) {
        ConnectionLogger::Service().Warning()("It's already connected and logged in");
        isPingAwaited_ = true;
        machine_.GoTo(GameConnectedState::Name);
        return;
    }
    if (step_ != Step::Idle) return;  // taken care of
    ConnectionLogger::Service().Warning()("Trying to reconnect to game server");
    Reconnect();
}

engine::Task<> ReConnectionHelper::Reconnect() {
    step_ = Step::Trying;
    const int attempt = ++attempt_;
    context_.issues->RemoveNotifications();
    ConnectionLogger::Service().Info()("Reconnecting to game server (Notify: {0}, Force: {1})", false,
                                       areServersDoubted_);
    if (attempt != attempt_) co_return;  // the player was about to log out, and has nothing more to wait for
    context_.issues->ShowLoading(true);
    ConnectionEvents::OnLostConnection.InvokeSafe();
    machine_.GoTo(GameConnectionErrorState::Name);  // out of a login that may be under way
    if (attempt == attempt_ && KeepsBreaking()) co_return Ask();
    AskWhenLate(attempt);
    co_await context_.LeaveGameServer();
    if (std::exchange(areServersDoubted_, false)) co_await context_.RefreshServers();
    if (attempt == attempt_) machine_.GoTo(GameServerRequestConnectionState::Name);
}

bool ReConnectionHelper::KeepsBreaking() {
    const bool isShort = restoredAt_ && engine::GameSeconds() - *restoredAt_ < ShortVisit;
    restoredAt_.reset();
    shortVisits_ = isShort ? shortVisits_ + 1 : 0;
    if (shortVisits_ < MostShortVisits) return false;
    ConnectionLogger::Service().Warning()("The connection is lost again and again. The player decides");
    shortVisits_ = 0;
    return true;
}

/// The backend may be as silent as the game server.
engine::Task<> ReConnectionHelper::AskWhenLate(int attempt) {
    const float seconds = float(std::max(context_.data->ServerReconnectTime(), 1));
    co_await engine::Delay(seconds);
    if (attempt != attempt_ || step_ != Step::Trying) co_return;
    ConnectionLogger::Service().Warning()("Too long without a connection. Forcing game server reconnection");
    machine_.GoTo(GameConnectionErrorState::Name);
    Ask();
}

void ReConnectionHelper::OnAttemptFailed() {
    if (step_ == Step::Trying)
        Ask();
    else
        CheckAndRestoreConnection();
}

void ReConnectionHelper::Ask() {
    if (!context_.data->IsValidSession()) return AskForSession();
    step_ = Step::Asking;
    const int attempt = ++attempt_;
    ConnectionLogger::Service().Info()("[ReconnectToGameServer] Notifying issue");
    const engine::Delegate<void()> tryNow(*this, [this] {
        OnPlayerCame();
        TryAgain();
    });
    context_.issues->NotifyIssue(RequestIssueCode::ReconnectingToGameServer, tryNow,
                                 {*this, [this, attempt] { TryLater(attempt); }});
}

void ReConnectionHelper::TryAgain() {
    step_ = Step::Idle;
    areServersDoubted_ = true;  // they didn't answer where they were
    CheckAndRestoreConnection();
}

engine::Task<> ReConnectionHelper::TryLater(int attempt) {
    co_await engine::Delay(LaterSeconds);
    if (attempt != attempt_) co_return;
    if (context_.data->IsValidSession())
        TryAgain();
    else
        RefreshSession();
}

// The backend may have forgotten the session meanwhile.

void ReConnectionHelper::AskForSession() {
    ConnectionLogger::Service().Warning()("Invalid session. Refreshing session id");
    step_ = Step::Asking;
    const int attempt = ++attempt_;
    context_.issues->NotifyIssue(RequestIssueCode::RefreshingSession, {*this, [this] { RefreshSession(); }},
                                 {*this, [this, attempt] { TryLater(attempt); }});
}

engine::Task<> ReConnectionHelper::RefreshSession() {
    const int attempt = ++attempt_;
    areServersDoubted_ = true;
    context_.issues->ShowLoading(true);
    context_.data->FetchSessionId();
    std::optional<RequestError> problem;
    try {
        co_await context_.data->FetchCredentials(true);
    } catch (const ConnectionException& error) {
        problem = error.Error;
    }
    if (attempt != attempt_) co_return;
    step_ = Step::Idle;
    if (problem) co_return context_.onUnmanagedError(*problem);
    Reconnect();
}

// It is back

void ReConnectionHelper::OnRestored() {
    ++attempt_;
    restoredAt_ = engine::GameSeconds();
    if (std::exchange(hasPlayerCome_, false)) restoredAt_.reset();  // so that the other device has enough of it first
    areServersDoubted_ = false;
    step_ = Step::Idle;
    isPingAwaited_ = false;
    context_.issues->ShowLoading(false);
    context_.issues->RemoveNotifications();
}

void ReConnectionHelper::OnPingPong() {
    if (!context_.isPlayerIn || !context_.gameServer->IsConnectedAndLoggedIn()) return;
    hasPlayerCome_ = false;  // they were in all the time: who puts them out from now on was taken up later
    if (!std::exchange(isPingAwaited_, false)) return;
    context_.issues->ShowLoading(false);
    if (IsAtWork()) OnRestored();  // else what the player reads is about something else
    ConnectionEvents::OnPingPongReady.InvokeSafe();
}

}  // namespace KestrowLib

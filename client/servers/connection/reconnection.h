#pragma once

#include <functional>
#include <optional>

#include "client/base/core/statemachine/by_id/state_machine.h"
#include "client/servers/connection/connection_states.h"

namespace KestrowLib {

/// Brings a lost session with the game server back: once without a word, then after asking the player. Whatever hints
/// at a loss may call it, as often as it likes.
class ReConnectionHelper : public virtual engine::Tracked {
public:
    ReConnectionHelper(ConnectionContext& context, States::StateMachine& machine)
        : context_(context), machine_(machine) {}

    /// The session may be lost. Before there is one, nothing happens.
    void CheckAndRestoreConnection();
    /// The same, whatever the player is asked at the moment. Asks first where the servers are.
    void TryAgain();
    /// It tells the player what is missing.
    bool IsAtWork() const { return step_ != Step::Idle; }
    /// The attempt that it made came to nothing.
    void OnAttemptFailed();
    /// The player is logged in again.
    void OnRestored();
    /// They have just taken up this device. Another one, on which the game is still open, has to leave them to it.
    void OnPlayerCame() { hasPlayerCome_ = true; }
    /// The game server has given a sign of life.
    void OnPingPong();
    /// The player was taken to another screen, or logs in as somebody else: nobody waits for a sign of life any more.
    void ForgetPing() { isPingAwaited_ = false; }

private:
    enum class Step {
        Idle,
        Trying,  ///< without a word
        Asking,  ///< the player has a dialog
    };
    engine::Task<> Reconnect();
    /// Soon after it was there again, and not for the first time.
    bool KeepsBreaking();
    engine::Task<> AskWhenLate(int attempt);
    void Ask();
    void AskForSession();
    engine::Task<> RefreshSession();
    engine::Task<> TryLater(int attempt);

    ConnectionContext& context_;
    States::StateMachine& machine_;
    Step step_ = Step::Idle;
    int attempt_ = 0;
    bool hasPlayerCome_ = false;  ///< and isn't in again since
    std::optional<double> restoredAt_;
    int shortVisits_ = 0;  ///< in a row
    bool isPingAwaited_ = false;
    bool areServersDoubted_ = false;
};

}  // namespace KestrowLib

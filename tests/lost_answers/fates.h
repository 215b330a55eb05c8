#pragma once

#include <functional>
#include <string>

#include "sandbox/backend/backend_call.h"
#include "tests/support/started_game.h"

namespace lost_answers {

/// What becomes of the answer to the call that moves something, and what the player does meanwhile.
enum class Fate {
    Calm,     ///< nothing goes wrong
    Unheard,  ///< the call never arrives
    // Carried out, but ...
    Lost,    ///< no answer comes
    Dead,    ///< the line is dead for a while, too, so that nobody can ask what became of it
    Late,    ///< the answer comes when nobody waits for it any more
    Failed,  ///< the answer is that it has failed; the game server has no such answers
    // The answer takes its time, and meanwhile ...
    Close,   ///< the player takes the back key twice
    Leave,   ///< sits down to a match
    Logout,  ///< logs out, and comes back to the same account
    Other,   ///< logs out, and a guest plays on
};
inline constexpr const char* FateNames[] = {"calm",   "unheard", "lost",  "dead",   "late",
                                            "failed", "close",   "leave", "logout", "other"};

/// The player can't know what became of it, and tries again.
inline bool IsRetried(Fate fate) { return fate >= Fate::Unheard && fate <= Fate::Failed; }

/// Stands between the game and its servers, and sees to the fate of one answer.
class Messenger {
public:
    explicit Messenger(test_support::StartedGame& game);

    /// `call` is one of the backend, "POST /path/unlock", or of the game server, "room.play". A path that ends there
    /// has a "$": "POST /merge$". Only the first one that comes from now on has this fate.
    void Expect(const std::string& call, Fate fate);
    /// From now on all works.
    void Rest();
    /// As often as something may have happened.
    void Update();

    /// How often the call has come since Expect.
    int Arrived() const { return arrived_; }

private:
    static constexpr double DeadSeconds = 12;

    sandbox::CallMishap Carry(const sandbox::BackendCall& call);
    std::optional<std::chrono::milliseconds> Carry(const std::string& answer);
    void FallSilent();
    double Now() const;

    test_support::StartedGame& game_;
    std::string call_;
    Fate fate_ = Fate::Calm;
    int arrived_ = 0;
    double silentUntil_ = 0;
};

}  // namespace lost_answers

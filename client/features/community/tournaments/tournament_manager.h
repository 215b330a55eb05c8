#pragma once

#include <map>
#include <optional>

#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/react/event.h"
#include "client/features/game_client/tournament.h"
#include "client/shell/neighbours/i_cup.h"
#include "engine/tasks/task.h"

namespace KestrowLib::Tournaments {

/// The cup that there is now, and how the player stands in it. It asks anew whenever a round should begin or end, and
/// between two cups while the player looks. Says so on the door and in the lobby when a match waits, and tells there
/// how one has ended.
class TournamentManager : public ICup {
public:
    static TournamentManager& Get();
    /// Once the services are there.
    void Start();

    /// The last one that the server told of: it may be over. None without one.
    const Tournament* ActiveTournament() const { return tournament_ ? &*tournament_ : nullptr; }
    /// The cup isn't over.
    bool HasNext() const { return tournament_ && hasNext_; }

    struct Standing {
        bool joined = false;
        bool playing = false;  ///< not out yet
        bool winner = false;   ///< of this round's match, or of all
        bool free = false;     ///< joins without paying
    };
    const Standing& OwnStanding() const { return standing_; }

    std::int32_t NextRound() const;
    /// The one that is played or waited for; none when all are over.
    const TournamentRound* CurrentRound() const;
    /// Until it begins or ends; below 0 when the server is late, or has nothing to wait for.
    std::int64_t SecondsLeft() const;
    bool CanPlay() const;
    /// Of a round, by its id; empty until they have been asked for.
    const std::vector<TournamentGame>& GamesOf(std::int32_t round) const;

    void RequestTournamentData();
    /// Who can't pay comes to the shop. It costs something: once, whatever else the server says meanwhile.
    void JoinTournament();
    bool IsJoining() const;
    void PlayTournamentRound();

    bool IsPlaying() const override;
    std::int64_t Prize() const override;
    bool SayIfMatchWaits() override;
    void ShowInLobby() override;

    Kestrow::SDK::React::Event<> OnChanged;

private:
    using Params = engine::GameServerObject;
    enum class Result { LoseRound, WinRound, WinTournament };

    void OnLogin();
    void OnTournamentNext(const Params& params);
    void OnTournamentInfo(const Params& params);
    void OnTournamentJoin(const Params& params);
    void OnResult(Result result, std::int64_t nextRound);
    /// There is news of the cup: what belongs to it is asked for, too.
    void Tell();
    void Show();
    void AnnounceRound();
    void SayThatRoundBegan(ScreenMoment moment);
    void RequestGames();
    void PlanQuestion();
    void Ask();
    /// A round of it will begin or end.
    bool IsAwaited() const { return HasNext() && CurrentRound(); }
    bool IsFollowed() const;
    engine::Task<> AskIn(float seconds);

    std::optional<Tournament> tournament_;
    std::map<std::int32_t, std::vector<TournamentGame>> games_;
    Standing standing_;
    bool hasNext_ = false;
    std::int64_t gamesKnownOf_ = 0;  ///< the round, and whether it was on
    std::int32_t announced_ = -1;    ///< the round that the player was told of
    double joinUntil_ = 0;           ///< in real seconds; the answer is lost then
    int questions_ = 0;              ///< only the last one that was planned is asked
    /// Seconds. A server that is late, or between two cups, is asked less and less often.
    static constexpr float FirstPause = 1;
    float patience_ = FirstPause;
};

}  // namespace KestrowLib::Tournaments

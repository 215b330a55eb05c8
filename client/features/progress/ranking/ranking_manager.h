#pragma once

#include "client/base/core/react/event.h"
#include "client/features/progress/ranking/ranking_records.h"
#include "client/servers/net/requests/ask_again.h"

namespace KestrowLib {

/// The best players of this week and of the last one: by trophies from the backend or, where the global properties say
/// so, by experience from the game server. The door "ranking" leads here.
class RankingManager : public virtual engine::Tracked {
public:
    static constexpr int RANKING_ELEMENTS = 25;

    static RankingManager& Current();
    /// Once the services are there.
    void Start();

    static bool IsNewRankingActive();
    /// Opens the ranking once it is known, or says that it can't be had. What is older than two minutes is asked for
    /// again, and everything once the week is over.
    void RequestRanking();
    /// For a screen that has counted down to the next list: it comes by OnChanged.
    void AwaitNextWeek();

    /// Fifty-one players who don't exist.
    static std::vector<UserRank> GetAMockedRank();
    /// Shows them as both weeks', to see the screen without results of a match.
    engine::Task<> OpenMockedRank();

    const PopupRankingCrownsData& Data() const { return data_; }
    /// Until the week ends; below 0 when it should have.
    std::int64_t SecondsLeft() const;
    Kestrow::SDK::React::Event<> OnChanged;

private:
    /// Whether it is there. Nothing when the question or the answer got lost.
    using Answer = engine::Task<std::optional<bool>>;

    bool IsKnown() const;
    engine::Task<> RequestRankingWithoutCache();
    static void OpenPopupRankingCached();
    engine::Task<> BringNextWeek();
    Answer Load();
    Answer LoadLeague();
    Answer LoadOlder();
    void Take(PopupRankingCrownsData data, std::int64_t loadedAt);
    void Forget();

    PopupRankingCrownsData data_;
    std::int64_t rankingResultTimestamp_ = 0;  ///< 0: has to be asked for anew
    int league_ = -1;
    std::optional<engine::Task<>> opening_;
    AskAgain nextWeek_{{*this, [this] { BringNextWeek(); }}};
};

}  // namespace KestrowLib

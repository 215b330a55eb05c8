#pragma once

#include "client/base/core/react/event.h"
#include "client/features/progress/ranking/ranking_records.h"
#include "engine/tasks/task.h"

namespace engine {
class GameServerObject;
}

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

    /// Fifty-one players who don't exist.
    static std::vector<UserRank> GetAMockedRank();
    /// Shows them as both weeks', to see the screen without results of a match.
    engine::Task<> OpenMockedRank();

    const PopupRankingCrownsData& Data() const { return data_; }
    /// Until the week ends; below 0 when it should have.
    std::int64_t SecondsLeft() const;
    Kestrow::SDK::React::Event<> OnChanged;

private:
    bool IsKnown() const;
    engine::Task<> RequestRankingWithoutCache();
    engine::Task<bool> Load();
    static void OpenPopupRankingCached();
    engine::Task<> RequestOlderRanking();
    void OnReceivedRankingStatus(const engine::GameServerObject& params);
    void OnReceivedRanking(const engine::GameServerObject& params);

    PopupRankingCrownsData data_;
    std::int64_t player_ = 0;  ///< who asked for it; 0: nobody has
    std::int64_t rankingResultTimestamp_ = 0;
    int league_ = -1;
    bool isLoading_ = false;
};

}  // namespace KestrowLib

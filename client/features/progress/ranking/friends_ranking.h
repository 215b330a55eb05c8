#pragma once

#include <optional>
#include <set>

#include "client/base/core/react/event.h"
#include "client/features/progress/ranking/ranking_records.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// The player and their friends by the experience of the week. The game server is asked for each of them when somebody
/// wants to see it, at most every two minutes.
class FriendsRanking : public virtual engine::Tracked {
public:
    static constexpr std::size_t MostFriends = 25;  ///< those who are likely to lead

    FriendsRanking();
    static FriendsRanking& Current();

    engine::Task<> Request();
    /// Nobody is missing: neither has the line kept anybody back, nor are there friends of whom the player hears now,
    /// nor has another week begun.
    bool IsWhole() const;
    const std::vector<UserRank>& Ranking() const { return ranking_; }
    Kestrow::SDK::React::Event<> OnChanged;

private:
    engine::Task<> Load();
    void Forget();

    std::vector<UserRank> ranking_;
    std::optional<std::set<std::int64_t>> friends_;  ///< who was asked for; none until all have been told of
    std::int64_t endOfWeek_ = 0;                     ///< as the RankingManager knew it when they were asked for
    std::int64_t loadedAt_ = 0;
    int requests_ = 0;  ///< since the game server is being asked; 0: it isn't
};

}  // namespace KestrowLib

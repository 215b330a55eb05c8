#pragma once

#include "client/base/core/react/event.h"
#include "client/features/progress/ranking/ranking_records.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// The player and their friends by the experience of the week. The game server is asked for each of them when somebody
/// wants to see it, at most every two minutes.
class FriendsRanking : public virtual engine::Tracked {
public:
    static constexpr std::size_t MostFriends = 25;  ///< those who are likely to lead

    static FriendsRanking& Current();

    engine::Task<> Request();
    const std::vector<UserRank>& Ranking() const { return ranking_; }
    Kestrow::SDK::React::Event<> OnChanged;

private:
    engine::Task<> Load(std::int64_t player);

    std::vector<UserRank> ranking_;
    std::int64_t player_ = 0;  ///< whose friends they are
    std::int64_t loadedAt_ = 0;
    bool isLoading_ = false;
};

}  // namespace KestrowLib

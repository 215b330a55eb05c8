#pragma once

#include "client/features/progress/ranking/ranking_records.h"
#include "engine/tasks/task.h"

/// The backend's rankings. The calls fail with what it says.
namespace KestrowLib::RankingApiRequests {

/// The player's own league is the first.
engine::Task<TrophiesLeaguePagination> GetLeagues(int page = 0, int max = 50);
/// The best come first. Without a number the backend chooses how many.
engine::Task<std::vector<UserRank>> GetRanking(int league, bool previousWeek, int max = -1, bool byCountry = false);

}  // namespace KestrowLib::RankingApiRequests

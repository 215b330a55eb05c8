#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/features/goods/records/older_benefit.h"

namespace KestrowLib {

/// A line of a ranking.
struct UserRank : ServerObjectWrapper<UserRank> {
    std::int64_t IdUser = -1;
    std::string Nickname = "JohnDoe";
    std::int32_t WeekTrophies = 0;  ///< or the experience of the week
    std::int32_t Position = -1;     ///< 1 is the first; nobody knows it below that
    std::int32_t Level = 0;         ///< told by the game server alone
    bool IsExperience = false;      ///< what is counted, in place of trophies

    void UpdateObject(const ServerObject& source);
};

/// Players who compete with each other, and what they can win.
struct TrophiesLeague : ServerObjectWrapper<TrophiesLeague> {
    std::int16_t League = -1;
    std::vector<BenefitWrapper> BenefitsByPos;  ///< that of the best place first

    void UpdateObject(const ServerObject& source);
};

struct TrophiesLeaguePagination : ServerObjectWrapper<TrophiesLeaguePagination> {
    std::vector<TrophiesLeague> Values;
    std::int64_t EndOfLeagues = -1;  ///< when the week ends, in milliseconds of the server's clock

    void UpdateObject(const ServerObject& source);
};

/// What the first one gets, as screens show it; there may be neither.
struct RankingPrize {
    explicit RankingPrize(const Core::IGive* benefit);

    std::optional<std::int64_t> Money;
    bool IsCredits = false;  ///< the money; else it is coins
    std::shared_ptr<KestrowLib::Item> Item;
    std::string Picture;  ///< of the item
};

/// What the screen of the ranking shows.
struct PopupRankingCrownsData {
    std::vector<UserRank> Ranking, RankingLastWeek;
    std::shared_ptr<const Core::IGive> Benefit;  ///< for the first one; there may be none
    std::int64_t EndOfLeaguesTimeStamp = -1;
};

}  // namespace KestrowLib

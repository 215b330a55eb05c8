#include "client/features/community/profile/profile_record.h"

#include <algorithm>

namespace KestrowLib {

float ProfileRecord::WinRate() const {
    return PlayedThisWeek < 1 ? 0 : std::min(1.f, float(WonThisWeek) / float(PlayedThisWeek));
}

void ProfileRecord::UpdateObject(const ServerObject& source) {
    const auto at = [](const auto& list, std::size_t place) { return place < list.size() ? list[place] : 0; };
    Id = source.GetLong("id", 0);
    Nickname = source.GetString("n");
    RealName = source.GetString("realName");
    const auto progress = source.GetLongArray("p");
    Level = at(progress, 1);
    LevelPercent = at(progress, 2);
    Coins = source.GetLong("cl", 0);
    const auto games = source.GetIntArray("wg");
    PlayedThisWeek = at(games, 0);
    WonThisWeek = at(games, 1);
    Trophies = source.GetInt("trophies", 0);
}

}  // namespace KestrowLib

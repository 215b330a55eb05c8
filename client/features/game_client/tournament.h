#pragma once

#include <cstdint>
#include <vector>

#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib::Tournaments {

/// Players meet in rounds; the winners go on. Times are those of the game server's clock, in milliseconds since 1970.
struct TournamentRound : ServerObjectWrapper<TournamentRound> {
    std::int32_t Id = 0;
    std::int64_t Start = 0, End = 0;
    bool Active = false;

    void UpdateObject(const ServerObject& source) {
        Id = source.GetInt("id", 0);
        Start = source.GetLong("start", 0);
        End = source.GetLong("end", 0);
        Active = source.GetBool("active", false);
    }
};

struct Tournament : ServerObjectWrapper<Tournament> {
    std::vector<TournamentRound> Rounds;

    void UpdateObject(const ServerObject& source) { source.Read("rounds", Rounds); }

    /// The index of the round that follows the last one that has ended at that time: the number of the rounds when all
    /// have. -1 without rounds.
    std::int32_t NextRound(std::int64_t serverTime) const {
        std::int32_t next = Rounds.empty() ? -1 : 0;
        for (std::size_t i = 0; i < Rounds.size(); ++i)
            if (Rounds[i].End < serverTime) next = std::int32_t(i) + 1;
        return next;
    }
};

}  // namespace KestrowLib::Tournaments

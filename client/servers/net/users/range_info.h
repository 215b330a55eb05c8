#pragma once

#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib {

/// One range of the player's loyalty or status levels, as "lobby.listRanges" lists them.
struct RangeInfo : ServerObjectWrapper<RangeInfo> {
    ServerObject Source;         ///< whoever shows a range knows what it reads of it
    double SpecialGameMult = 1;  ///< for the special games of this game

    void UpdateObject(const ServerObject& source);
};

}  // namespace KestrowLib

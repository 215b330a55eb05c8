#pragma once

#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib {

/// What the game server tells of a player: "lobby.profile", and "lobby.userVariables" later.
struct ProfileRecord : ServerObjectWrapper<ProfileRecord> {
    std::int64_t Id = 0;
    std::string Nickname, RealName;  ///< the latter only of those who share it
    std::int64_t Level = 0, LevelPercent = 0;
    std::int64_t Coins = 0;
    std::int32_t PlayedThisWeek = 0, WonThisWeek = 0;
    std::int32_t Trophies = 0;

    /// From 0 to 1.
    float WinRate() const;
    void UpdateObject(const ServerObject& source);
};

}  // namespace KestrowLib

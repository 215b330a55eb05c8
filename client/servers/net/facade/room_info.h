#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib {

/// What is played in the room that the player joined last, and for how much:
///   const RoomInfo room = RoomInfo::Current();
///   if (room.IsRoundsGame()) ShowRounds(room.Rounds);
struct RoomInfo : ServerObjectWrapper<RoomInfo> {
    /// Without a room all is as in a table that says nothing.
    static RoomInfo Current();
    /// The player sits at a table whose match hasn't begun, and gets the stake back when they leave.
    static bool IsWaiting();
    /// The match has ended, and nobody loses anything by leaving.
    static bool IsOver();
    /// Somebody is at the same table.
    static bool IsAtTheTable(std::int64_t account);

    std::string Name;
    std::string Type;  ///< the name of its game mode; that of the game when the room doesn't say
    bool Pairs = false, Private = false, Fast = false;
    bool Rookie = false;                 ///< for somebody who learns to play
    std::int32_t Rounds = 0;             ///< "ro"
    std::int32_t MaxPoints = 0;          ///< "mp": who has them ends a match of rounds
    std::int64_t BagCoins = 0;           ///< "bal": what the winners get
    std::int64_t BetCoins = 0;           ///< "bel": what each player pays
    std::optional<std::string> Special;  ///< only special tables have a name here
    std::int32_t Owner = -1;             ///< of a private room, by the id at the game server
    std::string Locale;
    std::string NextRoomAfterRookie;

    /// Who learns to play sees few buttons, if the server's options say so.
    bool HidesButtons() const;
    bool IsRoundsGame() const { return Rounds > 1 || MaxPoints != 0; }

    void UpdateObject(const ServerObject& source);
};

}  // namespace KestrowLib

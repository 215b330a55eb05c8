#pragma once

#include <string>

#include "client/shell/neighbours/i_friends.h"

namespace KestrowLib {

/// Where a friend is now.
enum class FriendPresence {
    Here,         ///< can be played with
    InMatch,      ///< can be asked all the same
    OtherServer,  ///< of this game
    OtherGame,
    Away
};
FriendPresence PresenceOf(const FriendExtract& one);
/// Be it in a match, or on another of its servers.
inline bool IsInThisGame(FriendPresence presence) {
    return presence != FriendPresence::Away && presence != FriendPresence::OtherGame;
}

/// In the player's language: "Here now", "Last here on Monday".
std::string DescribePresence(const FriendExtract& one);

/// A game of the house, by its number or the name that the backend has for it. Empty when nobody here has heard of it.
std::string NameOfGame(std::int32_t id, const std::string& uid = {});

/// The name that friends know each other by.
std::string DisplayNameOf(const FriendExtract& one);

}  // namespace KestrowLib

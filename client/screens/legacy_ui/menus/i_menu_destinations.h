#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/data/value.h"

namespace KestrowLib {

class MenuOptionWidget;

/// Where the tiles of the options menu lead, as far as other parts of the game have to open it.
class IMenuDestinations : public Neighbour<IMenuDestinations> {
public:
    /// "private_chat", "friends", "invite_friends", "store_webview", "options" or "ranking".
    virtual void Open(const std::string& /*name*/) {}
    /// Other games of the house, as the backend lists them.
    virtual void OpenMoreGames(const engine::ValueList& /*games*/) {}
    /// The page where players ask for help.
    virtual void OpenHelpDesk() {}
    /// A minigame by its id; empty for the one that was played last.
    virtual void OpenMinigame(const std::string& /*id*/) {}
    virtual void OpenTournament() {}

    /// The game has friends.
    virtual bool HasFriends() const { return true; }
    virtual bool IsChatOn() const { return true; }
    virtual void SetChatOn(bool /*isOn*/) {}
    /// Of people who want to be friends.
    virtual int FriendRequests() const { return 0; }
};

}  // namespace KestrowLib

#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/features/rooms/create_game_friend.h"

namespace KestrowLib {

class WebResponse;

/// Whom a new room is for: the friends who are here now, of whom the player chooses some, or the one who is challenged.
/// Others can be called by a link, or from a social network.
/// Children: "PanelRight" with the InvitedFriendList "VirtualListFriends", "LabelNoFriends", "LabelDisconnectedFriends"
/// and "ButtonInviteFriendsFacebook".
class InvitedFriends : public Node {
public:
    static void Describe(engine::ClassBuilder<InvitedFriends>& type);

    struct Challenge {
        std::int64_t account = -1;  ///< below 0: nobody
        std::string nickname = {};
        bool isFriend = false;
        explicit operator bool() const { return account >= 0; }
    };
    void Init(const Challenge& challenge);
    /// By which the server invites them.
    std::vector<std::string> Nicknames() const;
    /// To a room for so many players.
    void ShareLink(std::int64_t stake, int players);

private:
    /// The friends have changed: who has come or gone, and all of them after a new login. Those that the player has
    /// chosen stay so.
    void RefreshSocialUI();
    InvitedFriendProvider::Items FindPresent() const;
    void InviteByFacebook();
    void OnLink(const WebResponse& response);

    Challenge challenge_;
    std::shared_ptr<InvitedFriendProvider> people_ = std::make_shared<InvitedFriendProvider>();
};

}  // namespace KestrowLib

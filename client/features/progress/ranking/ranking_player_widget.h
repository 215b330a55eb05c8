#pragma once

#include "client/features/game_client/friend.h"
#include "client/screens/legacy_ui/node/node.h"

namespace KestrowLib {

/// A friend in a list of older screens, with a face if it has an Avatar beside it. In a ranking the row says the place.
/// Elsewhere it follows the player's list of friends: it says where the friend is, and offers what fits:
/// "ButtonChallenge", "ButtonChangeRoom" for another server, "ButtonInvite" for those who are away.
class RankingPlayerWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<RankingPlayerWidget>& type) { type.Base<Node>(); }

    /// Places begin at 0.
    void Init(const Friend& shown, int defaultZ, bool ranking, int pos);

protected:
    void OnAwake() override;

private:
    void UpdateWidget();
    void ShowFace();
    void ShowPlace();
    void ShowPresence();
    void Show(const char* child, bool isShown) const;

    void OnFriendsUpdated();
    void RequestChallenge();
    void RequestInvite();
    void ChangeServer();

    std::optional<Friend> friend_;
    bool ranking_ = false;
    int pos_ = 0;
};

}  // namespace KestrowLib

#pragma once

#include "client/screens/legacy_ui/menus/notifications_button.h"

namespace KestrowLib {

/// How many friends are here, on a tile of the older menu: in the label "FriendsCountLabel". It pops up with the first
/// of them, and shrinks to nothing when the last one has gone.
class FriendsOnlineNotification : public Node {
public:
    static void Describe(engine::ClassBuilder<FriendsOnlineNotification>& type);

protected:
    void OnAwake() override;

private:
    void UpdateFriendsCount();
};

/// The way to the friends panel in the corner menu of older screens, with the number of requests.
class FriendsCornerMenu : public NotificationsButton {
public:
    static void Describe(engine::ClassBuilder<FriendsCornerMenu>& type);

protected:
    void OnAwake() override;
    int GetNotificationNumber() const override;
};

}  // namespace KestrowLib

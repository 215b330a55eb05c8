#pragma once

#include "client/screens/legacy_ui/menus/notifications_button.h"

namespace KestrowLib {

namespace Settings {
struct UserInboxSettingsChangedEvent;
}

/// A sign on a tile of the older menu, with a number if it has a label of that name. It pops up when there is something
/// to tell, and shrinks to nothing when there isn't any more.
class TileNotification : public Node {
protected:
    void OnAwake() override;
    void ShowCount(std::size_t count, const char* label = "");

private:
    bool isShown_ = false;
};

/// How many friends are here: "FriendsCountLabel".
class FriendsOnlineNotification : public TileNotification {
public:
    static void Describe(engine::ClassBuilder<FriendsOnlineNotification>& type);

protected:
    void OnAwake() override;

private:
    void UpdateFriendsCount();
};

/// How many letters wait: "NumberLabel".
class InboxNotification : public TileNotification {
public:
    static void Describe(engine::ClassBuilder<InboxNotification>& type);

protected:
    void OnAwake() override;

private:
    void OnInboxChanged(const Settings::UserInboxSettingsChangedEvent&);
    void UpdateMessageCount();
};

/// There is a cup to play for.
class TournamentNotification : public TileNotification {
public:
    static void Describe(engine::ClassBuilder<TournamentNotification>& type);

protected:
    void OnAwake() override;

private:
    void ShowTournament();
};

/// The way to the friends panel in the corner menu of older screens, with the number of requests.
class FriendsCornerMenu : public NotificationsButton {
public:
    static void Describe(engine::ClassBuilder<FriendsCornerMenu>& type);

protected:
    void OnAwake() override;
    int GetNotificationNumber() const override;
};

/// The way to the friends panel from an older lobby, with the number of all that is new among friends.
class CommunityNotificationsButton : public NotificationsButton {
public:
    static void Describe(engine::ClassBuilder<CommunityNotificationsButton>& type);

protected:
    void OnAwake() override;
    int GetNotificationNumber() const override;

private:
    void Refresh() { UpdateNotificationCount(); }
};

}  // namespace KestrowLib

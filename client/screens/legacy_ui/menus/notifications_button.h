#pragma once

#include "client/screens/legacy_ui/menus/corner_menu.h"

namespace KestrowLib {

/// An item of the corner menu with a number on it: how much is new behind it. The scene counts them all together.
///   class ButtonInbox : public NotificationsButton {
///   protected:
///       int GetNotificationNumber() const override { return inbox_->UnreadCount(); }
///   };
class NotificationsButton : public CornerMenuButton, public IUnreadCount {
public:
    static void Describe(engine::ClassBuilder<NotificationsButton>& type);

    int GetUnreadCount() const override { return IsActive() ? GetNotificationNumber() : 0; }
    void UpdateNotificationCount(int newNotifications = 0);
    void OnCornerMenuExpand(bool expand) override;

protected:
    void OnStart() override;
    virtual int GetNotificationNumber() const { return 0; }

private:
    bool notificationsAtRight_ = true;
    Badge badge_;
};

}  // namespace KestrowLib

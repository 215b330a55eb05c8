#pragma once

#include "client/screens/legacy_ui/menus/notifications_button.h"

/// Opens the room's chat at an older table, with all that it has. A dot says that something is unread.
class WidgetButtonChat : public KestrowLib::NotificationsButton {
public:
    static void Describe(engine::ClassBuilder<WidgetButtonChat>& type);

protected:
    void OnStart() override;

private:
    void UpdateNotification(int count) { notificationIcon_->SetActive(count > 0); }

    engine::Ref<engine::SceneObject> notificationIcon_;
};

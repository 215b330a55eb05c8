#include "client/screens/legacy_ui/menus/notifications_button.h"

#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {

void NotificationsButton::Describe(engine::ClassBuilder<NotificationsButton>& type) {
    type.Base<CornerMenuButton>().Field("notificationsAtRight", &NotificationsButton::notificationsAtRight_);
}

void NotificationsButton::OnStart() {
    constexpr float Inset = 10;
    CornerMenuButton::OnStart();
    badge_.Attach(*this, notificationsAtRight_ ? Badge::Corner::UpperRight : Badge::Corner::UpperLeft, Inset);
    auto* scene = CurrentScene::Get();
    if (!scene) return;
    Core::ScenesLogic::BaseScene& base = scene->BaseScene();
    base.OnGatherUnreadCount.push_back(engine::Delegate<int()>::Of<&NotificationsButton::GetUnreadCount>(this));
    base.OnNotificationsUpdated.AddListener<&NotificationsButton::UpdateNotificationCount>(this);
    base.UpdateNotifications();
}

void NotificationsButton::UpdateNotificationCount(int) {
    if (IsActive()) badge_.SetCount(GetNotificationNumber());
}

void NotificationsButton::OnCornerMenuExpand(bool expand) {
    CornerMenuButton::OnCornerMenuExpand(expand);
    UpdateNotificationCount();
}

}  // namespace KestrowLib

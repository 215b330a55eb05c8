#include "client/features/chat/older_box/widget_button_chat.h"

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/servers/net/facade/room_info.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"

void WidgetButtonChat::Describe(engine::ClassBuilder<WidgetButtonChat>& type) {
    type.Base<NotificationsButton>().Field("notificationIcon", &WidgetButtonChat::notificationIcon_);
}

void WidgetButtonChat::OnStart() {
    using namespace KestrowLib;
    NotificationsButton::OnStart();
    if (RoomInfo::Current().HidesButtons()) return Object().SetActive(false);
    const auto open = [](Button&) {
        ChatSettings::SetFullScreen(false);  // the match stays in sight
        IPopups::Current().Open({.popup = "PopupRoomChat", .unique = true});
    };
    OnTouched = Callback::Free(open);
    UpdateNotification(0);
    if (auto* const scene = CurrentScene::Get())
        scene->BaseScene().OnNotificationsUpdated.AddListener<&WidgetButtonChat::UpdateNotification>(this);
}

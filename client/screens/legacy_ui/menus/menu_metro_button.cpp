#include "client/screens/legacy_ui/menus/menu_metro_button.h"

#include "client/screens/legacy_ui/menus/i_menu_destinations.h"
#include "client/screens/legacy_ui/menus/popup_menu_options.h"
#include "client/servers/net/facade/room_info.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {

void MenuMetroButton::Describe(engine::ClassBuilder<MenuMetroButton>& type) { type.Base<Button>(); }

void MenuMetroButton::OnStart() {
    Button::OnStart();
    if (RoomInfo::Current().HidesButtons()) return Object().SetActive(false);
    badge_.Attach(*this, Badge::Corner::UpperRight, 20);
    OnTouched = Callback::Free(&MenuMetroButton::ToggleMenu);
    if (auto* scene = CurrentScene::Get()) {
        scene->BaseScene().OnGatherUnreadCount.push_back(
            engine::Delegate<int()>::Of<&MenuMetroButton::UpdateNotificationCount>(this));
        scene->BaseScene().UpdateNotifications();
    }
}

void MenuMetroButton::SetParticle() {
    Button::SetParticle();
    Extensions::MiscExt::SetSortingOrder(ParticleToEmit(), Extensions::MiscExt::GetSortingOrder(*this) - 1);
}

void MenuMetroButton::ToggleMenu(Button& button) {
    if (auto* menu = FindPopup<PopupMenuOptions>()) return menu->Close();
    OpenPopupUnique<PopupMenuOptions>({button, [&button](PopupMenuOptions& menu) { KeepInFront(button, menu); }});
}

/// Until the menu closes.
void MenuMetroButton::KeepInFront(Button& button, Popup& menu) {
    const std::string layer = Extensions::MiscExt::GetSortingLayer(button);
    menu.OnOpen += Popup::Callback(button, [&button](Popup& open) {
        Extensions::MiscExt::SetSortingLayerRecursively(button, "Game popups");
        Extensions::MiscExt::IncSortingOrderRecursively(button, open.DefaultZ() + 500);
    });
    menu.OnClosed += Popup::Callback(button, [&button, layer](Popup& open) {
        Extensions::MiscExt::SetSortingLayerRecursively(button, layer);
        Extensions::MiscExt::IncSortingOrderRecursively(button, -open.DefaultZ() - 500);
    });
}

int MenuMetroButton::UpdateNotificationCount() {
    const int requests = IMenuDestinations::Current().FriendRequests();
    badge_.SetCount(requests);
    return requests;
}

}  // namespace KestrowLib

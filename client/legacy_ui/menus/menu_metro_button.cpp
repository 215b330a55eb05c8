/*
 * Opens and closes the options popup from one button and shows the number of friend requests on
 * its badge. OnStart either switches the button off, in rooms that hide buttons, or wires the
 * touch and joins the scene's gathering of unread counts. A popup opened from here gets two
 * callbacks that lift the button while it is open and put it back afterwards.
 */
#include "client/legacy_ui/menus/menu_metro_button.h"

#include "client/legacy_ui/menus/i_menu_destinations.h"
#include "client/legacy_ui/menus/popup_menu_options.h"
#include "client/net/facade/room_info.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {

void MenuMetroButton::OnStart() {
    Button::OnStart();
    // Leaves before anything is wired, so in such a room the button adds nothing to the scene's
    // unread count.
    if (RoomInfo::Current().HidesButtons()) return Object().SetActive(false);
    badge_.Attach(*this, Badge::Corner::UpperRight, 20);
    OnTouched = Callback::Of<&MenuMetroButton::Toggle>(this);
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

void MenuMetroButton::Toggle(Button&) {
    if (auto* menu = FindPopup<PopupMenuOptions>()) return menu->Close();
    OpenPopupUnique<PopupMenuOptions>({*this, [this](PopupMenuOptions& menu) { OnMenuOpened(menu); }});
}

/// Until the menu closes the button lies above it.
void MenuMetroButton::OnMenuOpened(Popup& menu) {
    // Read before OnOpen changes the layer; the closing callback keeps this copy to restore it.
    const std::string layer = Extensions::MiscExt::GetSortingLayer(*this);
    menu.OnOpen += Popup::Callback(*this, [this](Popup& open) {
        Extensions::MiscExt::SetSortingLayerRecursively(*this, "Game popups");
        Extensions::MiscExt::IncSortingOrderRecursively(*this, open.DefaultZ() + 500);
    });
    menu.OnClosed += Popup::Callback(*this, [this, layer](Popup& open) {
        Extensions::MiscExt::SetSortingLayerRecursively(*this, layer);
        // Takes back exactly what opening added: a DefaultZ of 100 gives +600, then -600.
        Extensions::MiscExt::IncSortingOrderRecursively(*this, -open.DefaultZ() - 500);
    });
}

int MenuMetroButton::UpdateNotificationCount() {
    const int requests = IMenuDestinations::Current().FriendRequests();
    badge_.SetCount(requests);
    return requests;
}

}  // namespace KestrowLib

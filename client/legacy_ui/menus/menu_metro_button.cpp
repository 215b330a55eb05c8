#include "client/legacy_ui/menus/menu_metro_button.h"

#include "client/core/ioc/active_container.h"
#include "client/legacy_ui/menus/i_menu_destinations.h"
#include "client/legacy_ui/menus/popup_menu_options.h"
#include "client/net/facade/i_game_server_client.h"
#include "client/net/objects/server_object_utils.h"
#include "client/settings/server/default_game_server_settings.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {

/// They are to play first.
bool MenuMetroButton::IsHiddenFromRookies() {
    if (!Settings::DefaultGameServerSettings::Current().Options.RookieHideButtons) return false;
    const auto client = IOC::ActiveContainer::Resolve<IGameServerClient>();
    return client && ServerObjectUtils::GetBool(client->GetRoomVariables("r"), "rookie", false);
}

void MenuMetroButton::OnStart() {
    Button::OnStart();
    if (IsHiddenFromRookies()) return Object().SetActive(false);
    badge_.Attach(*this, Badge::Corner::UpperRight, 20);
    OnTouched = Callback::Of<&MenuMetroButton::Toggle>(this);
    if (auto* scene = CurrentScene::Get()) {
        scene->BaseScene().OnGatherUnreadCount.push_back(
            engine::Delegate<int()>::Of<&MenuMetroButton::UpdateNotificationCount>(this));
        scene->BaseScene().UpdateNotifications();
    }
}

void MenuMetroButton::Toggle(Button&) {
    if (auto* menu = FindPopup<PopupMenuOptions>()) return menu->Close();
    OpenPopupUnique<PopupMenuOptions>({*this, [this](PopupMenuOptions& menu) { OnMenuOpened(menu); }});
}

/// Until the menu closes the button lies above it.
void MenuMetroButton::OnMenuOpened(Popup& menu) {
    const std::string layer = Extensions::MiscExt::GetSortingLayer(*this);
    menu.OnOpen += Popup::Callback(*this, [this](Popup& open) {
        Extensions::MiscExt::SetSortingLayerRecursively(*this, "Game popups");
        Extensions::MiscExt::IncSortingOrderRecursively(*this, open.DefaultZ() + 500);
    });
    menu.OnClosed += Popup::Callback(*this, [this, layer](Popup& open) {
        Extensions::MiscExt::SetSortingLayerRecursively(*this, layer);
        Extensions::MiscExt::IncSortingOrderRecursively(*this, -open.DefaultZ() - 500);
    });
}

int MenuMetroButton::UpdateNotificationCount() {
    const int requests = IMenuDestinations::Current().FriendRequests();
    badge_.SetCount(requests);
    return requests;
}

}  // namespace KestrowLib

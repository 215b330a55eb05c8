#include "client/features/older_table/table_buttons.h"

#include "client/base/core/neighbours/i_popups.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "engine/types/type.h"

namespace KestrowLib {

void WidgetButtonIncreaseBet::Describe(engine::ClassBuilder<WidgetButtonIncreaseBet>& type) { type.Base<Button>(); }

void WidgetButtonIncreaseBet::OnStart() {
    if (!Settings::DefaultGameServerSettings::Current().Options.IncreaseBetButtonEnabled)
        return Object().SetActive(false);
    Button::OnStart();
    OnTouched = Callback::Free([](Button&) {
        const engine::Table data{{"bel", RoomInfo::Current().BetCoins}};
        IPopups::Current().Open({.popup = "PopupIncreaseBet", .data = data, .unique = true});
    });
    if (RoomInfo::Current().HidesButtons()) Object().SetActive(false);
}

void WidgetButtonIncreaseBet::SoundOnClick() {
    if (auto* const audio = AudioManager::Instance()) audio->PlaySound("increaseBet", true);
}

void WidgetButtonPowerUps::Describe(engine::ClassBuilder<WidgetButtonPowerUps>& type) { type.Base<Button>(); }

void WidgetButtonPowerUps::OnStart() {
    Button::OnStart();
    const bool hasStore = engine::TypeRegistry::Instance().Find("PopupStoreWebview") != nullptr;
    if (!hasStore) return Object().SetActive(false);  // a tap would do nothing
    OnTouched = Callback::Free([](Button&) { IPopups::Current().Open({.popup = "PopupStoreWebview"}); });
}

}  // namespace KestrowLib

#include "client/match/frame/header/exit_game_corner_button.h"

#include "client/servers/net/facade/room_info.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {

void ExitGameCornerButton::Describe(engine::ClassBuilder<ExitGameCornerButton>& type) { type.Base<CornerMenuButton>(); }

void ExitGameCornerButton::OnStart() {
    CornerMenuButton::OnStart();
    if (Settings::DefaultGameServerSettings::Current().Options.RookieHideButtons)
        Object().SetActive(!RoomInfo::Current().Rookie);
    OnTouched += Callback::Free([](Button&) {
        if (auto* const scene = CurrentScene::Get()) scene->OnBackButtonPressed();
    });
}

}  // namespace KestrowLib

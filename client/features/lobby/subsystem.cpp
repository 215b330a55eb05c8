#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/lobby/balances.h"
#include "client/features/lobby/configured_modes.h"
#include "client/features/lobby/doors.h"
#include "client/features/lobby/footer.h"
#include "client/features/lobby/game_actions.h"
#include "client/features/lobby/info_popup.h"
#include "client/features/lobby/lobby_parts.h"
#include "client/features/lobby/lobby_scene.h"
#include "client/features/lobby/lobby_scene_listener.h"
#include "client/features/lobby/mode_selection.h"
#include "client/features/lobby/popup_door.h"
#include "client/features/lobby/room_manager.h"
#include "client/shell/scenes/current_scene.h"
#include "client/subsystems.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace TandrelRudivirod;
    using namespace Presentation;
    types.Add<FooterTabButton, FooterLobbyController, FooterMenu, FooterManager, RoomManager, LobbySceneListener>();
    types.Add<GameModeViewItem, GameModeSelectionScroll, GameModeIcon, RoomViewItem, RoomSelectionScroll>();
    types.Add<ModeSelectionScroll, ModeViewItem, InfoPopup>();
    types.Add<HeaderCommonController, PlayerProfile, RulesChoice, LineNotice>();
    types.Add<GameActionsHelper, Application::ScenesLogic::LobbyScene>();
    types.Add<KestrowLib::PopupDoor, KestrowLib::DoorBadge, KestrowLib::DoorNod>();
}

/// The player's own card.
void OpenProfile() {
    if (auto* const scene = KestrowLib::CurrentScene::Get())
        scene->OpenPlayerProfile(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
}

void StartServices() { KestrowLib::Doors::Current().SetOpener("profile", engine::Delegate<void()>::Free(OpenProfile)); }

}  // namespace

const Subsystem Subsystems::Lobby{.addTypes = AddTypes, .startServices = StartServices};

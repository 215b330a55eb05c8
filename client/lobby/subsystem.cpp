#include "client/lobby/balances.h"
#include "client/lobby/configured_modes.h"
#include "client/lobby/footer.h"
#include "client/lobby/info_popup.h"
#include "client/lobby/lobby_parts.h"
#include "client/lobby/lobby_scene_listener.h"
#include "client/lobby/lying_screen.h"
#include "client/lobby/mode_selection.h"
#include "client/lobby/room_manager.h"
#include "client/subsystems.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace TandrelRudivirod::Presentation;
    types.Add<FooterTabButton, FooterLobbyController, FooterMenu, FooterManager, RoomManager, LobbySceneListener>();
    types.Add<GameModeViewItem, GameModeSelectionScroll, GameModeIcon, RoomViewItem, RoomSelectionScroll>();
    types.Add<ModeSelectionScroll, ModeViewItem, InfoPopup>();
    types.Add<HeaderCommonController, PlayerProfile, RulesChoice, LineNotice, LyingCanvas, LyingPlace>();
}

}  // namespace

const Subsystem Subsystems::Lobby{.addTypes = AddTypes};

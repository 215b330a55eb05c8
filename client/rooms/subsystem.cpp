/*
 * Tells the engine's type registry about the lobby buttons, the match listings, the room popups
 * and their widgets. AddTypes does the registering and is handed over as a function in
 * Subsystems::Rooms, so nothing is registered until that function is called.
 */
#include "client/core/ioc/bucket.h"
#include "client/rooms/lobby_buttons.h"
#include "client/rooms/match_listing.h"
#include "client/rooms/new_lobby_widget.h"
#include "client/rooms/popup_create_game.h"
#include "client/rooms/popup_door.h"
#include "client/rooms/popup_game_duel.h"
#include "client/rooms/popup_increase_bet.h"
#include "client/rooms/popup_play_now.h"
#include "client/rooms/popup_waiting_users.h"
#include "client/subsystems.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib;
    // Types are named one by one, so a new popup or widget of the rooms needs its own entry here.
    types.Add<GenericLobbyButton, LobbyButton, LobbyButtonsManager, LobbyMenuMetroButton, LobbyUserAvatarWidget,
              NewLobbyWidget, PopupDoor>();
    types.Add<PopupMatchListing, WidgetMatchListingContent, WidgetMatchListingList, WidgetMatchListingRow>();
    types.Add<CreateGameFriendWidget, PopupCreateGame, PopupPlayNow>();
    types.Add<PopupWaitingUsers, WaitingUsersPlayerBoxWidget, WaitingUsersPlayerWidget>();
    types.Add<GameDuelPlayerWidget, PopupGameDuelVs2, PopupGameDuelVs3, PopupGameDuelVs4, PopupGameDuelVsPairs,
              PopupIncreaseBet>();
}

}  // namespace

const Subsystem Subsystems::Rooms{.addTypes = AddTypes};

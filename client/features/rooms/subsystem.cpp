#include "client/base/core/ioc/bucket.h"
#include "client/features/rooms/invited_friends.h"
#include "client/features/rooms/match_listing.h"
#include "client/features/rooms/popup_create_game.h"
#include "client/features/rooms/popup_game_duel.h"
#include "client/features/rooms/popup_increase_bet.h"
#include "client/features/rooms/popup_invite_to_table.h"
#include "client/features/rooms/popup_play_now.h"
#include "client/features/rooms/popup_waiting_users.h"
#include "client/features/rooms/stake_slider.h"
#include "client/subsystems.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib;
    types.Add<PopupMatchListing, WidgetMatchListingContent, WidgetMatchListingList, WidgetMatchListingRow>();
    types.Add<CreateGameFriendWidget, InvitedFriendList, InvitedFriends, PopupCreateGame, PopupInviteToTable,
              PopupPlayNow, StakeSlider>();
    types.Add<PopupWaitingUsers, WaitingUsersPlayerBoxWidget, WaitingUsersPlayerWidget>();
    types.Add<GameDuelPlayerWidget, PopupGameDuelVs2, PopupGameDuelVs3, PopupGameDuelVs4, PopupGameDuelVsPairs,
              PopupIncreaseBet>();
}

}  // namespace

const Subsystem Subsystems::Rooms{.addTypes = AddTypes};

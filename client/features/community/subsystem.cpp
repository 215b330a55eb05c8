#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/friends/friend_list_widget.h"
#include "client/features/community/friends/game_invitations.h"
#include "client/features/community/help_desk/zendesk_menu.h"
#include "client/features/community/inbox/popup_inbox.h"
#include "client/features/community/profile/player_face.h"
#include "client/features/community/profile/popup_user_profile.h"
#include "client/features/community/tournaments/popup_tournament_info.h"
#include "client/features/community/tournaments/popup_tournament_result.h"
#include "client/features/community/tournaments/popup_tournament_winners.h"
#include "client/subsystems.h"

namespace {

using namespace KestrowLib;

void AddTypes(engine::TypeRegistry& types) {
    using namespace UI::Friends;
    types.Add<PlayerFace, PopupUserProfile, ProfileActions, OwnProfileActions>();
    types.Add<CellLine, PopOver, FriendListWidget, FriendListElementWidget, WidgetFriendMenu>();
    types.Add<Settings::UserInboxSettings, UI::Inbox::InboxMessageRow, UI::Inbox::InboxMessageList, PopupInbox>();
    using namespace Model::Zendesk;
    types.Add<ZendeskItem, ZendeskList, ZendeskArticle, ZendeskForm, ZendeskMenu>();
    using namespace Tournaments;
    types.Add<WidgetTournamentPlayer, WidgetTournamentRoundDuel, WidgetTournamentRoundList, TournamentPrizes>();
    types.Add<PopupTournamentInfo, PopupTournamentWinners, PopupTournamentResult>();
}

/// They hear who comes, goes and asks before anybody looks.
void StartServices() {
    FriendListManager::Get().Start();
    GameInvitations::Get().Start();
    Model::Zendesk::HelpDesk::Start();
    Tournaments::TournamentManager::Get().Start();
}

}  // namespace

const Subsystem Subsystems::Community{.addTypes = AddTypes, .startServices = StartServices};

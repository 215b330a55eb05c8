#include "client/base/core/neighbours/i_popups.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/friends/friend_list_widget.h"
#include "client/features/community/friends/game_invitations.h"
#include "client/features/community/help_desk/zendesk_menu.h"
#include "client/features/community/inbox/popup_inbox.h"
#include "client/features/community/invitations/popup_invite_friends.h"
#include "client/features/community/invitations/popup_smart_invites.h"
#include "client/features/community/invitations/popup_welcome.h"
#include "client/features/community/panel/friends_notification_panel.h"
#include "client/features/community/panel/match_list_widget.h"
#include "client/features/community/panel/older_friend_list.h"
#include "client/features/community/panel/older_match_log.h"
#include "client/features/community/panel/older_notifications.h"
#include "client/features/community/panel/widget_friend_list.h"
#include "client/features/community/profile/player_face.h"
#include "client/features/community/profile/popup_user_profile.h"
#include "client/features/community/tournaments/popup_tournament_info.h"
#include "client/features/community/tournaments/popup_tournament_result.h"
#include "client/features/community/tournaments/popup_tournament_winners.h"
#include "client/features/lobby/doors.h"
#include "client/subsystems.h"

namespace {

using namespace KestrowLib;

void AddTypes(engine::TypeRegistry& types) {
    using namespace UI::Friends;
    types.Add<PlayerFace, PopupUserProfile, ProfileActions, OwnProfileActions>();
    types.Add<ListNotice, CellLine, PopOver, FriendListWidget, FriendListElementWidget, WidgetFriendMenu>();
    types.Add<WidgetFriendList, MatchListWidget, MatchListElementWidget, MatchDetails>();
    types.Add<OlderBar, OlderBarList, ContentMatchLog, WidgetMatchLogBar, ContentFriendList, WidgetFriendBar>();
    types.Add<FriendsOnlineNotification, InboxNotification, TournamentNotification, FriendsCornerMenu,
              CommunityNotificationsButton>();
    types.Add<FriendsNotificationPanel, FriendsNotificationSection, FriendsNotificationElement>();
    types.Add<Settings::UserInboxSettings, UI::Inbox::InboxMessageRow, UI::Inbox::InboxMessageList, PopupInbox>();
    types.Add<InviteCornerButton, InviteFriendsFriendWidget, InviteFriendsList, PopupInviteFriends,
              SmartInvitesProviderButton, PopupSmartInvites, WelcomeFriendWidget, PopupWelcome>();
    using namespace Model::Zendesk;
    types.Add<ZendeskItem, ZendeskList, ZendeskArticle, ZendeskForm, ZendeskMenu>();
    using namespace Tournaments;
    types.Add<WidgetTournamentPlayer, WidgetTournamentRoundDuel, WidgetTournamentRoundList, TournamentPrizes>();
    types.Add<PopupTournamentInfo, PopupTournamentWinners, PopupTournamentResult>();
}

void OpenPanel(UI::Friends::WidgetFriendList::Tab tab, std::string_view door) {
    const auto open = [tab] { UI::Friends::WidgetFriendList::ShowWidget(tab); };
    Doors::Current().SetOpener(door, engine::Delegate<void()>::Free(open));
}

/// They hear who comes, goes and asks before anybody looks.
void StartServices() {
    FriendListManager::Get().Start();
    GameInvitations::Get().Start();
    Model::Zendesk::HelpDesk::Start();
    const auto invite = [] { IPopups::Current().Open({.popup = "PopupSmartInvites", .unique = true}); };
    Doors::Current().SetOpener("invite", engine::Delegate<void()>::Free(invite));
    Tournaments::TournamentManager::Get().Start();
    using Tab = UI::Friends::WidgetFriendList::Tab;
    OpenPanel(Tab::Requests, "requests");
    OpenPanel(Tab::Matches, "matches");
}

}  // namespace

const Subsystem Subsystems::Community{.addTypes = AddTypes, .startServices = StartServices};

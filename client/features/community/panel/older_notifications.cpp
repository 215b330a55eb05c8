#include "client/features/community/panel/older_notifications.h"

#include <algorithm>

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/inbox/user_inbox_settings.h"
#include "client/features/community/tournaments/tournament_manager.h"
#include "client/features/lobby/doors.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/servers/net/requests/requests.h"

namespace KestrowLib {

// On tiles

void TileNotification::OnAwake() {
    Node::OnAwake();
    Transform().SetLocalScale({});
}

void TileNotification::ShowCount(std::size_t count, const char* label) {
    constexpr float Seconds = 0.25f;
    if (*label) SetChildText(label, std::to_string(count));
    if (std::exchange(isShown_, count > 0) == isShown_) return;
    StopAllActions();
    RunAction(NodeActionScaleTo::Create(Seconds, isShown_ ? 1 : 0)
                  ->SetInterpolator(isShown_ ? Interpolator::BounceOutInst : Interpolator::BounceInInst));
}

void FriendsOnlineNotification::Describe(engine::ClassBuilder<FriendsOnlineNotification>& type) { type.Base<Node>(); }

void FriendsOnlineNotification::OnAwake() {
    TileNotification::OnAwake();
    FriendListManager::Get().OnFriendsChanged.AddListener<&FriendsOnlineNotification::UpdateFriendsCount>(this);
    UpdateFriendsCount();
}

void FriendsOnlineNotification::UpdateFriendsCount() {
    const auto count = std::ranges::count_if(FriendListManager::Get().FriendList(), &FriendExtract::IsOnline);
    ShowCount(std::size_t(count), "FriendsCountLabel");
}

void InboxNotification::Describe(engine::ClassBuilder<InboxNotification>& type) { type.Base<Node>(); }

void InboxNotification::OnAwake() {
    TileNotification::OnAwake();
    Events::GlobalEventManager::AddListener<&InboxNotification::OnInboxChanged>(this);
    for (auto* const login : {&ConnectionEvents::OnLoginComplete, &ConnectionEvents::OnReloginComplete})
        login->AddListener<&InboxNotification::UpdateMessageCount>(this);
    UpdateMessageCount();
}

/// Between two logins nobody knows whose letters they are.
void InboxNotification::OnInboxChanged(const Settings::UserInboxSettingsChangedEvent&) {
    if (IGameClient::Current().MySelf()) UpdateMessageCount();
}

void InboxNotification::UpdateMessageCount() {
    ShowCount(Settings::UserInboxSettings::Messages().size(), "NumberLabel");
}

void TournamentNotification::Describe(engine::ClassBuilder<TournamentNotification>& type) { type.Base<Node>(); }

void TournamentNotification::OnAwake() {
    TileNotification::OnAwake();
    Tournaments::TournamentManager::Get().OnChanged.AddListener<&TournamentNotification::ShowTournament>(this);
    ShowTournament();
    GameRequests::RequestTournamentNext();
}

void TournamentNotification::ShowTournament() {
    ShowCount(Tournaments::TournamentManager::Get().HasNext() && ICurrentScene::Current().IsLobby());
}

// In the corner

void FriendsCornerMenu::Describe(engine::ClassBuilder<FriendsCornerMenu>& type) { type.Base<NotificationsButton>(); }

void FriendsCornerMenu::OnAwake() {
    NotificationsButton::OnAwake();
    OnTouched += Callback(*this, [](Button&) { FriendListManager::Get().ShowList(); });
}

int FriendsCornerMenu::GetNotificationNumber() const {
    const FriendListManager& friends = FriendListManager::Get();
    return friends.HasList() ? friends.ReceivedNotificationsCount() : 0;
}

// In the lobby

void CommunityNotificationsButton::Describe(engine::ClassBuilder<CommunityNotificationsButton>& type) {
    type.Base<NotificationsButton>();
}

void CommunityNotificationsButton::OnAwake() {
    NotificationsButton::OnAwake();
    BlockBehaviour = BlockInputBehaviour::WidgetOnly;
    Object().SetActive(FriendListManager::Get().HasList());
    OnTouched += Callback(*this, [](Button&) { FriendListManager::Get().ShowList(); });
    Doors::Current().OnChanged.AddListener<&CommunityNotificationsButton::Refresh>(this);
}

int CommunityNotificationsButton::GetNotificationNumber() const {
    constexpr int MaxDisplayedUnreadNotifications = 99;
    return std::min(Doors::Current().Badge("social"), MaxDisplayedUnreadNotifications);
}

}  // namespace KestrowLib

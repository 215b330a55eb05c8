#include "client/features/community/panel/older_friend_widgets.h"

#include <algorithm>

#include "client/features/community/friends/friend_list_manager.h"
#include "client/screens/legacy_ui/actions/node_actions.h"

namespace KestrowLib {

void FriendsOnlineNotification::Describe(engine::ClassBuilder<FriendsOnlineNotification>& type) { type.Base<Node>(); }

void FriendsOnlineNotification::OnAwake() {
    Node::OnAwake();
    Transform().SetLocalScale({});
    FriendListManager::Get().OnFriendsChanged.AddListener<&FriendsOnlineNotification::UpdateFriendsCount>(this);
    UpdateFriendsCount();
}

void FriendsOnlineNotification::UpdateFriendsCount() {
    constexpr float Seconds = 0.25f;
    const auto count = std::ranges::count_if(FriendListManager::Get().FriendList(), &FriendExtract::IsOnline);
    SetChildText("FriendsCountLabel", std::to_string(count));
    StopAllActions();
    RunAction(NodeActionScaleTo::Create(Seconds, count > 0 ? 1 : 0)
                  ->SetInterpolator(count > 0 ? Interpolator::BounceOutInst : Interpolator::BounceInInst));
}

void FriendsCornerMenu::Describe(engine::ClassBuilder<FriendsCornerMenu>& type) { type.Base<NotificationsButton>(); }

void FriendsCornerMenu::OnAwake() {
    NotificationsButton::OnAwake();
    OnTouched += Callback(*this, [](Button&) { FriendListManager::Get().ShowList(); });
}

int FriendsCornerMenu::GetNotificationNumber() const {
    const FriendListManager& friends = FriendListManager::Get();
    return friends.HasList() ? friends.ReceivedNotificationsCount() : 0;
}

}  // namespace KestrowLib

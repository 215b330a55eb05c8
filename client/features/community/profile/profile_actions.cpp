#include "client/features/community/profile/profile_actions.h"

#include "client/base/core/neighbours/i_private_chats.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/friends/friend_presence.h"
#include "client/features/community/friends/game_invitations.h"
#include "client/features/game_client/game_client.h"

namespace KestrowLib {

void ProfileActions::Describe(engine::ClassBuilder<ProfileActions>& type) {
    using Self = ProfileActions;
    type.Base<Actor>()
        .Field("buttonChallenge", &Self::buttonChallenge_)
        .Field("buttonFriendRequest", &Self::buttonFriendRequest_)
        .Field("buttonWrite", &Self::buttonWrite_)
        .Field("labelChallenge", &Self::labelChallenge_)
        .Field("labelPrice", &Self::labelPrice_)
        .Field("labelFriendRequest", &Self::labelFriendRequest_)
        .Field("labelBlock", &Self::labelBlock_)
        .Field("challengeFace", &Self::challengeFace_)
        .Field("firstFace", &Self::firstFace_)
        .Field("secondFace", &Self::secondFace_)
        .Operation("challenge", &Self::Challenge)
        .Operation("changeFriendship", &Self::ChangeFriendship)
        .Operation("write", &Self::Write)
        .Operation("toggleBlock", &Self::ToggleBlock);
}

/// Friends who aren't in this game can't be challenged. Of strangers nobody knows that.
void ProfileActions::Show(const ProfileRecord& profile) {
    profile_ = profile;
    FriendListManager& friends = FriendListManager::Get();
    friends.OnNotificationChange.AddListener<&ProfileActions::OnRequestsKnown>(this);
    friends.OnFriendsChanged.AddListener<&ProfileActions::OnFriendsKnown>(this);
    friends.LoadNotifications();
    const FriendExtract* const known = friends.FindFriend(profile.Id);
    isFriend_ = known != nullptr;
    isBlocked_ = friends.IsBlocked(profile.Id);

    const GameClient& client = *GameClient::Get();
    const bool isHere = !known || IsInThisGame(PresenceOf(*known));
    const std::int32_t level = client.GetMinLevelCreateGame();
    const bool isLocked = level >= 1 && client.Player().UserVariables.Level() < level;
    const bool canPlay = isHere && GameInvitations::CanInvite(profile.Id);
    buttonChallenge_->Object().SetActive(client.FeaturesChallengeButton() && canPlay);
    buttonChallenge_->ToggleInteractable(!isLocked && !GameInvitations::Get().IsAsked(profile.Id));
    if (isLocked)
        labelChallenge_->SetLabelText("PopupUserProfile.ChallengeLocked", {level});
    else
        labelChallenge_->SetLabelText("PopupUserProfile.Challenge");
    GameInvitations::ShowPrice(*labelPrice_);
    if (isLocked) labelPrice_->Object().SetActive(false);
    buttonWrite_->SetActive(IPrivateChats::HasCurrent());
    ShowFriendship();
    ShowBlock();
}

// Friendship

void ProfileActions::ShowFriendship() {
    const FriendListManager& friends = FriendListManager::Get();
    const bool isAsked = FriendListManager::Contains(friends.SentRequestList(), profile_.Id);
    const bool isAsking = FriendListManager::Contains(friends.ReceivedRequestList(), profile_.Id);
    friendship_ = isAsked ? Friendship::TakeBack : isAsking ? Friendship::Accept : Friendship::Ask;
    static constexpr const char* Labels[] = {"PopupUserProfile.RequestFriend", "PopupUserProfile.CancelRequestedFriend",
                                             "PopupUserProfile.AcceptFriendRequest"};
    labelFriendRequest_->SetLabelText(Labels[int(friendship_)]);
    const bool isOffered = !isFriend_ && !isBlocked_;
    buttonFriendRequest_->SetActive(isOffered);
    challengeFace_->SetSprite(isOffered ? secondFace_ : firstFace_);
}

/// Who seems to be a stranger may have asked, or been blocked, long ago. Whatever else changes, the player has done on
/// this card.
void ProfileActions::OnRequestsKnown() {
    if (friendship_ != Friendship::Ask || isBlocking_) return;
    isBlocked_ = FriendListManager::Get().IsBlocked(profile_.Id);
    ShowFriendship();
    ShowBlock();
    OnChanged.InvokeSafe();
}

/// The list of friends may come later than the card, and whoever was asked may agree meanwhile.
void ProfileActions::OnFriendsKnown() {
    const bool isFriend = FriendListManager::Get().FindFriend(profile_.Id) != nullptr;
    if (isBlocking_ || isFriend_ == isFriend) return;
    Show(profile_);
    OnChanged.InvokeSafe();
}

void ProfileActions::ChangeFriendship() {
    FriendListManager& friends = FriendListManager::Get();
    if (friendship_ == Friendship::Ask) friends.SendFriendRequest(profile_.Id);
    if (friendship_ == Friendship::TakeBack) friends.DeleteFriendRequest(profile_.Id);
    if (friendship_ == Friendship::Accept) friends.HandleFriendRequest(profile_.Id, true);
    OnDone.InvokeSafe();
}

// Blocking shows once it has worked: nobody may believe somebody blocked who isn't. Whoever is blocked is no friend
// any more

void ProfileActions::ShowBlock() {
    labelBlock_->SetLabelText(isBlocked_ ? "PopupUserProfile.UnblockFriend" : "PopupUserProfile.BlockFriend");
}

engine::Task<> ProfileActions::ToggleBlock() {
    if (std::exchange(isBlocking_, true)) co_return;
    const bool blocks = !isBlocked_;
    const bool isDone = co_await FriendListManager::Get().HandleBlockFriend(profile_.Id, blocks);
    isBlocking_ = false;
    if (!isDone) co_return;
    isBlocked_ = blocks;
    isFriend_ = false;
    ShowFriendship();
    ShowBlock();
    OnChanged.InvokeSafe();
}

// The others

void ProfileActions::Challenge() {
    GameInvitations::Get().Invite(profile_.Id, profile_.Nickname, isFriend_);
    OnDone.InvokeSafe();
}

void ProfileActions::Write() {
    OnDone.InvokeSafe();
    IPrivateChats::Current().StartPrivateChat(profile_.Id, profile_.Nickname);
}

}  // namespace KestrowLib
